import type { Component } from 'vue'
import { openCover } from './covers'
import { lazy } from './lazy'
import type { AnswerOf, Panel, PropsOf } from './panelTypes'
import type { PanelTable } from './routeTable'

/** All panels by name. `src/areas.ts` adds the panels of all areas. */
export interface Panels {}

type Name = keyof Panels
type ScreenOf<N extends Name> = Panels[N] extends { screen: () => Promise<{ default: infer Screen }> } ? Screen : unknown
/** Props that the panel's table row already sets are optional. */
type Given<N extends Name> = Panels[N] extends { props: object } ? Partial<PropsOf<ScreenOf<N>>> : PropsOf<ScreenOf<N>>

let panels: PanelTable = {}

export function registerPanels(all: PanelTable) {
  panels = all
}

/** Loads a panel that its screen can do without: returns undefined if the code cannot be loaded. */
export const loadPanel = (name: Name) =>
  panels[name]!.screen().then((module) => module.default as Component, () => undefined)

/** Opens a panel of another area. */
export function openPanel<N extends Name>(name: N, given: Given<N>, title = panels[name]?.title) {
  const { screen, props } = panels[name]!
  return openCover(lazy(screen) as Panel, { ...props, ...(given as object) }, title) as Promise<AnswerOf<ScreenOf<N>> | undefined>
}
