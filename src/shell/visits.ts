/*
 * Where the user is.
 *
 * A *visit* is one stay on a route, from entering it until it is left for good. Those that `stayAlive` (lists, details, forms)
 * are found again as they were when the user steps back to them; the others are built afresh.
 * On a visit's screen lie *layers*, one stack of all that a step back closes first: panels and sheets, which the frame of the
 * screen draws (*covers*), and wheels, boxes and pictures, which draw themselves.
 * Visit and cover are both a *place*: a component in one of them sets the title and its button there.
 *
 * `nav.ts` moves between visits, `covers.ts` opens panels and sheets, `ScreenFrame.vue` draws a visit.
 */
import {
  computed, inject, markRaw, onScopeDispose, shallowReactive, shallowRef, watch, type Component, type InjectionKey, type Ref,
} from 'vue'
import type { Route } from './routeTable'

export interface TitleButton {
  text: string
  onTap: () => void
}

interface Place {
  id: number
  title: string
  button?: TitleButton
  /** How often the user had its code loaded again. */
  tries?: number
  /** Files on their way into its forms. */
  coming?: number
}

export interface Visit extends Place {
  name: string
  route: Route
  params: Record<string, unknown>
  /** The screen in its frame, under a name of its own by which it is kept alive or let go. */
  frame: Component
  staysAlive?: boolean
  /** Each tells whether something would be lost with it. */
  unsaved?: Set<() => boolean>
}

interface Layer extends Pick<Place, 'coming'> {
  close(): void
  /** The visit that it lies on. A message box has none: it lies on whatever is shown. */
  visit?: Visit
}

export interface Cover extends Place, Layer {
  component: Component
  props: object
  /** Stands at the foot of the screen and leaves the rest to be seen. */
  sheet: boolean
  close(choice?: unknown): void
}

export const placeKey: InjectionKey<Place> = Symbol('place')
export const visitKey: InjectionKey<Visit> = Symbol('visit')

let lastId = 0
export const newId = () => ++lastId

/** The visits by their position in the page's history; where one has ended there is none. */
const visits = shallowReactive<(Visit | undefined)[]>([])
/** The routes of all of them. */
const names: string[] = []
const position = shallowRef(0)
const layers = shallowReactive<Layer[]>([])

export const currentPosition = () => position.value
export const currentVisit = computed(() => visits[position.value])
export const livingVisits = computed(() => visits.filter((visit) => !!visit))

const isCover = (layer: Layer): layer is Cover => 'component' in layer
export const coversOf = (visit?: Visit) => layers.filter(isCover).filter((cover) => cover.visit === visit)
export const topLayer = () => layers.filter(({ visit }) => !visit || visit === currentVisit.value).pop()
/** Whether something of the current screen's own lies on it. */
export const overlaid = computed(() => layers.some(({ visit }) => visit && visit === currentVisit.value))
export const topPlace = computed<Place | undefined>(() => coversOf(currentVisit.value).pop() ?? currentVisit.value)

/** How often something was laid on top. */
let laid = 0

/**
 * Tells later on whether the user is still there and has opened nothing else since: what comes late must not cover that, nor
 * build on what was chosen anew.
 */
export function staleGuard() {
  const [visit, top, before] = [currentVisit.value, topLayer(), laid]
  return () => visit === currentVisit.value && top === topLayer() && before === laid
}

/** Puts something on top. Call what comes back once it is gone. */
export function openLayer(layer: Layer) {
  laid++
  layers.push(layer)
  return () => {
    const at = layers.indexOf(layer)
    if (at >= 0) layers.splice(at, 1)
  }
}

/** Lays something on the current screen that draws itself. */
export const openLayerHere = (close: () => void) => openLayer({ close, visit: currentVisit.value })

/** Lays there what a component shows while `open` is true. */
export function openLayerWhile(open: Ref<boolean>, close: () => void = () => (open.value = false)) {
  watch(open, (now, _before, onGone) => {
    if (now) onGone(openLayerHere(close))
  }, { immediate: true })
}

export function visitAt(at: number) {
  return visits[at]
}

/** Whoever goes here has left everything else. */
const ENDS_ALL = ['Home', 'Login']

/** How many steps back the nearest screen of a route stands, if there is one since the user was last on Home. */
export function stepsTo(name: string) {
  for (let at = position.value - 1; at >= 0; at--) {
    if (names[at] === name) return position.value - at
    if (ENDS_ALL.includes(names[at])) return undefined
  }
  return undefined
}

/** The visits that end when the user goes to this place in the history, besides the one that stands there. */
const endedBy = (at: number, name: string) =>
  visits.filter((visit, index): visit is Visit =>
    !!visit && index !== at && (index > at || ENDS_ALL.includes(name) || !visit.staysAlive))

/** Whether something that was typed, or a file on its way, would be lost with a visit. */
export const hasUnsavedChanges = (visit: Visit) =>
  [visit, ...coversOf(visit)].some(({ coming }) => coming) || [...(visit.unsaved ?? [])].some((lost) => lost())

/** Whether something that was typed would be lost by going to this place in the history. */
export const losesChanges = (at: number, name: string) => endedBy(at, name).some(hasUnsavedChanges)

function end(visit: Visit) {
  visits[visits.indexOf(visit)] = undefined
  for (const layer of layers.filter((one) => one.visit === visit)) layers.splice(layers.indexOf(layer), 1)
}

/** Follows the router to a place in the history: back to a visit that still lives, or into a new one. */
export function moveTo(at: number, name: string, open: () => Visit, returning: boolean) {
  endedBy(at, name).forEach(end)
  names.length = at
  names[at] = name
  const living = visits[at]
  if (living && returning) {
    position.value = at
    return living
  }
  if (living) end(living)
  const visit = shallowReactive(open())
  markRaw(visit.frame)
  visits[at] = visit
  position.value = at
  return visit
}

export const frameName = (id: number) => `visit-${id}`

/** The screen or panel that a component stands in. */
export function usePlace() {
  const place = inject(placeKey)
  if (!place) throw new Error('outside of a screen')
  return place
}

/** Lets the screen that calls it survive whatever is opened above it. In a panel, which ends with its choice, it does nothing. */
export function stayAlive() {
  const place = inject(placeKey, undefined)
  if (place && 'params' in place) (place as Visit).staysAlive = true
}

/** Has the user asked before the screen is left for good while this is true. */
export function askBeforeLeaving(unsaved: () => boolean) {
  const visit = inject(visitKey, undefined)
  if (!visit) return
  visit.unsaved ??= new Set()
  visit.unsaved.add(unsaved)
  // What a panel held is settled once that has closed.
  onScopeDispose(() => visit.unsaved?.delete(unsaved))
}
