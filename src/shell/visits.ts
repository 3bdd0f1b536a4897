/*
 * The screens that the user has open.
 *
 * A *visit* is one stay on a route, from entering the route until it is left for good. Visits that call `stayAlive` (lists,
 * details, forms) keep their state while later screens are open; all others are rendered again after a step back.
 * Each visit has a stack of *layers*, which a step back closes first. The visit's frame renders panels and sheets (*covers*);
 * pickers, message boxes and pictures render themselves.
 * Visits and covers are both a *place*: a component can set the title and the title-bar button of the place that contains it.
 *
 * `nav.ts` navigates between visits, `covers.ts` opens panels and sheets, `ScreenFrame.vue` renders a visit.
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
  /** Number of retries after the code could not be loaded. Used as a `key`, so that each retry renders again. */
  tries?: number
  /** Number of running file uploads. */
  coming?: number
}

export interface Visit extends Place {
  name: string
  route: Route
  params: Record<string, unknown>
  /** Renders the screen. Each frame has its own component name, by which `KeepAlive` keeps or drops it. */
  frame: Component
  staysAlive?: boolean
  /** Checks of the visit's forms for unsaved changes. */
  unsaved?: Set<UnsavedCheck>
}

/** Returns `maybe` if the server may have saved the changes, since the answer was lost. */
type UnsavedCheck = () => boolean | 'maybe'

interface Layer extends Pick<Place, 'coming'> {
  close(): void
  /** The visit that the layer belongs to. Message boxes have none, since they cover any screen. */
  visit?: Visit
}

export interface Cover extends Place, Layer {
  component: Component
  props: object
  /** Covers only the lower part of the screen. The rest is dimmed. */
  sheet: boolean
  close(choice?: unknown): void
}

export const placeKey: InjectionKey<Place> = Symbol('place')
export const visitKey: InjectionKey<Visit> = Symbol('visit')

let lastId = 0
export const newId = () => ++lastId

/** Visits by history position; undefined where a visit has ended. */
const visits = shallowReactive<(Visit | undefined)[]>([])
/** Route names by history position, also of visits that have ended. */
const routeNames: string[] = []
const position = shallowRef(0)
const layers = shallowReactive<Layer[]>([])

export const currentPosition = () => position.value
export const currentVisit = computed(() => visits[position.value])
export const livingVisits = computed(() => visits.filter((visit) => !!visit))

const isCover = (layer: Layer): layer is Cover => 'component' in layer
export const coversOf = (visit?: Visit) => layers.filter(isCover).filter((cover) => cover.visit === visit)
export const topLayer = () => layers.filter(({ visit }) => !visit || visit === currentVisit.value).pop()
/** Whether the current visit has open layers. Message boxes do not count. */
export const hasOpenLayer = computed(() => layers.some(({ visit }) => visit && visit === currentVisit.value))
export const topPlace = computed<Place | undefined>(() => coversOf(currentVisit.value).pop() ?? currentVisit.value)

/** Counts all layers that have ever been opened. */
let openedLayers = 0

/**
 * Guards against late answers: returns a function that returns false once the user has left the screen, or has opened or closed a
 * layer. A late answer must neither cover that layer nor overwrite a newer choice.
 */
export function staleGuard() {
  const [visit, top, before] = [currentVisit.value, topLayer(), openedLayers]
  return () => visit === currentVisit.value && top === topLayer() && before === openedLayers
}

/** Adds a layer on top. Returns a function that removes the layer. */
export function openLayer(layer: Layer) {
  openedLayers++
  layers.push(layer)
  return () => {
    const at = layers.indexOf(layer)
    if (at >= 0) layers.splice(at, 1)
  }
}

/** Adds a layer to the current visit, for components that render themselves. */
export const openLayerHere = (close: () => void) => openLayer({ close, visit: currentVisit.value })

/** Adds a layer to the current visit while `open` is true. */
export function openLayerWhile(open: Ref<boolean>, close: () => void = () => (open.value = false)) {
  watch(open, (now, _before, onGone) => {
    if (now) onGone(openLayerHere(close))
  }, { immediate: true })
}

export function visitAt(at: number) {
  return visits[at]
}

/** Opening these routes ends all other visits. */
const ENDS_ALL = ['Home', 'Login']

/** Number of steps back to the nearest screen of a route; undefined if there is none since the user was last on Home. */
export function stepsTo(name: string) {
  for (let at = position.value - 1; at >= 0; at--) {
    if (routeNames[at] === name) return position.value - at
    if (ENDS_ALL.includes(routeNames[at])) return undefined
  }
  return undefined
}

/** The visits that end when the user navigates to history position `at`, except the one at that position. */
const visitsEndedBy = (at: number, name: string) =>
  visits.filter((visit, index): visit is Visit =>
    !!visit && index !== at && (index > at || ENDS_ALL.includes(name) || !visit.staysAlive))

/** Whether unsaved changes or a running upload would be lost if the visit ended. */
export const hasUnsavedChanges = (visit: Visit) =>
  [visit, ...coversOf(visit)].some(({ coming }) => coming) || [...(visit.unsaved ?? [])].some((lost) => lost())

/** Whether the server may have saved the unsaved changes. If several forms have some, the latest form counts. */
export const mayBeSaved = () =>
  livingVisits.value.flatMap(({ unsaved = [] }) => [...unsaved].map((check) => check())).filter(Boolean).pop() === 'maybe'

/** Whether navigating to history position `at` would lose unsaved changes. */
export const losesChanges = (at: number, name: string) => visitsEndedBy(at, name).some(hasUnsavedChanges)

function endVisit(visit: Visit) {
  visits[visits.indexOf(visit)] = undefined
  for (const layer of layers.filter((one) => one.visit === visit)) layers.splice(layers.indexOf(layer), 1)
}

/** Sets the current visit after a navigation. A step back (`returning`) reuses the visit at `at` if it is still alive. */
export function moveTo(at: number, name: string, open: () => Visit, returning: boolean) {
  visitsEndedBy(at, name).forEach(endVisit)
  routeNames.length = at
  routeNames[at] = name
  const existingVisit = visits[at]
  if (existingVisit && returning) {
    position.value = at
    return existingVisit
  }
  if (existingVisit) endVisit(existingVisit)
  const visit = shallowReactive(open())
  markRaw(visit.frame)
  visits[at] = visit
  position.value = at
  return visit
}

export const frameName = (id: number) => `visit-${id}`

/** The screen or panel that contains the calling component. */
export function usePlace() {
  const place = inject(placeKey)
  if (!place) throw new Error('outside of a screen')
  return place
}

/** Keeps the calling screen alive while later screens are open. No effect in panels, which end with their choice. */
export function stayAlive() {
  const place = inject(placeKey, undefined)
  if (place && 'params' in place) (place as Visit).staysAlive = true
}

/** Asks the user before the screen is left for good while there are unsaved changes. */
export function askBeforeLeaving(unsaved: UnsavedCheck) {
  const visit = inject(visitKey, undefined)
  if (!visit) return
  visit.unsaved ??= new Set()
  visit.unsaved.add(unsaved)
  // Once a panel has closed, its input has been passed on or discarded.
  onScopeDispose(() => visit.unsaved?.delete(unsaved))
}
