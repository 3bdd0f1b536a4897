import type { Component } from 'vue'
import { openCover } from './covers'
import { late } from './late'
import type { PanelTable } from './routeTable'

let panels: PanelTable = {}

export function registerPanels(all: PanelTable) {
  panels = all
}

/** Their own code loads when they first show. One that no area has yet shows as a plain page. */
export const panel = (name: string): Component => late(panels[name]?.screen)

/** For what is better missing than shown half. */
export const loadPanel = (name: string) =>
  panels[name]!.screen().then((module) => module.default as Component, () => undefined)

export function openPanel<Choice>(name: string, props?: object, title = panels[name]?.title) {
  return openCover<Choice>(panel(name), { ...panels[name]?.props, ...props }, title)
}
