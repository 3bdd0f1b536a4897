import { confirmDiscard } from './notice'
import { hasUnsavedChanges, livingVisits } from './visits'

/** Whether the server hands out a newer app: it starts with another script than this one. */
export async function outdated() {
  const start = document.querySelector('[type=module]')?.getAttribute('src') ?? ''
  const page = await fetch('', { cache: 'no-cache' }).catch(() => undefined)
  return !!page?.ok && !(await page.text()).includes(start)
}

export const NEWER = '应用已更新，重新加载后可继续使用'
export const RELOAD = '重新加载'

export async function reloadApp() {
  if (!livingVisits.value.some(hasUnsavedChanges) || (await confirmDiscard())) location.reload()
}
