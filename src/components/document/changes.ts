import { onScopeDispose } from 'vue'
import { askBeforeLeaving, stayAlive } from '@/shell/visits'

/** Called before defaults are applied; returns a callback for afterwards. */
type DefaultsHook = () => () => void
const hooks = new Set<DefaultsHook>()

/**
 * Fills defaults into a form, such as the first account of a payee or the stock on hand. They do not count as unsaved changes,
 * however late they arrive.
 */
export function applyDefaults(write: () => void) {
  const callbacks = [...hooks].map((hook) => hook())
  write()
  callbacks.forEach((done) => done())
}

const textsOf = (fields: object) =>
  Object.fromEntries(Object.entries(fields).map(([key, value]) => [key, JSON.stringify(value) as string | undefined]))

/** Detects unsaved changes of a form, and asks the user before leaving it. `mayBeSaved` returns true after a lost answer. */
export function useChanges(fields: () => object, mayBeSaved = () => false) {
  /** The fields when the user began to edit them. Defaults applied before that do not count as unsaved changes. */
  let baseline: ReturnType<typeof textsOf> | undefined

  function changed() {
    const now = textsOf(fields())
    return !!baseline && Object.keys({ ...baseline, ...now }).some((key) => baseline![key] !== now[key])
  }
  stayAlive()
  askBeforeLeaving(() => (mayBeSaved() ? 'maybe' : changed()))

  // Late defaults do not count either, except in fields that the user has edited.
  function updateBaseline() {
    const previous = baseline && textsOf(fields())
    return () => {
      for (const [key, text] of Object.entries(baseline ? textsOf(fields()) : {})) {
        if (baseline![key] === previous?.[key]) baseline![key] = text
      }
    }
  }
  hooks.add(updateBaseline)
  onScopeDispose(() => hooks.delete(updateBaseline))

  return {
    changed,
    /** Call this when the user starts to edit. Further calls have no effect. */
    begin: () => void (baseline ??= textsOf(fields())),
    /** Call this when the form has been saved or discarded. */
    forget: () => void (baseline = undefined),
  }
}
