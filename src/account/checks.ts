import { nextTick } from 'vue'

export type FieldState = '' | 'success' | 'error'

export const isMobile = (text: string) => /^1[3-9]\d{9}$/.test(text)
export const isPassword = (text: string) => text.length >= 6 && text.length <= 16

/** Takes the focus from the current field, which triggers its check. */
export function blurField() {
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
  return nextTick()
}
