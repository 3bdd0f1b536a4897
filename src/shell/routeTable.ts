export type ScreenLoader = () => Promise<{ default: object }>

/** What a row of an area's route table says. */
export interface Route {
  /** '/' and the name unless given. */
  path?: string
  title?: string
  screen: ScreenLoader
  /** What this route hands to its screen: several may share one, as stock that comes in and stock that goes out do. */
  props?: object
  /** What an address may hand to the screen besides the parameters in its path. */
  query?: string[]
  /** Opens without a sign-in. */
  ignoreAuth?: boolean
  /** For those who have not signed in yet: whoever has comes Home instead. */
  entrance?: boolean
  /** The tab bar stands below it. */
  showNavBar?: boolean
  /** No title bar stands above it. */
  bare?: boolean
  /** The screen sets the host's title-bar button itself. */
  ignoreTitle?: boolean
  /** Stepping back from here to any other route lands on Home. */
  backPaths?: string[]
  /** The tips for new users show over it. */
  guide?: boolean
}

export type RouteTable = Record<string, Route>

/** Every route name; `src/areas.ts` fills it from the tables of all areas. */
export interface RouteNames {}

export type RouteName = Exclude<keyof RouteNames, `/${string}`>

/** A screen or part of one that other areas and the shared layers open by its name. */
interface Panel {
  title?: string
  screen: ScreenLoader
  props?: object
}

export type PanelTable = Record<string, Panel>

/** The address of a route with its parameters in it. Without one that its path needs there is none. */
export function addressOf(path: string, params: Record<string, unknown>) {
  const words: string[] = []
  for (const word of path.split('/')) {
    const [, key, optional] = /^:(\w+)(\?)?$/.exec(word) ?? []
    const value = String((key ? params[key] : word) ?? '')
    if (key && !value && !optional) return undefined
    if (value || !key) words.push(encodeURIComponent(value))
  }
  return words.join('/')
}

function decode(text: string) {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/** What an address holds in the places of a path's parameters, if it is one of that path. */
export function readAddress(path: string, address: string) {
  const given = address.split('/').filter(Boolean)
  const words = path.split('/').filter(Boolean)
  if (given.length > words.length) return undefined
  const found: Record<string, string> = {}
  for (const [at, word] of words.entries()) {
    const text = given[at]
    if (word.startsWith(':')) {
      if (text) found[word.replace(/\W/g, '')] = decode(text)
      else if (!word.endsWith('?')) return undefined
    } else if (text?.toLowerCase() !== word.toLowerCase()) return undefined
  }
  return found
}
