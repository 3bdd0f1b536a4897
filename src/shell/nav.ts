import { defineComponent, h, inject, shallowReactive, watch } from 'vue'
import {
  createRouter, createWebHashHistory, isNavigationFailure, NavigationFailureType, type HistoryState, type RouteLocationNormalized,
  type Router,
} from 'vue-router'
import { saveDeepLink } from './arrival'
import { sending } from './http'
import { lazy } from './lazy'
import { confirmDiscard, tellUploading } from './notice'
import { addressOf, readAddress, type RouteName, type RouteTable, type ScreenLoader } from './routeTable'
import ScreenFrame from './ScreenFrame.vue'
import { owner, restoreSession, signedIn, useSession } from './session'
import {
  currentPosition, currentVisit, frameName, losesChanges, moveTo, newId, stepsTo, topLayer, visitAt, visitKey, type Visit,
} from './visits'

export type Params = Record<string, unknown>

let router: Router
let table: RouteTable

/** The navigation that the app itself has started. Undefined while the user steps through the history or opens an address. */
let appNavigation: { name: string; params: Params } | undefined

const pathOf = (name: string) => table[name].path ?? (name.startsWith('/') ? name : `/${name}`)

/** The route name of an address. If two routes share a path, the one that the app is navigating to comes first. */
const nameAt = ({ path }: RouteLocationNormalized) =>
  [appNavigation?.name, ...Object.keys(table)].find((name) => name && readAddress(pathOf(name), path))

export const hasRoute = (name: string): name is RouteName => !name.startsWith('/') && Object.keys(table).includes(name)

/**
 * The parameters that the history entry stores, so that a reload or a step through the history opens the same document: numbers,
 * texts and booleans. Not `action`, which the screen performs only once, and nothing from before the sign-in, since another user
 * may sign in.
 */
function storableParams(name: string, { action: _done, ...params }: Params) {
  if (!signedIn() || table[name].ignoreAuth) return {}
  return Object.fromEntries(Object.entries(params).filter(([, value]) => /number|string|boolean/.test(typeof value)))
}

/**
 * Opens a screen by its route name. Its parameters may include records and callbacks, which exist for this visit only. Does
 * nothing if a parameter of the route's path is missing.
 */
export function go(name: RouteName, params: Params = {}, { replace = false } = {}) {
  const path = addressOf(pathOf(name), params)
  if (!path) return
  const here = currentVisit.value
  const paramsChanged = here?.name === name && Object.keys(params).some((key) => here.params[key] !== params[key])
  appNavigation = { name, params }
  const state = { params: storableParams(name, params) as HistoryState }
  void router.push({ path, replace, force: paramsChanged, state }).catch(() => undefined)
}

export const replace = (name: RouteName, params?: Params) => go(name, params, { replace: true })

/** Steps back to the nearest screen of a route and passes it `params`. If there is none, replaces the current screen. */
export function returnTo(name: RouteName, params: Params = {}) {
  const steps = stepsTo(name)
  if (!steps) return replace(name, params)
  appNavigation = { name, params }
  router.go(-steps)
}

/** Switches between two lists. If the other list opened this one, steps back to it, which keeps its state. */
export const turnTo = (name: RouteName) => (historyState()?.back === pathOf(name) ? back() : go(name))

const nextNavigation = () =>
  new Promise<void>((done) => {
    const removeHook = router.afterEach(() => {
      removeHook()
      done()
    })
  })

/**
 * Ends a form of several screens. `steps` is the number of history entries after its first screen. The list replaces the form in
 * the history, so that a step back leads to the screen from which the form was opened.
 */
export async function endSteps(steps: number, list: RouteName, params?: Params) {
  if (stepsTo(list)) returnTo(list, params)
  else {
    appNavigation = { name: '', params: {} }
    router.go(-steps)
    await nextNavigation()
    replace(list, params)
  }
  await nextNavigation()
}

/** History position at which the app was opened. */
let firstPosition = 0

/**
 * Replaces all history entries from before the sign-in with Home. A step back from Home then leaves the app instead of showing
 * screens of a previous user.
 */
export async function beginAtHome() {
  const steps = historyPosition() - firstPosition
  if (steps > 0) {
    appNavigation = { name: 'Home', params: {} }
    router.go(-steps)
    // The browser does not navigate if it has already dropped that entry.
    await Promise.race([nextNavigation(), new Promise((done) => setTimeout(done, 500))])
  }
  if (currentVisit.value?.name !== 'Home') replace('Home')
}

