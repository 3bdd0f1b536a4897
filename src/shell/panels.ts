import type { Component } from 'vue'
import { openCover } from './covers'
import { lazy } from './lazy'
import type { AnswerOf, Panel, PropsOf } from './panelTypes'
import type { PanelTable } from './routeTable'

/** Every panel with its row; `src/areas.ts` fills it from the tables of all areas. */
export interface Panels {}

type Name = keyof Panels
type ScreenOf<N extends Name> = Panels[N] extends { screen: () => Promise<{ default: infer Screen }> } ? Screen : unknown
/** What its row hands over already can be left out. */
type Given<N extends Name> = Panels[N] extends { props: object } ? Partial<PropsOf<ScreenOf<N>>> : PropsOf<ScreenOf<N>>

let panels: PanelTable = {}

export function registerPanels(all: PanelTable) {
  panels = all
}

/** For what is better missing than shown half. */
export const loadPanel = (name: Name) =>
  panels[name]!.screen().then((module) => module.default as Component, () => undefined)

/** Opens a panel of another area. */
export function openPanel<N extends Name>(name: N, given: Given<N>, title = panels[name]?.title) {
  const { screen, props } = panels[name]!
  return openCover(lazy(screen) as Panel, { ...props, ...(given as object) }, title) as Promise<AnswerOf<ScreenOf<N>> | undefined>
}
