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

/** For what is better missing than shown half. */
export const loadPanel = (name: string) =>
  panels[name]!().then((module) => module.default as Component, () => undefined)

export function openPanel<Choice>(name: string, props?: object, title?: string) {
  return openCover<Choice>(panel(name), props, title)
}
