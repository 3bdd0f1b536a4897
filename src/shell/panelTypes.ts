/** The type of a component. Generic components are functions. */
export type Panel = (new (...given: never) => { $props: object }) | ((props: never, ...rest: never) => unknown)

export type PropsOf<P> =
  P extends new (...given: never) => { $props: infer Props } ? Props
  : P extends (props: infer Props, ...rest: never) => unknown ? Props
  : object

/** Type of the panel's choice, which it emits as `done`. */
export type AnswerOf<P> = PropsOf<P> extends { onDone?: (answer: infer Answer) => unknown } ? Answer : void
