/** What a status means for the user; each meaning has one colour everywhere. */
export type StatusMeaning = 'waiting' | 'running' | 'done' | 'refused' | 'stopped'

/** What the codes of a kind of document are called, and what they mean. */
export type Statuses = Record<number, { status: string; meaning: StatusMeaning }>

/** What a code says: `v-bind` gives it to a card or a header. One that is not in the table shows as itself, or as `other`. */
export const statusOf = (
  statuses: Statuses, code: unknown, other = String(code ?? ''),
): { status: string; meaning?: StatusMeaning } => statuses[code as number] ?? { status: other }
