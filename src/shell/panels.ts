import type { Component } from 'vue'
import { openCover } from './covers'
import { late } from './late'
import type { ScreenLoader } from './routeTable'

/** What lower layers and other areas show by name: embedded details, pickers, guides. Their own code loads then. */
export type Panels = Record<string, ScreenLoader>

let panels: Panels = {}

export function registerPanels(all: Panels) {
  panels = all
}

export const panel = (name: string): Component => late(panels[name])

export function openPanel<Choice>(name: string, props?: object, title?: string) {
  return openCover<Choice>(panel(name), props, title)
}
