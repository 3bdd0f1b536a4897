/** What a status means for the user; each meaning has one colour everywhere. */
export type StatusMeaning = 'waiting' | 'running' | 'done' | 'refused' | 'stopped'

/** A status as cards and headers take it, by `v-bind`. */
export interface Status {
  status: string
  meaning?: StatusMeaning
}

/** The text and meaning of every code of a kind of document. */
export type Statuses<Code extends number> = Record<Code, Status>

/** Reads such a table. A code that is not in it shows as itself, or as `other`. */
export const statusOf = <Code extends number>(
  statuses: { [C in Code]?: Status }, code: NoInfer<Code> | undefined, other = String(code ?? ''),
): Status => statuses[code as Code] ?? { status: other }

/** Whether `code` is one of `codes`. Unlike `includes`, it does not compile with a code of another enum. */
export const isOneOf = <Code>(code: Code, ...codes: NoInfer<Code>[]) => codes.includes(code)
