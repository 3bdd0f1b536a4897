import { defineComponent, h, inject, shallowReactive, watch } from 'vue'
import {
  createRouter, createWebHashHistory, isNavigationFailure, NavigationFailureType, type HistoryState, type RouteLocationNormalized,
  type Router,
} from 'vue-router'
import { arrive } from './arrival'
import { sending } from './http'
import { lazy } from './lazy'
import { tellUploading, confirmDiscard } from './notice'
import { addressOf, readAddress, type RouteName, type RouteTable, type ScreenLoader } from './routeTable'
import ScreenFrame from './ScreenFrame.vue'
import { owner, restoreSession, signedIn, useSession } from './session'
import {
  losesChanges, currentPosition, currentVisit, frameName, moveTo, newId, stepsTo, topLayer, visitAt, visitKey, type Visit,
} from './visits'

export type Params = Record<string, unknown>

let router: Router
let table: RouteTable

/** The move that the app itself has begun. Without one the user steps through the history or has typed an address. */
let ownMove: { name: string; params: Params } | undefined

const pathOf = (name: string) => table[name].path ?? (name.startsWith('/') ? name : `/${name}`)

/** The route of an address, if there is one. Where two share a path it is the one that the app is on its way to. */
const nameAt = ({ path }: RouteLocationNormalized) =>
  [ownMove?.name, ...Object.keys(table)].find((name) => name && readAddress(pathOf(name), path))

export const hasRoute = (name: string): name is RouteName => !name.startsWith('/') && Object.keys(table).includes(name)

/**
 * Numbers, texts and marks stay with the history entry, so that a reload and a step back or forward find the same document
 * again. What a screen does on arrival is done, and what is typed before the sign-in is nobody else's.
 */
function kept(name: string, { action: _done, ...params }: Params) {
  if (!signedIn() || table[name].ignoreAuth) return {}
  return Object.fromEntries(Object.entries(params).filter(([, value]) => /number|string|boolean/.test(typeof value)))
}

/**
 * Opens a screen by its route name. Parameters arrive as they were sent: records and callbacks too, for that one visit. A
 * route whose path needs a parameter that is missing does not open.
 */
export function go(name: RouteName, params: Params = {}, { replace = false } = {}) {
  const path = addressOf(pathOf(name), params)
  if (!path) return
  const here = currentVisit.value
  const again = here?.name === name && Object.keys(params).some((key) => here.params[key] !== params[key])
  ownMove = { name, params }
  const state = { params: kept(name, params) as HistoryState }
  void router.push({ path, replace, force: again, state }).catch(() => undefined)
}

export const replace = (name: RouteName, params?: Params) => go(name, params, { replace: true })

/** Back to the screen of that route with these parameters; without one it takes this screen's place. */
export function returnTo(name: RouteName, params: Params = {}) {
  const steps = stepsTo(name)
  if (!steps) return replace(name, params)
  ownMove = { name, params }
  router.go(-steps)
}

/** Turns to the other one of two lists: where it was opened from there, a step back finds it as it was left. */
export const turnTo = (name: RouteName) => (historyState()?.back === pathOf(name) ? back() : go(name))

const arrival = () =>
  new Promise<void>((done) => {
    const arrived = router.afterEach(() => {
      arrived()
      done()
    })
  })

/**
 * Ends a form of several screens, the first of which stands so many steps back. The list takes its place, so that a step back
 * leads to where it was opened.
 */
export async function endSteps(steps: number, list: RouteName, params?: Params) {
  if (stepsTo(list)) returnTo(list, params)
  else {
    ownMove = { name: '', params: {} }
    router.go(-steps)
    await arrival()
    replace(list, params)
  }
  await arrival()
}

/** Where in the page's history the app was opened. */
let first = 0

/**
 * Home takes the place of all that came before the sign-in: a step back from there leaves the app, as it does on any other day,
 * instead of passing by what somebody else had open.
 */
