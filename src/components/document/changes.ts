import { onScopeDispose } from 'vue'
import { askBeforeLeaving, stayAlive } from '@/shell/visits'

/** Called before something is filled in, it gives back what has to be called afterwards. */
type Follower = () => () => void
const followers = new Set<Follower>()

/**
 * Fills something into a form that nobody has typed or chosen: the first account of a payee, what is on hand. However late its
 * answer comes, nobody is asked about it on leaving.
 */
export function applyDefaults(write: () => void) {
  const followed = [...followers].map((follower) => follower())
  write()
  followed.forEach((done) => done())
}

const textsOf = (fields: object) =>
  Object.fromEntries(Object.entries(fields).map(([key, value]) => [key, JSON.stringify(value) as string | undefined]))

/** Tells what the user has changed in a form, and asks him before he leaves it. */
export function useChanges(fields: () => object) {
  /** The fields as they were when he began to work on them: what was proposed until then is nobody's loss. */
  let before: ReturnType<typeof textsOf> | undefined

  function changed() {
    const now = textsOf(fields())
    return !!before && Object.keys({ ...before, ...now }).some((key) => before![key] !== now[key])
  }
  stayAlive()
  askBeforeLeaving(changed)

  // Nor is what is filled in later on, where he has left the field alone.
  function follow() {
    const former = before && textsOf(fields())
    return () => {
      for (const [key, text] of Object.entries(before ? textsOf(fields()) : {})) {
        if (before![key] === former?.[key]) before![key] = text
      }
    }
  }
  followers.add(follow)
  onScopeDispose(() => followers.delete(follow))

  return {
    changed,
    /** Whoever taps or types for the first time begins to have something to lose. */
    begin: () => void (before ??= textsOf(fields())),
    /** All of it is stored, or given up. */
    forget: () => void (before = undefined),
  }
}
