/** What a row of an area's route table says. The path is '/' and the name unless given. */
export interface RouteSettings {
  path?: string
  title?: string
  /** Marks lists with a detail of their own, and registration. What keeps them are `details` and `form`. */
  keepAlive?: boolean
  ignoreAuth?: boolean
  showNavBar?: boolean
  /** The screen sets the host's title-bar button itself. */
  ignoreTitle?: boolean
  /** Leaving for any other route lands on Home. */
  backPaths?: string[]
  /** The details of a list: only a trip to one of them finds the list again as it was left. */
  details?: string[]
  /** A form stays as typed while other screens are opened above it. */
  form?: boolean
}

export type RouteTable = Record<string, RouteSettings>

export type ScreenLoader = () => Promise<{ default: object }>

/** The screens of a table's routes. A route without one shows a plain page with its title. */
export type Screens<T extends RouteTable> = { [K in keyof T]?: ScreenLoader }

/** Every route name; `src/areas.ts` fills it from the tables of all areas. */
export interface RouteNames {}

export type RouteName = Exclude<keyof RouteNames, `/${string}`>