export async function beginAtHome() {
  const steps = historyPosition() - first
  if (steps > 0) {
    ownMove = { name: 'Home', params: {} }
    router.go(-steps)
    // A browser forgets its oldest entries, and then goes nowhere.
    await Promise.race([arrival(), new Promise((done) => setTimeout(done, 500))])
  }
  if (currentVisit.value?.name !== 'Home') replace('Home')
}

function closeTop() {
  const top = topLayer()
  if (top?.coming) tellUploading()
  else top?.close()
  return !!top
}

/**
 * Whether the user's step back ends here: it has closed what lay on top, or something is being sent. Then a panel stays, too,
 * which waits for the answer; a question can be closed.
 */
function staysHere() {
  return (sending.value && !!topLayer()?.visit) || closeTop() || sending.value
}

/** The app was opened on this very screen. The tab may have shown other pages before. */
const isFirst = () => !historyState()?.back

/** One step back: out of what lies on top, or to the screen before. */
export function back(steps = 1) {
  if (closeTop()) return
  // A step of the user's own has closed what lay on top, and the browser is still on its way back to this screen.
  if (historyPosition() !== currentPosition()) return addEventListener('popstate', () => back(steps), { once: true })
  if (isFirst() || currentPosition() < steps) return replace('Home')
  ownMove = { name: '', params: {} }
  router.go(-steps)
}

/** What the user's own 返回 does: the same as the phone's. */
export async function stepBack() {
  if (!isFirst()) history.back()
  else if (topLayer() || !losesChanges(0, 'Home') || (await confirmDiscard())) back()
}

/** What the title bar and the tabs do: they lead away from any screen, once it has written. */
export async function leaveFor(name: RouteName, params?: Params) {
  if (sending.value) return
  if (!losesChanges(currentPosition() + 1, name) || (await confirmDiscard())) go(name, params)
}

/** The parameters of this visit; a kept screen sees new ones when it is returned to with some. */
export function useParams<T extends object = Params>() {
  const visit = inject(visitKey)
  if (!visit) throw new Error('outside of a screen')
  return visit.params as Partial<T>
}

/** Changes parameters of the present visit: a reload finds it as the user left it. */
export function keepParams(params: Params) {
  Object.assign(currentVisit.value?.params ?? {}, params)
  const state = historyState()
  window.history.replaceState({ ...state, params: { ...state?.params, ...params } }, '')
}

/** The frame shows at once; the screen's own code follows into it. */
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
  /** Whose it is. */
  owner?: string
  first?: number
}

const historyState = () => window.history.state as Entry | null
const historyPosition = () => historyState()?.position ?? 0

/** Texts of an address as the app itself would have sent them. With a nought in front it is a name, not a number. */
const typed = (text: unknown) => (/^(0|-?[1-9]\d{0,14})$/.test(String(text)) ? Number(text) : text)

/** An address hands over what stands in its path and what the screen's row allows, nothing else. */
function addressed(name: string, { path, query }: RouteLocationNormalized) {
  const allowed = (table[name].query ?? []).filter((key) => key in query).map((key) => [key, query[key]] as const)
  const given = [...Object.entries(readAddress(pathOf(name), path) ?? {}), ...allowed]
  return Object.fromEntries(given.map(([key, value]) => [key, typed(value)]))
}

function enter(name: string, to: RouteLocationNormalized, returning: boolean) {
  const route = table[name]
  const given = ownMove?.name === name ? ownMove.params : undefined
  const visit = moveTo(historyPosition(), name, open, returning)
  if (returning && given) Object.assign(visit.params, given)
  // A reload finds the new ones, too.
  const changed = returning && given && { params: kept(name, visit.params) }
  first = historyState()?.first ?? (isFirst() ? historyPosition() : first)
  window.history.replaceState({ ...window.history.state, ...changed, first, owner: signedIn() ? owner() : undefined }, '')

  function open(): Visit {
    const id = newId()
    const params = shallowReactive<Params>({ ...addressed(name, to), ...historyState()?.params, ...given })
    return { id, name, route, params, title: route.title ?? '', frame: frameOf(id, route.screen) }
  }
}

