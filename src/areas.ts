/*
 * Joins the route tables of all areas into one object, and their panel tables into another. The
 * same list also feeds the types: its tables are merged into interfaces declared by the shell,
 * which thus knows each route and panel name without importing an area. An area added to the list
 * is covered by both.
 */
import * as account from './account/routes'
import * as components from './components/routes'
import * as delivery from './delivery/routes'
import * as expense from './expense/routes'
import * as funds from './funds/routes'
import * as home from './home/routes'
import * as invoice from './invoice/routes'
import * as masterdata from './masterdata/routes'
import * as payments from './payments/routes'
import * as production from './production/routes'
import * as projects from './projects/routes'
import * as purchase from './purchase/routes'
import * as reports from './reports/routes'
import * as sales from './sales/routes'
import * as settlement from './settlement/routes'
import type { PanelTable, RouteTable } from './shell/routeTable'
import * as stock from './stock/routes'
import * as stockcontrol from './stockcontrol/routes'

/** The only file that imports all areas: their routes and, if they have any, their panels. */
const areas = [
  account, home, components, masterdata, sales, purchase, settlement, expense, payments, invoice, funds, reports, delivery, stock,
  stockcontrol, production, projects,
] as const

/** Turns a union into an intersection, to combine the tables of all areas. */
type All<Union> = (Union extends unknown ? (table: Union) => void : never) extends (table: infer Table) => void ? Table : never
type AllRoutes = All<(typeof areas)[number]['routes']>
/**
 * `Extract` leaves out areas without `panels`, on which the property access would not compile.
 */
type AllPanels = All<Extract<(typeof areas)[number], { panels: object }>['panels']>

/**
 * An interface declared again in a module is merged with the existing one, so this adds names and
 * replaces nothing.
 */
declare module './shell/routeTable' {
  interface RouteNames extends AllRoutes {}
}
declare module './shell/panels' {
  interface Panels extends AllPanels {}
}

/**
 * If two areas use the same route name, the later one in `areas` silently wins.
 */
export const routes: RouteTable = Object.assign({}, ...areas.map((area) => area.routes))
export const panels: PanelTable = Object.assign({}, ...areas.map((area) => ('panels' in area ? area.panels : {})))
