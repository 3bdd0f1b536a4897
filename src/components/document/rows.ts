/** A label, its value, and what a tap on the value opens. Of a list of values each can be tapped. */
export type Row = readonly [label: string, value: unknown, open?: ((value: unknown) => unknown) | false]

/** Rows as a template writes them: those under a condition that does not hold are left out. */
export type Rows = readonly (Row | false | null | undefined | '' | 0)[]
