import { computed, inject, markRaw, shallowReactive, shallowRef, type Component, type InjectionKey } from 'vue'
import type { RouteSettings } from './routeTable'

export interface TitleButton {
  text: string
  onTap: () => void
}

/** What fills the main area: a screen, or a panel that covers it. Title and title-bar button are its own. */
export interface Place {
  id: number
  title: string
  button?: TitleButton
  /** How often the user had its code loaded again. */
  tries?: number
}

/** A panel over a screen, which stays as it is beneath. */
export interface Cover extends Place {
  component: Component
  props: object
  /** Stands at the foot of the screen and leaves the rest to be seen. */
  sheet: boolean
  close: (choice?: unknown) => void
}

/** One stay on a route, from entering it until it is left for good. */
export interface Visit extends Place {
  route: string
  settings: RouteSettings
  params: Record<string, unknown>
  covers: Cover[]
  /** The screen in its frame, under a name of its own by which it is kept alive or let go. */
  frame: Component
}

export const placeKey: InjectionKey<Place> = Symbol('place')
export const visitKey: InjectionKey<Visit> = Symbol('visit')

let lastId = 0
export const newId = () => ++lastId

/** The living visits by their position in the page's history, and the routes that stand there. */
const visits = shallowReactive<(Visit | undefined)[]>([])
const routes: string[] = []
const position = shallowRef(0)

export const currentPosition = () => position.value
export const currentVisit = computed(() => visits[position.value])
export const topPlace = computed<Place | undefined>(() => {
  const visit = currentVisit.value
  return visit?.covers[visit.covers.length - 1] ?? visit
})
/** Whether something may be typed on a screen beneath the current one. */
export const formBeneath = () => visits.slice(0, position.value).some((visit) => visit?.settings.form)
export const livingFrames = computed(() => visits.flatMap((visit) => (visit ? [frameName(visit.id)] : [])))

export const frameName = (id: number) => `visit-${id}`

/** The living visit of a route beneath the current one, and how many steps back it is. */
export function visitBelow(route: string) {
  for (let at = position.value - 1; at >= 0; at--) {
    const visit = visits[at]
    if (visit?.route === route) return { visit, steps: position.value - at }
  }
  return undefined
}

/** Whoever goes here has left everything else. */
const ENDS_ALL = ['Home', 'Login']

/** Lists survive a trip to their detail and on from there, forms whatever is opened above them. */
const survives = ({ settings }: Visit, above: string) => settings.form || settings.details?.includes(above)

/** Follows the router to a place in the history: back to a visit that still lives, or into a new one. */
export function moveTo(at: number, open: () => Omit<Visit, 'covers'>, returning: boolean) {
  const living = returning ? visits[at] : undefined
  const visit = living ?? shallowReactive({ ...open(), covers: shallowReactive<Cover[]>([]) })
  markRaw(visit.frame)
  visits.length = routes.length = at + 1
  visits[at] = visit
  routes[at] = visit.route
  position.value = at
  visits.slice(0, at).forEach((below, index) => {
    if (below && (ENDS_ALL.includes(visit.route) || !survives(below, routes[index + 1]!))) visits[index] = undefined
  })
  return visit
}

/** The screen or panel that a component stands in. */
export function usePlace() {
  const place = inject(placeKey)
  if (!place) throw new Error('outside of a screen')
  return place
}
