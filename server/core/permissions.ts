/** What may be done, by object: `om:sale` with `view` is the permission `om:sale:view`. */
const actions = {
  'aa:aa': 'delete modify sort view',
  'bg:bg': 'add change pause view',
  'data:deliver:money': 'view',
  'data:purchase:money': 'menu view',
  'data:sale:detail': 'view',
  'data:sale:money': 'menu',
  'data:sale:profit': 'menu',
  'data:sale:totalmoney': 'view',
  'data:wh:money': 'menu view',
  'data:wh:move': 'menu',
  'er:er': 'add menu view',
  'er:es': 'add cancel hx menu view',
  'er:loan': 'add menu view',
  'es:other': 'add cancel tmp view',
  'es:otherpay': 'add cancel menu view',
  'es:prepay': 'add cancel menu view',
  'es:purchase': 'account cancel new outnew tmp view',
  'fs:biz': 'cancel view',
  'fs:pay': 'add',
  'fs:receive': 'add view',
  'fs:summary': 'inflow outflow view',
  'fs:transfer': 'cancel',
  'index:board:fund': 'view',
  'index:board:inflow': 'view',
  'index:board:newsletter': 'menu view',
  'index:board:outflow': 'view',
  'index:board:project': 'view',
  'index:board:purchase': 'view',
  'index:board:sales': 'view',
  'index:flow': 'menu',
  'index:inventory': 'menu',
  'index:orderProject': 'menu',
  'index:own': 'menu',
  'index:profit': 'menu',
  'om:purchase': 'add change continue delete finish pause resume view',
  'om:sale': 'add attachmentView change continue delete finish pause resume view',
  'rpt:achieve:exedetail': 'menu',
  'rpt:achieve:omexe': 'menu',
  'rpt:achieve:refund': 'menu',
  'rpt:cost:summary': 'view',
  'rpt:daily:bal': 'view',
  'rpt:daily:copewith': 'menu view',
  'rpt:daily:rec': 'menu view',
  'rpt:income:summary': 'view',
  'rpt:invoice:bal': 'view',
  'rpt:order:sale': 'view',
  'rpt:profit:3d': 'view',
  'rpt:profit:corp': 'view',
  'rpt:wh:detail': 'view',
  'rpt:wh:summary': 'view',
  'rpt:wh:timePieceCounting': 'menu',
  'rs:deliver': 'add cancel confirm view',
  'rs:prepaid': 'add cancel menu view',
  'rs:sale': 'account add cancel view',
  'setting:biz:related': 'add examine menu view',
  'setting:biz:service': 'add menu modify view',
  'setting:fin:bank': 'menu',
  'setting:fin:period': 'menu',
  'setting:fin:pro': 'add modify view',
  'setting:fin:progroup': 'modify',
  'setting:fin:settle': 'add menu view',
  'setting:fin:taxrate': 'modify view',
  'setting:sys:org': 'add menu modify view',
  'setting:sys:role': 'menu',
  'setting:sys:user': 'add',
  'setting:sys:userdefine': 'menu',
  'setting:wh': 'material menu process',
  'setting:wh:stock': 'basic house',
  'tm:apply': 'add cancel view',
  'tm:express': 'cancel',
  'tm:inbound': 'view',
  'tm:register': 'add cancel',
  'wh:assembler': 'add cancel cost',
  'wh:in': 'add confirm view',
  'wh:inventoryCheck': 'add lock',
  'wh:move': 'add view',
  'wh:out': 'add confirm view',
  'wh:product': 'add cancel cost endWorkOrder picking return rework view work workOrder',
  'wh:query': 'view',
  'wh:workOrder': 'add cancel menu view',
}

const allPermissions = Object.entries(actions).flatMap(([object, names]) =>
  names.split(' ').map((name) => `${object}:${name}`),
)

/** What every member of staff does: expense reports and advances of one's own, and booking work. */
const everyone = [
  'er:er', 'er:es:add', 'er:es:menu', 'er:es:view', 'er:loan', 'index:own', 'wh:workOrder:add', 'wh:workOrder:menu',
  'wh:workOrder:view',
]

/** The beginnings of the permissions that each role holds; the administrator holds all. */
const grants: Record<string, string[]> = {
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

const held = new Map<string, string[]>()

export function permissionsOf(roleCode: string) {
  if (roleCode === 'cjgly') return allPermissions
  let permissions = held.get(roleCode)
  if (!permissions) {
    const beginnings = grants[roleCode] ?? []
    permissions = allPermissions.filter((one) => beginnings.some((begin) => `${one}:`.startsWith(`${begin}:`)))
    held.set(roleCode, permissions)
  }
  return permissions
}
