/** What a form cannot be sent without, by the labels of its fields. */
export type Needs = Record<string, unknown>

export const lacking = (needs: Needs) => Object.keys(needs).filter((label) => !needs[label])

/** Tells above the button why it takes no tap. */
export function hintOf(needs: Needs) {
  const labels = lacking(needs)
  return labels.length ? `还需填写：${labels.join('、')}` : undefined
}
