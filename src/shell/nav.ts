import { defineComponent, h, inject, shallowReactive, type Component } from 'vue'
import {
  createRouter, createWebHashHistory, isNavigationFailure, NavigationFailureType, type HistoryState, type RouteLocationNormalized,
  type Router,
} from 'vue-router'
import { guide, openSheets, pageChrome, workingButtons } from './chrome'
import { loading } from './http'
import { late } from './late'
import { closeBox } from './notice'
import type { RouteName, RouteSettings, RouteTable, ScreenLoader } from './routeTable'
import PlainScreen from './PlainScreen.vue'
import ScreenFrame from './ScreenFrame.vue'
import { signedIn } from './session'
import { currentPosition, currentVisit, frameName, moveTo, newId, visitBelow, visitKey } from './visits'

export type Params = Record<string, unknown>

const GUIDE_ROUTES = [
  'Order', 'Settlement', 'makeInvoice', 'paymentClaim', 'otherSellOrder', 'spendingRecord', 'expense', 'deliver',
  'deliverConfirm', 'billDocument',
]

let router: Router
let table: RouteTable
let screens: Record<string, ScreenLoader | undefined>

/** What the next visit gets besides its address: records, callbacks, numbers as they are. */
let handOver: { route: string; params: Params } | undefined
/** The next navigation passes the departure rule. */
let free = false
/** The app moves by itself; otherwise the user steps through the history. */
let moving = false

const pathOf = (name: string) => table[name].path ?? (name.startsWith('/') ? name : `/${name}`)
const nameOf = (to: RouteLocationNormalized) => (to.name as string | undefined) ?? to.path

function pathParams(name: string, params: Params) {
  const found: Record<string, string | null> = {}
  for (const [, key, optional] of pathOf(name).matchAll(/:(\w+)(\?)?/g)) {
    const value = params[key]
    if (value === undefined || value === null || value === '') {
      if (!optional) return undefined
      found[key] = null
    } else found[key] = String(value)
  }
  return found
}

export const hasRoute = (name: string): name is RouteName => !name.startsWith('/') && name in table

interface Way {
  replace?: boolean
  /** A tapped push opens its screen from everywhere. */
  free?: boolean
}

/**
 * Numbers, texts and marks stay with the history entry, so that a reload finds the same document again. What a screen does
 * on arrival is done, and what is typed before the sign-in is nobody else's.
 */
function kept(name: string, { action: _done, ...params }: Params) {
  if (!signedIn() || table[name].ignoreAuth) return {}
  return Object.fromEntries(Object.entries(params).filter(([, value]) => /number|string|boolean/.test(typeof value)))
}

/**
 * Opens a screen by its route name. Parameters arrive as they were sent and live for that visit. A route whose
 * path needs a parameter that is missing does not open.
 */
export function go(name: RouteName, params: Params = {}, way: Way = {}) {
  const inPath = pathParams(name, params)
  if (!inPath) return
  const here = currentVisit.value
  const again = here?.route === name && Object.keys(params).some((key) => here.params[key] !== params[key])
  handOver = { route: name, params }
  free = !!way.free
  moving = true
  void router.push({
    name, params: inPath, replace: way.replace, force: again, state: { params: kept(name, params) as HistoryState },
  }).catch(() => undefined)
}

export function replace(name: RouteName, params?: Params) {
  go(name, params, { replace: true })
}

/** Back to the living screen of that route with these parameters; without one it takes this screen's place. */
export function returnTo(name: RouteName, params: Params = {}) {
  const below = visitBelow(name)
  if (!below) return replace(name, params)
  handOver = { route: name, params }
  moving = true
  router.go(-below.steps)
}

/** Closes the sheet or panel on top, if there is one. */
function closeTop() {
  if (closeBox()) return true
  const covers = currentVisit.value?.covers ?? []
  const close = openSheets[openSheets.length - 1] ?? covers[covers.length - 1]?.close
  close?.()
  return !!close
}

