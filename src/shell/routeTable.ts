export type ScreenLoader = () => Promise<{ default: object }>

/** A row of an area's route table. */
export interface Route {
  /** Defaults to "/" and the route's name. */
  path?: string
  title?: string
  screen: ScreenLoader
  /** Props for the screen. They allow several routes to share one screen, such as stock-in and stock-out. */
  props?: object
  /** Query parameters that an address may pass to the screen, besides those in its path. */
  query?: string[]
  /** Opens without a sign-in. */
  ignoreAuth?: boolean
  /** Only for users who have not signed in. All others are redirected to Home. */
  entrance?: boolean
  /** Shows the tab bar. */
  showNavBar?: boolean
  /** Hides the title bar. */
  bare?: boolean
  /** The screen sets the host's title-bar button itself. */
  ignoreTitle?: boolean
  /** The only routes to which a step back from here may lead. All others are redirected to Home. */
  backPaths?: string[]
  /** Shows the guide for new users over the screen. */
  guide?: boolean
}

export type RouteTable = Record<string, Route>

/** All route names. `src/areas.ts` adds the routes of all areas. */
export interface RouteNames {}

export type RouteName = Exclude<keyof RouteNames, `/${string}`>

/** A screen, or a part of one, that other areas and the shared code open by its name. */
interface Panel {
  title?: string
  screen: ScreenLoader
  props?: object
}

export type PanelTable = Record<string, Panel>

/** Fills the parameters into a route's path. Returns undefined if a required parameter is missing. */
export function addressOf(path: string, params: Record<string, unknown>) {
  const segments: string[] = []
  for (const segment of path.split('/')) {
    const [, key, optional] = /^:(\w+)(\?)?$/.exec(segment) ?? []
    const value = String((key ? params[key] : segment) ?? '')
    if (key && !value && !optional) return undefined
    if (value || !key) segments.push(encodeURIComponent(value))
  }
  return segments.join('/')
}

function decode(text: string) {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/** Returns the path parameters of an address, or undefined if the address does not match the path. */
export function readAddress(path: string, address: string) {
  const given = address.split('/').filter(Boolean)
  const segments = path.split('/').filter(Boolean)
  if (given.length > segments.length) return undefined
  const found: Record<string, string> = {}
  for (const [at, segment] of segments.entries()) {
    const text = given[at]
    if (segment.startsWith(':')) {
      if (text) found[segment.replace(/\W/g, '')] = decode(text)
      else if (!segment.endsWith('?')) return undefined
    } else if (text?.toLowerCase() !== segment.toLowerCase()) return undefined
  }
  return found
}
