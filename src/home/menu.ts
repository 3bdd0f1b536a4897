import { permittedGroups } from '@/components/menu/permitted'
import { listOf } from '@/shell/http'
import { can, stockOn } from '@/shell/session'
import { useRecord } from '@/shell/useRecord'
import { menuGroups, myFavourites } from './api'
import { STOCK_GROUP, type DmFavorite, type DmFavoriteGroup } from './records'

/** What the user may open of the menu, in the company as it is now. */
export const shownGroups = (groups: DmFavoriteGroup[]) =>
  permittedGroups(groups, 'dmFavoriteList', ({ authority }) => authority)
    .filter(({ dmType }) => dmType !== STOCK_GROUP || stockOn())

/** The menu of applications, for choosing favourites (1) or for reading (2). */
export const useMenu = (type: 1 | 2, wanted: (group: DmFavoriteGroup) => boolean = () => true) =>
  useRecord(() => menuGroups(type), (data) => shownGroups(listOf<DmFavoriteGroup>(data)).filter(wanted))

/** The user's own applications, in their order. */
export const useFavourites = () =>
  useRecord(myFavourites, (data) => listOf<DmFavorite>(data).filter(({ authority }) => can(authority)))
