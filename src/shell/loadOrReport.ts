import { confirm, toast } from './notice'
import { isOutdated, NEW_VERSION_TEXT, RELOAD_TEXT, reloadApp } from './release'

async function reportFailure(name: string) {
  if (!(await isOutdated())) toast(`${name}加载失败，请重试`)
  else if (await confirm(NEW_VERSION_TEXT, { confirm: RELOAD_TEXT })) await reloadApp()
}

/** Loads code or data of the app that a tap needs. If loading fails, tells the user and returns undefined. */
export const loadOrReport = <T>(part: Promise<T>, name: string): Promise<T | undefined> =>
  part.catch(() => void reportFailure(name))
