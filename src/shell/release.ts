import { confirmDiscard } from './notice'
import { hasUnsavedChanges, livingVisits } from './visits'

/** Whether the server delivers a newer version of the app: its page then starts another script. */
export async function isOutdated() {
  const start = document.querySelector('[type=module]')?.getAttribute('src') ?? ''
  const page = await fetch('', { cache: 'no-cache' }).catch(() => undefined)
  return !!page?.ok && !(await page.text()).includes(start)
}

export const NEW_VERSION_TEXT = '应用已更新，重新加载后可继续使用'
export const RELOAD_TEXT = '重新加载'

export async function reloadApp() {
  if (!livingVisits.value.some(hasUnsavedChanges) || (await confirmDiscard())) location.reload()
}
