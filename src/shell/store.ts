import { reactive } from 'vue'

/** What outlives a screen: one flat record, each field name used once in the whole app. */
const fields = reactive<Record<string, unknown>>({})
/** Slices with a reset hold drafts. */
const drafts: (() => object)[] = []

type Field<F> = keyof F & string
/** A named change sets one field from the payload key of the same name, or from another key. */
type Change<F> = Field<F> | readonly [field: Field<F>, key: string]
type Payload<F, C> = C extends readonly [infer N extends keyof F, infer K extends string]
  ? { [P in K]?: F[N] }
  : { [P in C & keyof F]?: F[P] }

export type Slice<F, C extends Record<string, Change<F>>, R extends string> = { state: F } & {
  [N in keyof C]: (payload?: Payload<F, C[N]>) => void
} & { [N in R]: (payload?: { keep?: Partial<F> & Record<string, unknown> }) => void }

/**
 * A group of fields with its named changes. The reset gives every field its first value again and then lays
 * `keep` over the store, which may name fields of other slices too.
 */
export function defineSlice<
  F extends object,
  const C extends Record<string, Change<F>>,
  const R extends string = never,
>(initial: () => F, changes: C, reset?: R): Slice<F, C, R> {
  // Sign-in fills some fields of slices that load later: those values stay.
  for (const [name, value] of Object.entries(initial())) if (!(name in fields)) fields[name] = value

  const slice: Record<string, unknown> = { state: fields }
  for (const [name, change] of Object.entries(changes) as [string, Change<F>][]) {
    const [field, key] = typeof change === 'string' ? [change, change] : change
    slice[name] = (payload: Record<string, unknown> = {}) => {
      fields[field] = payload[key]
    }
  }
  if (reset) {
    drafts.push(initial)
    slice[reset] = ({ keep = {} }: { keep?: object } = {}) => {
      Object.assign(fields, initial(), keep)
    }
  }
  return slice as Slice<F, C, R>
}

/** Sets fields whose slice may not have loaded yet. */
export function presetFields(values: Record<string, unknown>) {
  Object.assign(fields, values)
}

/** Empties all drafts: they are their author's. */
export function resetDrafts() {
  for (const initial of drafts) Object.assign(fields, initial())
}
