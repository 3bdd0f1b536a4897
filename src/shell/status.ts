/** The meaning of a document's status. Each meaning has the same colour in the whole app. */
export type StatusMeaning = 'waiting' | 'running' | 'done' | 'refused' | 'stopped'

/** Props of cards and headers, passed with `v-bind`. */
export interface Status {
  status: string
  meaning?: StatusMeaning
}

/** The status texts and meanings of a kind of document, by code. */
export type Statuses<Code extends number> = Record<Code, Status>

/** Looks up a status code. Unknown codes are shown as `other`, by default as the code itself. */
export const statusOf = <Code extends number>(
  statuses: { [C in Code]?: Status }, code: NoInfer<Code> | undefined, other = String(code ?? ''),
): Status => statuses[code as Code] ?? { status: other }

/** Like `includes`, but does not compile with a code of another enum. */
export const isOneOf = <Code>(code: Code, ...codes: NoInfer<Code>[]) => codes.includes(code)
