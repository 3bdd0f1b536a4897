import { nextTick } from 'vue'

export type FieldState = '' | 'success' | 'error'

export const isMobile = (text: string) => /^1[3-9]\d{9}$/.test(text)
export const isPassword = (text: string) => text.length >= 6 && text.length <= 16

/** The field that is still being typed in is checked when it is left. */
export function leaveField() {
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
  return nextTick()
}
