import { back, replace, returnTo, useParams, type Params } from '@/shell/nav'
import type { RouteName } from '@/shell/routeTable'

/** For a picker that is a screen of its own: hands the choice to the screen that opened it and goes back there. */
export function useCaller<Choice = unknown>() {
  const params = useParams<{ callback: (choice: Choice) => void; url: RouteName }>()
  let answered = false

  /** Goes back one step, or to the living screen of the route that the caller or the picker names. */
  function answer(choice: Choice, url = params.url, forUrl: Params = {}) {
    if (answered) return
    answered = true
    // After a reload there is nobody left to tell.
    if (typeof params.callback === 'function') params.callback(choice)
    if (url) returnTo(url, forUrl)
    else back()
  }

  return {
    answer,
    /** A screen that makes a new record takes the picker's place and answers the same caller. */
    passOn: (route: RouteName) => replace(route, { callback: answer }),
  }
}
