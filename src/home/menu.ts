import { permittedGroups } from '@/components/menu/permitted'
import { listOf } from '@/shell/http'
import { can, stockOn } from '@/shell/session'
import { useRecord } from '@/shell/useRecord'
import { menuGroups, myFavourites } from './api'
import { STOCK_GROUP, type DmFavorite, type DmFavoriteGroup } from './records'

/** Menu groups with the entries that the user may open. The stock group needs the stock module. */
export const shownGroups = (groups: DmFavoriteGroup[]) =>
  permittedGroups(groups, 'dmFavoriteList', ({ authority }) => authority)
    .filter(({ dmType }) => dmType !== STOCK_GROUP || stockOn())

/** Loads the menu of applications: to choose favourites from (1), or to open them (2). */
export const useMenu = (type: 1 | 2, wanted: (group: DmFavoriteGroup) => boolean = () => true) =>
  useRecord(() => menuGroups(type), (data) => shownGroups(listOf<DmFavoriteGroup>(data)).filter(wanted))

/** Loads the user's favourite applications. */
export const useFavourites = () =>
  useRecord(myFavourites, (data) => listOf<DmFavorite>(data).filter(({ authority }) => can(authority)))