function closeTopLayer() {
  const top = topLayer()
  if (top?.coming) tellUploading()
  else top?.close()
  return !!top
}

/**
 * Handles a step back without leaving the screen: closes the top layer, or blocks the step while a change is pending. Panels stay
 * open during a change, message boxes can be closed. Returns false if the step may leave the screen.
 */
function handlesStepBack() {
  return (sending.value && !!topLayer()?.visit) || closeTopLayer() || sending.value
}

/** True if the app was opened at this history entry. The tab may have entries of other pages before it. */
const isFirstEntry = () => !historyState()?.back

/** Closes the top layer, or returns to a previous screen. */
export function back(steps = 1) {
  if (closeTopLayer()) return
  // The user's own step back has just closed a layer, and the browser is still returning to this screen's entry.
  if (historyPosition() !== currentPosition()) return addEventListener('popstate', () => back(steps), { once: true })
  if (isFirstEntry() || currentPosition() < steps) return replace('Home')
  appNavigation = { name: '', params: {} }
  router.go(-steps)
}

/** Handles 返回 in the title bar like the phone's back button. */
export async function stepBack() {
  if (!isFirstEntry()) history.back()
  else if (topLayer() || !losesChanges(0, 'Home') || (await confirmDiscard())) back()
}

/** Opens a screen from the title bar or the tab bar, unless a change is pending. Asks about unsaved changes first. */
export async function leaveFor(name: RouteName, params?: Params) {
  if (sending.value) return
  if (!losesChanges(currentPosition() + 1, name) || (await confirmDiscard())) go(name, params)
}

/** The parameters of the calling screen's visit. They are reactive: returning to a screen that was kept alive can change them. */
export function useParams<T extends object = Params>() {
  const visit = inject(visitKey)
  if (!visit) throw new Error('outside of a screen')
  return visit.params as Partial<T>
}

/** Changes parameters of the current visit, also in its history entry, so that a reload restores them. */
export function keepParams(params: Params) {
  Object.assign(currentVisit.value?.params ?? {}, params)
  const state = historyState()
  window.history.replaceState({ ...state, params: { ...state?.params, ...params } }, '')
}

/** Renders the frame at once and loads the screen's code into it. */
function frameOf(id: number, load: ScreenLoader) {
  return defineComponent({
    name: frameName(id),
    setup() {
      const screen = lazy(load)
      return () => h(ScreenFrame, { screen })
    },
  })
}

interface Entry {
  back?: string
  position?: number
  params?: Params
  /** The user and company that created the entry. */
  owner?: string
  first?: number
}

const historyState = () => window.history.state as Entry | null
const historyPosition = () => historyState()?.position ?? 0

/** Converts a text from an address to the value that the app itself would pass. Numbers with leading zeros stay texts. */
const parseValue = (text: unknown) => (/^(0|-?[1-9]\d{0,14})$/.test(String(text)) ? Number(text) : text)

/** Returns the parameters in the path of an address, and those of its query that the route allows. */
function paramsInAddress(name: string, { path, query }: RouteLocationNormalized) {
  const allowed = (table[name].query ?? []).filter((key) => key in query).map((key) => [key, query[key]] as const)
  const given = [...Object.entries(readAddress(pathOf(name), path) ?? {}), ...allowed]
  return Object.fromEntries(given.map(([key, value]) => [key, parseValue(value)]))
}

function enter(name: string, to: RouteLocationNormalized, returning: boolean) {
  const route = table[name]
  const given = appNavigation?.name === name ? appNavigation.params : undefined
  const visit = moveTo(historyPosition(), name, open, returning)
  if (returning && given) Object.assign(visit.params, given)
  // A reload must find the new parameters, too.
  const changed = returning && given && { params: storableParams(name, visit.params) }
  firstPosition = historyState()?.first ?? (isFirstEntry() ? historyPosition() : firstPosition)
  window.history.replaceState(
    { ...window.history.state, ...changed, first: firstPosition, owner: signedIn() ? owner() : undefined }, '',
  )

  function open(): Visit {
    const id = newId()
    const params = shallowReactive<Params>({ ...paramsInAddress(name, to), ...historyState()?.params, ...given })
    return { id, name, route, params, title: route.title ?? '', frame: frameOf(id, route.screen) }
  }
}

