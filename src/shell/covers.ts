import { markRaw, nextTick, shallowReactive, type Component } from 'vue'
import type { AnswerOf, Panel, PropsOf } from './panelTypes'
import { currentVisit, newId, openLayer, topPlace, type Cover } from './visits'

/**
 * Remembers the focused element, and returns a function that focuses it again, for users with a keyboard. Text fields are not
 * focused again, since a phone would open its on-screen keyboard.
 */
export function keepFocus() {
  const opener = document.activeElement as HTMLElement | null
  return () => {
    if (opener && !opener.matches('input, textarea')) void nextTick(() => opener.focus({ preventScroll: true }))
  }
}

/**
 * Opens a panel over the current screen. Returns the choice that the panel emits as `done`, or undefined if the panel is
 * cancelled (event `cancel`) or closed by a step back.
 */
export const openCover = <P extends Panel>(panel: P, props: PropsOf<P>, title = '') => addCover<AnswerOf<P>>(panel, props, title)

/** Opens a small panel at the bottom of the screen. The rest of the screen is dimmed. */
export const openSheet = <P extends Panel>(panel: P, props: PropsOf<P>) =>
  addCover<AnswerOf<P>>(panel, props, topPlace.value?.title, true)

function addCover<Choice>(panel: Panel, props: object, title = '', sheet = false): Promise<Choice | undefined> {
  const visit = currentVisit.value
  if (!visit) return Promise.resolve(undefined)
  const restoreFocus = keepFocus()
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
        restoreFocus()
      },
    })
    const remove = openLayer(cover)
  })
}
