/*
 * Expands the role code of an employee into the full list of rights that `can` checks in
 * `callerOf` and `perform`. The rights table is flattened once into complete names, and
 * `permissionsOf` keeps those covered by the role's prefixes. A prefix takes effect only through
 * names in that table, so a right added there reaches every role whose prefixes cover it.
 */
import { rightsTable, type Right } from '../../src/shell/rightsTable'

const allPermissions = Object.entries(rightsTable).flatMap(([object, names]) =>
  names.split(' ').map((name) => `${object}:${name}` as Right),
)

/** All prefixes of a permission, and the permission itself: `om`, `om:sale`, `om:sale:add`. */
type Prefix<Text> = Text extends `${infer First}:${infer Rest}` ? First | `${First}:${Prefix<Rest>}` : Text
type Grants = Prefix<Right>[]

/** Permissions of all employees: own expense reports and advances, and job bookings. */
const everyone: Grants = [
  'er:er', 'er:es:add', 'er:es:menu', 'er:es:view', 'er:loan', 'index:own', 'wh:workOrder:add', 'wh:workOrder:menu',
  'wh:workOrder:view',
]

/** Permissions by role code. A prefix includes all permissions below it. Administrators (`cjgly`) have all permissions. */
const grants: Record<string, Grants> = {
  cwry: [
    'aa', 'bg', 'data', 'er', 'es', 'fs', 'index', 'om:purchase:view', 'om:sale:view', 'om:sale:attachmentView', 'rpt',
    'rs', 'setting:biz', 'setting:fin', 'tm', 'wh:in:view', 'wh:out:view', 'wh:query', 'wh:move:view', 'wh:product:view',
    'wh:workOrder',
  ],
  xsry: [
    ...everyone, 'bg:bg:view', 'data:deliver', 'data:sale', 'index:board:inflow', 'index:board:sales', 'index:flow',
    'index:orderProject', 'om:sale', 'rpt:achieve', 'rpt:daily:rec', 'rpt:order', 'rs', 'setting:biz:related',
    'setting:biz:service:view', 'setting:fin:pro', 'setting:fin:settle:view', 'tm:apply', 'wh:query',
  ],
  cgry: [
    ...everyone, 'bg:bg:view', 'data:purchase', 'data:wh:money', 'es:prepay', 'es:purchase', 'index:board:outflow',
    'index:board:purchase', 'index:flow', 'index:orderProject', 'om:purchase', 'rpt:daily:copewith', 'setting:biz',
    'setting:fin:pro:view', 'setting:fin:settle:view', 'tm:inbound', 'wh:in:add', 'wh:in:view', 'wh:query',
  ],
  kgry: [
    ...everyone, 'data:wh', 'es:other:view', 'index:inventory', 'rpt:wh', 'rs:deliver', 'setting:biz:service', 'setting:wh', 'wh',
  ],
  cnry: [
    ...everyone, 'data:purchase:money', 'data:sale:money', 'er', 'es:otherpay', 'es:other:view', 'es:purchase:view',
    'fs', 'index:board:fund', 'index:board:inflow', 'index:board:outflow', 'index:flow', 'rs:prepaid', 'rs:sale:view',
    'setting:fin:bank', 'tm:register',
  ],
  ptry: everyone,
}

/**
 * Entries are never cleared, which works because the grants are constant. Callers share the stored
 * arrays and must not change them.
 */
const cache = new Map<string, Right[]>()

export function permissionsOf(roleCode: string) {
  if (roleCode === 'cjgly') return allPermissions
  let permissions = cache.get(roleCode)
  if (!permissions) {
    // A code without grants, such as the empty one of an employee without a role, gets an empty
    // list.
    const prefixes = grants[roleCode] ?? []
    // The added colons make whole segments match: `er:es:add` covers itself, since `er:es:add:`
    // starts with `er:es:add:`, but would not cover a right named `er:es:addAll`. Overlapping
    // prefixes cause no duplicates.
    permissions = allPermissions.filter((one) => prefixes.some((prefix) => `${one}:`.startsWith(`${prefix}:`)))
    cache.set(roleCode, permissions)
  }
  return permissions
}
