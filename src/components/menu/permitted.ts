import { go, hasRoute, type Params } from '@/shell/nav'
import { listOf } from '@/shell/http'
import type { Need } from '@/shell/rightsTable'
import { can } from '@/shell/session'

/** The route that a menu entry from the server opens. */
export interface MenuLocation {
  name: string
  params?: Params
}

/** Removes the entries that the user may not open, and groups that have none left. */
export function permittedGroups<List extends string, Group extends Record<List, object[]>>(
  groups: Group[],
  list: List,
  permission: (entry: Group[List][number]) => Need,
): Group[] {
  return groups
    .map((group) => ({ ...group, [list]: listOf<Group[List][number]>(group[list]).filter((entry) => can(permission(entry))) }))
    .filter((group) => group[list].length)
}

/** Opens a location if its route exists in the app. */
export function openLocation(location?: MenuLocation | null) {
  if (location && hasRoute(location.name)) go(location.name, location.params)
}
