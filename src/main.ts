import { panels, routes, screens } from './areas'
import { start } from './shell/start'

start(routes, screens, panels)
