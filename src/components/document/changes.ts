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

/** Detects unsaved changes of a form, and asks the user before leaving it. */
export function useChanges(fields: () => object) {
  /** The fields when the user began to edit them. Defaults applied before that are no unsaved changes. */
  let baseline: ReturnType<typeof textsOf> | undefined

  function changed() {
    const now = textsOf(fields())
    return !!baseline && Object.keys({ ...baseline, ...now }).some((key) => baseline![key] !== now[key])
  }
  stayAlive()
  askBeforeLeaving(changed)

  // Late defaults are no unsaved changes either, except in fields that the user has edited.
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
    /** Called by the first tap or input of the user. */
    begin: () => void (baseline ??= textsOf(fields())),
    /** Called when the form is saved or discarded. */
    forget: () => void (baseline = undefined),
  }
}