function guard(to: RouteLocationNormalized) {
  const name = nameAt(to)
  if (!name) return { path: '/', replace: true }
  // While the user steps back, the browser already stands at the earlier entry.
  const steps = ownMove ? 0 : historyPosition() - currentPosition()
  if (steps < 0) {
    if (staysHere()) return false
    if (losesChanges(historyPosition(), name)) {
      void confirmDiscard().then((sure) => {
        if (!sure) return
        ownMove = { name: '', params: {} }
        router.go(steps)
      })
      return false
    }
  }
  const login = { path: pathOf('Login'), replace: true }
  const home = { path: pathOf('Home'), state: { params: {} } }
  const { params, owner: former } = historyState() ?? {}
  const open = table[name].ignoreAuth || name === 'Login'
  // An address that somebody has typed or followed. Home follows the sign-in anyway.
  if (!ownMove && steps >= 0 && !params && !open && name !== 'Home') arrive(`#${to.fullPath}`, signedIn())
  if (!signedIn()) return open || login
  // Another tab has signed in since this one came to the login screen.
  if (!useSession().token) restoreSession()
  // The browser already stands at the entry that it steps to or loads.
  const entered = !currentVisit.value || historyPosition() !== currentPosition()
  if (entered && former && former !== owner() && name !== 'Home') return { ...home, replace: true }
  const leadsHome = name === 'Login' || (ownMove ? ownMove.name === 'Home' && name !== 'Home' : table[name].entrance)
  if (leadsHome) return { ...home, replace: true }
  const from = currentVisit.value
  // Whoever taps something gets there, back to what it was tapped in, and forward again.
  // An address that was typed is a new entry, too, but brings nothing along.
  const forward = steps > 0 && !!params
  const expected = !!ownMove || forward || name === from?.name || visitAt(historyPosition())?.staysAlive
  return expected || from?.route.backPaths?.includes(name) !== false || home
}

/**
 * A step back from the first entry of a tab leaves the app, whatever lies on its screen. So that screen moves one entry on as
 * soon as something lies on it, and a step back into the entry before closes that. The router knows nothing of it.
 */
function makeRoomBeforeFirst() {
  let room = false
  let returning = false
  // The app may be opened at that entry again: from another page, or by its host.
  if (window.history.state?.room) window.history.replaceState({ ...window.history.state, room: false }, '')

  watch(() => !!topLayer(), (laid) => {
    // A question about a step back is put while the browser already stands at the earlier entry.
    if (!laid || room || !isFirst() || historyPosition() !== currentPosition()) return
    const { state } = window.history
    room = true
    window.history.replaceState({ ...state, room }, '')
    window.history.pushState(state, '')
  })

  addEventListener('popstate', (event) => {
    const inRoom = !!(event.state as { room?: true } | null)?.room
    if (!inRoom && !returning) return
    event.stopImmediatePropagation()
    // Whoever comes from a later screen at once means the first one.
    if (inRoom && historyPosition() !== currentPosition()) return window.history.forward()
    returning = inRoom && staysHere()
    if (returning) return window.history.forward()
    if (!inRoom) return
    // Where nothing comes before the app, the screen stands here again.
    room = false
    window.history.replaceState(router.options.history.state, '', `#${router.currentRoute.value.fullPath}`)
    window.history.back()
  })
}

export function createAppRouter(routes: RouteTable) {
  table = routes
  // It hears of a step before the router does.
  makeRoomBeforeFirst()
  router = createRouter({
    history: createWebHashHistory(),
    // Visits draw the screens, and reading the table is quicker than having it compiled at each start.
    routes: [{ path: '/:any(.*)', component: {} }],
  })
  router.beforeEach(guard)
  router.afterEach((to, _from, failure) => {
    // The next navigation has begun, and what is kept for it stays.
    if (isNavigationFailure(failure, NavigationFailureType.cancelled)) return
    const name = nameAt(to)
    if (!failure && name) enter(name, to, historyPosition() < currentPosition() && !to.redirectedFrom)
    ownMove = undefined
  })
  return router
}
