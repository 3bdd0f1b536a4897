/** A label, its value, and an optional function that a tap on the value calls. In a list of values, each can be tapped. */
export type Row = readonly [label: string, value: unknown, open?: ((value: unknown) => unknown) | false]

/** Rows with conditions: falsy entries are skipped. */
export type Rows = readonly (Row | false | null | undefined | '' | 0)[]
