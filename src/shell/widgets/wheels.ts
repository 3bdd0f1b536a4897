import type { VNode } from 'vue'

/** Sets ARIA roles, since the library marks a wheel's options as buttons. For `@vue:mounted` and `@vue:updated` of a picker. */
export function nameWheels({ el }: VNode) {
  for (const wheel of (el as HTMLElement).querySelectorAll('ul')) {
    wheel.setAttribute('role', 'listbox')
    wheel.setAttribute('aria-label', '选项')
    for (const row of wheel.children) {
      row.setAttribute('role', 'option')
      row.setAttribute('aria-selected', String(row.classList.contains('van-picker-column__item--selected')))
    }
  }
}
