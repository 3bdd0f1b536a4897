import { confirm, toast } from './notice'
import { RELOAD, reloadApp, NEWER, outdated } from './release'

async function tellLost(name: string) {
  if (!(await outdated())) toast(`${name}加载失败，请重试`)
  else if (await confirm(NEWER, { confirm: RELOAD })) await reloadApp()
}

/** What a tap needs of the app's own files. Where it does not come, the user is told, and there is nothing. */
export const fetched = <T>(part: Promise<T>, name: string): Promise<T | undefined> =>
  part.catch(() => void tellLost(name))