/** The app was opened on this very screen. The tab may have shown other pages before. */
const isFirst = () => !(window.history.state as { back?: string } | null)?.back

/** One step back: out of the sheet or panel on top, or to the screen before. */
export function back(steps = 1) {
  if (closeTop()) return
  if (isFirst() || currentPosition() < steps) return replace('Home')
  moving = true
  router.go(-steps)
}

/** What the user's own 返回 does: the same as the phone's. */
export function stepBack() {
  if (isFirst()) back()
  else history.back()
}

/** Whoever leaves now would not learn whether the document was saved, and its answer would move them once more. */
const writing = () => !!workingButtons.value && loading.value

/** What the title bar and the tabs do: they lead away from any screen, once it has written. */
export function leaveFor(name: RouteName) {
  if (!writing()) go(name)
}

/** The parameters of this visit; a kept screen sees new ones when it is returned to with some. */
export function useParams<T extends object = Params>() {
  const visit = inject(visitKey)
  if (!visit) throw new Error('outside of a screen')
  return visit.params as Partial<T>
}

/** The frame shows at once; the screen's own code follows into it. */
function frameOf(id: number, screen: Component) {
  return defineComponent({ name: frameName(id), render: () => h(ScreenFrame, { screen }) })
}

function enter(to: RouteLocationNormalized, returning: boolean) {
  const route = nameOf(to)
  const params = handOver?.route === route ? handOver.params : currentVisit.value ? {} : reloadedParams()
  const settings = table[route]
  const open = () => {
    const id = newId()
    const given = shallowReactive<Params>({ ...to.query, ...to.params, ...params })
    return { id, route, settings, params: given, title: settings.title ?? '', frame: frameOf(id, late(screens[route])) }
  }
  const visit = moveTo(historyPosition(), open, returning)
  if (returning) Object.assign(visit.params, params)
}

const reloadedParams = () => (window.history.state as { params?: Params } | null)?.params ?? {}
const historyPosition = () => (window.history.state as { position?: number } | null)?.position ?? 0

function guard(to: RouteLocationNormalized, from: RouteLocationNormalized) {
  // While the user steps back, the browser already stands at the earlier entry.
  const steppingBack = !moving && historyPosition() < currentPosition()
  if (steppingBack && closeTop()) return false
  if (steppingBack && writing()) return false
  const settings = to.meta as RouteSettings
  if (!signedIn()) return settings.ignoreAuth || to.name === 'Login' ? true : { name: 'Login', replace: true }
  const { backPaths } = from.meta as RouteSettings
  if (!free && backPaths && !backPaths.includes(nameOf(to))) return { name: 'Home' }
  return to.name === 'Login' ? { name: 'Home', replace: true } : true
}

export function createAppRouter(routes: RouteTable, loaders: Record<string, ScreenLoader | undefined>) {
  table = routes
  screens = loaders
  const records = Object.entries(routes).map(([name, { path: _path, ...meta }]) => ({
    path: pathOf(name),
    name: name.startsWith('/') ? undefined : name,
    meta: meta as Record<string, unknown>,
    component: PlainScreen,
  }))
  router = createRouter({
    history: createWebHashHistory(),
    routes: [...records, { path: '/:rest(.*)*', redirect: '/' }],
  })
  router.beforeEach(guard)
  router.afterEach((to, _from, failure) => {
    // The next navigation has begun, and what is kept for it stays.
    if (isNavigationFailure(failure, NavigationFailureType.cancelled)) return
    if (!failure) {
      enter(to, historyPosition() < currentPosition() && !to.redirectedFrom)
      const settings = to.meta as RouteSettings
      pageChrome.NavBarShow({ navBarShow: !!settings.showNavBar })
      if (guide.state.newerStepList < guide.state.newerStepListLength) {
        guide.NewerStepListUpdateShow({ newerStepListShow: GUIDE_ROUTES.includes(nameOf(to)) })
      }
    }
    handOver = undefined
    free = moving = false
  })
  return router
}
