import { onScopeDispose } from 'vue'

/** Called before something is written, it gives back what has to be called afterwards. */
type Follower = () => () => void
const followers = new Set<Follower>()

/** Lets a form tell what was proposed from what its user has changed. */
export function followProposals(follower: Follower) {
  followers.add(follower)
  onScopeDispose(() => followers.delete(follower))
}

/**
 * Writes something into a form that nobody has typed or chosen: the first account of a payee, what is on hand. However late its
 * answer comes, nobody is asked about it on leaving.
 */
export function fillIn(write: () => void) {
  const followed = [...followers].map((follower) => follower())
  write()
  followed.forEach((done) => done())
}
