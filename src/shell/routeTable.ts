export type ScreenLoader = () => Promise<{ default: object }>

/** What a row of an area's route table says. */
export interface Route {
  /** '/' and the name unless given. */
  path?: string
  title?: string
  /** A route without one shows a plain page with its title. */
  screen?: ScreenLoader
  /** What an address may hand to the screen besides the parameters in its path. */
  query?: string[]
  /** Opens without a sign-in. */
  ignoreAuth?: boolean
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
export interface Panel {
  title?: string
  screen: ScreenLoader
}

export type PanelTable = Record<string, Panel>