function guard(to: RouteLocationNormalized) {
  const name = nameAt(to)
  if (!name) return { path: '/', replace: true }
  // On a step back, the browser is already at the earlier entry.
  const steps = appNavigation ? 0 : historyPosition() - currentPosition()
  if (steps < 0) {
    if (handlesStepBack()) return false
    if (losesChanges(historyPosition(), name)) {
      void confirmDiscard().then((sure) => {
        if (!sure) return
        appNavigation = { name: '', params: {} }
        router.go(steps)
      })
      return false
    }
  }
  const login = { path: pathOf('Login'), replace: true }
  const home = { path: pathOf('Home'), state: { params: {} } }
  const { params, owner: previousOwner } = historyState() ?? {}
  const isPublic = table[name].ignoreAuth || name === 'Login'
  // A typed or external address is a deep link: if the session has expired, Home opens the link after the sign-in.
  if (!appNavigation && steps >= 0 && !params && !isPublic && name !== 'Home') saveDeepLink(`#${to.fullPath}`, signedIn())
  if (!signedIn()) return isPublic || login
  // Another tab has signed in while this one showed the login screen.
  if (!useSession().token) restoreSession()
  // On a reload or a step through the history, the browser is already at the target entry.
  const existingEntry = !currentVisit.value || historyPosition() !== currentPosition()
  if (existingEntry && previousOwner && previousOwner !== owner() && name !== 'Home') return { ...home, replace: true }
  const leadsHome = name === 'Login' || (appNavigation ? appNavigation.name === 'Home' && name !== 'Home' : table[name].entrance)
  if (leadsHome) return { ...home, replace: true }
  const from = currentVisit.value
  // Always allowed: the app's own navigations, steps forward, and steps back to a screen that was kept alive. Other steps depend
  // on `backPaths`. A typed address is a step forward, too, but its new entry has no stored parameters.
  const forward = steps > 0 && !!params
  const allowed = !!appNavigation || forward || name === from?.name || visitAt(historyPosition())?.staysAlive
  return allowed || from?.route.backPaths?.includes(name) !== false || home
}

/**
 * A step back from the app's first history entry would leave the app even while a layer is open. So that entry is duplicated when
 * a layer opens: the first copy becomes a spare entry (`room`), and a step back to it closes the layer. The router does not see
 * these steps.
 */
function closeLayersBeforeLeaving() {
  let room = false
  let returning = false
  // The app may be opened at its spare entry again, by another page or by its host. Then it is an ordinary entry.
  if (window.history.state?.room) window.history.replaceState({ ...window.history.state, room: false }, '')

  watch(() => !!topLayer(), (hasLayer) => {
    // The question about unsaved changes opens after a step back, while the browser is at the earlier entry: do not duplicate
    // that one.
    if (!hasLayer || room || !isFirstEntry() || historyPosition() !== currentPosition()) return
    const { state } = window.history
    room = true
    window.history.replaceState({ ...state, room }, '')
    window.history.pushState(state, '')
  })

  addEventListener('popstate', (event) => {
    const onSpareEntry = !!(event.state as { room?: true } | null)?.room
    if (!onSpareEntry && !returning) return
    event.stopImmediatePropagation()
    // A step from a later screen to the spare entry leads to the first screen.
    if (onSpareEntry && historyPosition() !== currentPosition()) return window.history.forward()
    returning = onSpareEntry && handlesStepBack()
    if (returning) return window.history.forward()
    if (!onSpareEntry) return
    // No layer is open: leave the app. If there is no earlier page, the user stays at this entry, which shows the screen again.
    room = false
    window.history.replaceState(router.options.history.state, '', `#${router.currentRoute.value.fullPath}`)
    window.history.back()
  })
}

export function createAppRouter(routes: RouteTable) {
  table = routes
  // Before the router, so that its `popstate` listener runs first.
  closeLayersBeforeLeaving()
  router = createRouter({
    history: createWebHashHistory(),
    // `RootScreen.vue` renders visits, not router views, and `readAddress` is faster than compiling all routes at start-up.
    routes: [{ path: '/:any(.*)', component: {} }],
  })
  router.beforeEach(guard)
  router.afterEach((to, _from, failure) => {
    // A newer navigation has cancelled this one and still needs `appNavigation`.
    if (isNavigationFailure(failure, NavigationFailureType.cancelled)) return
    const name = nameAt(to)
    if (!failure && name) enter(name, to, historyPosition() < currentPosition() && !to.redirectedFrom)
    appNavigation = undefined
  })
  return router
}
