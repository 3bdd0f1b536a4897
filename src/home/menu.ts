import { ref, shallowRef } from 'vue'
import { permittedGroups } from '@/components/menu/permitted'
import { listOf } from '@/shell/http'
import { stockOn } from '@/shell/session'
import { getAllDmFavorite } from './api'
import { STOCK_GROUP, type DmFavoriteGroup } from './records'

/** What the user may open of the menu, in the company as it is now. */
export const shownGroups = (groups: DmFavoriteGroup[]) =>
  permittedGroups(groups, 'dmFavoriteList', ({ authority }) => authority)
    .filter(({ dmType }) => dmType !== STOCK_GROUP || stockOn())

/** The menu of applications, for reading or for choosing favourites. */
export function useMenu(type: 1 | 2) {
  const groups = shallowRef<DmFavoriteGroup[]>()
  const failure = ref('')

  async function load() {
    failure.value = ''
    const { status, message, data } = await getAllDmFavorite(type)
    if (status === 200) groups.value = shownGroups(listOf(data))
    else failure.value = message || '加载失败'
  }

  return { groups, failure, load }
}
