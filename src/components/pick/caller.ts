import { back, replace, returnTo, useParams, type Params } from '@/shell/nav'
import type { RouteName } from '@/shell/routeTable'

/** For a picker that is a separate screen: passes the choice to the screen that opened it, and goes back there. */
export function useCaller<Choice = unknown>() {
  const params = useParams<{ callback: (choice: Choice) => void; url: RouteName }>()
  let answered = false

  /** Goes back one step or, if the caller or the picker gives a route, to the open screen of that route. */
  function answer(choice: Choice, url = params.url, forUrl: Params = {}) {
    if (answered) return
    answered = true
    // After a reload of the page, the callback is lost.
    if (typeof params.callback === 'function') params.callback(choice)
    if (url) returnTo(url, forUrl)
    else back()
  }

  return {
    answer,
    /** Replaces the picker by a screen that creates a record and passes it to the same caller. */
    passOn: (route: RouteName) => replace(route, { callback: answer }),
  }
}
