import { markRaw, nextTick, shallowReactive, type Component } from 'vue'
import type { AnswerOf, Panel, PropsOf } from './panelTypes'
import { currentVisit, openLayer, newId, topPlace, type Cover } from './visits'

/** Whoever works by keyboard goes on where something was opened; on a phone a field would bring its own up again. */
export function keepFocus() {
  const opener = document.activeElement as HTMLElement | null
  return () => {
    if (opener && !opener.matches('input, textarea')) void nextTick(() => opener.focus({ preventScroll: true }))
  }
}

/**
 * Opens a panel over the current screen and answers with what it chose, or with nothing when it was left. The
 * panel tells its choice by the event `done` and gives up by `cancel`; stepping back counts as giving up.
 */
export const openCover = <P extends Panel>(panel: P, props: PropsOf<P>, title = '') => cover<AnswerOf<P>>(panel, props, title)

/** The same for a small question: it stands at the foot of the screen, which shows dimmed behind it. */
export const openSheet = <P extends Panel>(panel: P, props: PropsOf<P>) =>
  cover<AnswerOf<P>>(panel, props, topPlace.value?.title, true)

function cover<Choice>(panel: Panel, props: object, title = '', sheet = false): Promise<Choice | undefined> {
  const visit = currentVisit.value
  if (!visit) return Promise.resolve(undefined)
  const goOn = keepFocus()
  return new Promise((resolve) => {
    const cover: Cover = shallowReactive({
      id: newId(),
      title: title || visit.title,
      component: markRaw(panel as Component),
      props,
      sheet,
      visit,
      close(choice?: unknown) {
        remove()
        resolve(choice as Choice | undefined)
        goOn()
      },
    })
    const remove = openLayer(cover)
  })
}
