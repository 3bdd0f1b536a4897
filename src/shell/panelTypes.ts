/** A component as TypeScript sees it; one with type parameters of its own is a function. */
export type Panel = (new (...given: never) => { $props: object }) | ((props: never, ...rest: never) => unknown)

export type PropsOf<P> =
  P extends new (...given: never) => { $props: infer Props } ? Props
  : P extends (props: infer Props, ...rest: never) => unknown ? Props
  : object

/** What its event `done` tells. */
export type AnswerOf<P> = PropsOf<P> extends { onDone?: (answer: infer Answer) => unknown } ? Answer : void
