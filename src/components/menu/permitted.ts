import { go, hasRoute, type Params } from '@/shell/nav'
import { listOf } from '@/shell/http'
import type { Need } from '@/shell/rightsTable'
import { can } from '@/shell/session'

/** Where an entry of a menu that the server keeps leads. */
export interface MenuLocation {
  name: string
  params?: Params
}

/** Each group with those entries that the user may open, in their order; a group left without any goes. */
export function permittedGroups<List extends string, Group extends Record<List, object[]>>(
  groups: Group[],
  list: List,
  permission: (entry: Group[List][number]) => Need,
): Group[] {
  return groups
    .map((group) => ({ ...group, [list]: listOf<Group[List][number]>(group[list]).filter((entry) => can(permission(entry))) }))
    .filter((group) => group[list].length)
}

/** Opens it when it is one of the app's routes. */
export function openLocation(location?: MenuLocation | null) {
  if (location && hasRoute(location.name)) go(location.name, location.params)
}
