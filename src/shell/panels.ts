import { defineAsyncComponent, type Component } from 'vue'
import { openCover } from './covers'
import PlainScreen from './PlainScreen.vue'
import type { ScreenLoader } from './routeTable'

/** What lower layers and other areas show by name: embedded details, pickers, guides. Their own code loads then. */
export type Panels = Record<string, ScreenLoader>

let panels: Panels = {}
const loaded = new Map<string, Component>()

export function registerPanels(all: Panels) {
  panels = all
}

/** A panel by name; one that is still to come is a plain page. */
export function panel(name: string): Component {
  const load = panels[name]
  if (!load) return PlainScreen
  const component = loaded.get(name) ?? defineAsyncComponent(load as () => Promise<Component>)
  loaded.set(name, component)
  return component
}

export function openPanel<Choice>(name: string, props?: object, title?: string) {
  return openCover<Choice>(panel(name), props, title)
}
