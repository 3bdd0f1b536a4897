/** The required fields of a form: their labels and values. */
export type Needs = Record<string, unknown>

export const lacking = (needs: Needs) => Object.keys(needs).filter((label) => !needs[label])

/** The hint above a disabled button: the labels of the missing fields. */
export function hintOf(needs: Needs) {
  const labels = lacking(needs)
  return labels.length ? `还需填写：${labels.join('、')}` : undefined
}
