/** What a status means for the user; each meaning has one colour everywhere. */
export type StatusMeaning = 'waiting' | 'running' | 'done' | 'refused' | 'stopped'

/** A status as cards and headers take it, by `v-bind`. */
export interface Status {
  status: string
  meaning?: StatusMeaning
}

/** What the codes of a kind of document are called, and what they mean. `of` is never there: it ties a table to its codes. */
export type Statuses<Code = number> = Record<number, Status & { of?: Code }>

/** Reads such a table. A code that is not in it shows as itself, or as `other`. */
export const statusOf = <Code>(statuses: Statuses<Code>, code: NoInfer<Code> | undefined, other = String(code ?? '')): Status =>
  statuses[code as number] ?? { status: other }
