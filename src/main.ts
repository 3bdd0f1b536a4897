/*
 * Entry point: hands the routes and panels to the shell.
 */
import { panels, routes } from './areas'
import { start } from './shell/start'

start(routes, panels)
