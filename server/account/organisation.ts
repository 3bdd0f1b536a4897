/*
 * Manages employees, roles, departments, companies and options through the API. A user's
 * permissions depend on the company, so routes that accept an `orgId` first resolve it with
 * `companyToChange` or `companyToRead` and work on the result. Personal data belongs to the person
 * and is shared by all companies, while role, department and status belong to the membership;
 * `setPerson` and `setRole` guard these two halves. Both register an undo before they write, since
 * a request can still be refused after its first changes.
 */
import { STOCK_MODULE } from '../../src/account/records'
import {
  anyone, employee, employees, isPeriod, matches, nameOf, notify, page, post, refuse, reply, search, textOf, withRole, type Body,
  type Call, type Company, type Employee, type Right,
} from '../core'
import { SYSTEM } from '../core/messages'
import {
  ACTIVE, companies, companyOf, departments, giveRole, isMobile, LEFT, membership, memberships, people, person, roles,
  type Department,
} from '../core/people'
import { permissionsOf } from '../core/permissions'
import { isSignedIn } from '../core/sessions'
import { onRollback, saveState } from '../core/undo'
import { foundCompany, importStaff, join } from './companies'

export const MAY_SET_ROLES = 'setting:sys:user:add'
/**
 * Accepts an array or a comma-separated text: "3,,5" gives 3 and 5, and a missing or empty value
 * gives an empty list.
 */
const ids = (list: unknown) => (Array.isArray(list) ? list : String(list ?? '').split(',')).filter(Boolean).map(Number)

/** True if the user has the permission in a company or its parent company, no matter which company is selected. */
function hasPermissionIn(user: Employee, company: Company, permission: Right) {
  // Looks one level up, not further. An administrator of the parent company therefore passes
  // without being a member of the subsidiary, while a role in the subsidiary gives no rights in
  // the parent.
  return [company, companyOf(company.pid)].some((one) => {
    // Uses the role held in that company instead of the one in the call, which belongs to the
    // selected company.
    const there = one && employee(one, user.id)
    return there?.status === ACTIVE && permissionsOf(there.roleCode).includes(permission)
  })
}

/** Returns the company named in the request, or else the current one. Refuses users without the permission there. */
function companyToChange({ company, user, body }: Call, permission: Right) {
  // `refuse` ends the request, so `target` is a company from here on.
  const target = (body.orgId ? companyOf(body.orgId) : company) ?? refuse('公司不存在')
  return hasPermissionIn(user, target, permission) ? target : refuse('您无此权限')
}

/** Returns a company if the user belongs to it, or if it is a subsidiary of the current one; refuses otherwise. */
function companyToRead(company: Company, user: Employee, orgId: unknown) {
  const other = orgId ? companyOf(orgId) : company
  // An unknown id gets the same answer as a company the user may not read.
  return other && (membership(other, user.id)?.status === ACTIVE || other.pid === company.orgId) ? other : refuse('您无此权限')
}

// Employees

function fullRecord(company: Company, user: Employee) {
  // The user must be a member of the company. The result keeps the bank fields that `colleague`
  // removes, so callers have to check access first.
  const { jsList, leaderId } = membership(company, user.id)!
  return {
    ...user,
    orgId: company.orgId,
    orgName: company.orgName,
    leader: nameOf(leaderId),
    jsList: jsList.map((one) => ({ ...one, roleName: roles.find(company, one.rid)?.name ?? '' })),
    bmList: user.deptId ? [{ deptId: user.deptId, deptName: user.deptName }] : [],
  }
}

post('/api/sys/user', ({ company, user, body, can }) => {
  // A missing, zero or non-numeric id stands for the current user.
  const id = Number(body.id) || user.id
  if (id !== user.id && !can(MAY_SET_ROLES)) refuse('您无此权限')
  return fullRecord(company, employee(company, id) ?? refuse('该员工不存在'))
})

/**
 * Other keys in a request are ignored by `setPerson`, so a field becomes editable by being listed
 * here.
 */
const personal = ['realName', 'mobile', 'email', 'imgUrl', 'openingBank', 'bankAccount'] as const

/**
 * Changes personal data. It is the same in all companies, and the mobile number is used to sign in: so only the user may change
 * it, or someone with the permission in every company where the user works.
 */
export function setPerson(user: Employee, userId: number, fields: Body) {
  const who = person(userId)!
  // Keeps fields that are present and differ from the stored text. A form that sends back
  // unchanged values thus needs no rights over them.
  const changes = personal.flatMap((key) => {
    const text = textOf(fields[key])
    return fields[key] === undefined || text === who[key] ? [] : [[key, text] as const]
  })
  if (!changes.length) return
  // Companies the user has left do not count. Memberships in any other state do, even if they are
  // not active.
  const workplaces = companies.filter((company) => (membership(company, userId)?.status ?? LEFT) !== LEFT)
  if (userId !== user.id && !workplaces.every((company) => hasPermissionIn(user, company, MAY_SET_ROLES))) {
    refuse(`${workplaces.length > 1 ? `${who.realName}还在其他公司任职，` : ''}个人信息只能由本人修改`)
  }
  // Holds changed fields alone: undefined means untouched, an empty text means cleared. The
  // picture may be cleared, the real name may not.
  const { realName, mobile, imgUrl } = Object.fromEntries(changes)
  if (realName === '') refuse('请输入真实姓名')
  if (imgUrl && !/^https?:\/\//.test(imgUrl)) refuse('头像地址不正确')
  if (mobile !== undefined && !isMobile(mobile)) refuse('请输入正确的手机号')
  // An unchanged number never gets here, so a match belongs to another user.
  if (mobile && people.some((one) => one.mobile === mobile)) refuse('该手机号已被其他用户使用')
  // Follows all checks and precedes the write, so the saved state is the former one. A later
  // refusal in the same request, such as a bad row in `saveOrgAppRole`, can then undo this change.
  onRollback(saveState(who))
  Object.assign(who, Object.fromEntries(changes))
}

/** Notifies signed-in users of a change, since the app only loads permissions and options at sign-in. */
const askToSignIn = (company: Company, userIds: number[], title: string) =>
  notify(company, userIds.filter(isSignedIn), { msgType: SYSTEM, title, markdown: '请退出登录后重新登录，即可生效。' })

function setRole(company: Company, userId: number, code: string) {
  const one = membership(company, userId) ?? refuse('该员工不存在')
  // Must be read before `giveRole`, because the notice at the end is sent for a real change of
  // role, not for a repeated assignment.
  const former = employee(company, userId)?.roleCode
  onRollback(saveState(one))
  giveRole(company, one, code)
  // Counts administrators after the change, which covers all ways of losing the last one. The undo
  // registered above brings the former role back.
  if (!withRole(company, 'cjgly').length) refuse('至少保留一名系统管理员')
  if (code !== former) askToSignIn(company, [userId], `您的角色已改为“${roles.of(company).find((role) => role.code === code)?.name}”`)
}

post('/api/sys/cguser', ({ company, user, body, can }) => {
  const id = Number(body.id)
  if (id !== user.id && !can(MAY_SET_ROLES)) refuse('您无此权限')
  if (!membership(company, id)) refuse('该员工不存在')
  // A request with `jsList` changes the role and nothing else; personal fields sent along are
  // ignored.
  if (body.jsList) {
    // The first check lets users through for their own record. Without this one they could give
    // themselves any role.
    if (!can(MAY_SET_ROLES)) refuse('您无此权限')
    // Takes the role from the current company's own list. Entries after the first are ignored.
    setRole(company, id, roles.get(company, body.jsList[0]?.rid).code)
    return reply('角色已更新')
  }
  setPerson(user, id, body)
  return reply('保存成功')
})

const searchStaff = (staff: Employee[], keyword: unknown) => search(staff, keyword, 'realName', 'deptName', 'mobile')

/** Fields that colleagues may see. Bank accounts are only sent for payments. */
export const colleague = ({ openingBank: _bank, bankAccount: _account, ...shown }: Employee) => shown

post('/api/sys/userList', ({ company, user, body }) =>
  page(searchStaff(employees(companyToRead(company, user, body.orgId)), body.keyword), body, colleague),
)

post('/api/sys/listAssignUser', (call) => {
  const { company, body } = call
  const target = companyToChange(call, 'setting:sys:org:menu')
  // Includes people who once belonged to the target company but are not active there now.
  const missing = employees(company).filter(({ id }) => membership(target, id)?.status !== ACTIVE)
  return page(searchStaff(missing, body.keyword), body, colleague)
})

post('/api/sys/copyUser', (call) => {
  const { company, body } = call
  const target = companyToChange(call, 'setting:sys:org:menu')
  // All ids are resolved before the loop body runs, so an unknown one stops the request before any
  // membership changes.
  for (const { id, deptName } of ids(body.xs).map((id) => employee(company, id) ?? refuse('该员工不存在'))) {
    const former = membership(target, id)
    // Former members return with their old role and department. New ones start with the basic
    // role, in the department of the same name if the target has one, or else in its first.
    if (former) former.status = ACTIVE
    else join(target, person(id)!, 'ptry', deptName)
  }
  return reply('更新成功')
})

post('/api/sys/batchActiveUser', MAY_SET_ROLES, ({ company, body }) => {
  // Looks up the whole list first, so that one wrong id leaves all of them as they were.
  const chosen = ids(body.xsList).map((id) => membership(company, id) ?? refuse('该员工不存在'))
  for (const one of chosen) one.status = ACTIVE
  return reply('激活成功')
})

post('/api/tb/ddtball', (call) => {
  // Naming a company asks for the permission to manage companies, the current one for that to set
  // roles. The caller becomes the leader of the imported staff. The reply is the same if
  // `importStaff` adds nobody.
  importStaff(companyToChange(call, call.body.orgId ? 'setting:sys:org:menu' : MAY_SET_ROLES), call.user.id)
  return reply('同步成功')
})

// Roles

post('/api/sys/getRole', ({ company, body }) => page(roles.of(company), body))

/**
 * Employees to choose from for a role, with its current holders first. For the basic role `ptry` only its holders, since it is
 * never assigned by hand.
 */
post('/api/sys/roleUser', ({ company, body }) => {
  const staff = body.roleCode === 'ptry' ? withRole(company, 'ptry') : employees(company)
  // Gives 0 for holders and 1 for others. Sorting is stable, so each part keeps its former order.
  const held = (one: Employee) => Number(one.roleCode !== body.roleCode)
  return page(searchStaff(staff, body.keyword).sort((a, b) => held(a) - held(b)), body, (one) => ({
    ...colleague(one), imgURL: one.imgUrl,
  }))
})

post('/api/sys/entitle', MAY_SET_ROLES, ({ company, body }) => {
  if (!roles.of(company).some(({ code }) => code === body.roleCode)) refuse('角色不存在')
  // Upgrades run first, so one request can hand over the administrator role: with A as the sole
  // administrator, upgrading B and downgrading A works, while the reverse order would fail in
  // `setRole`.
  for (const id of ids(body.upgradeList)) setRole(company, id, body.roleCode)
  for (const id of ids(body.downgradeList)) setRole(company, id, 'ptry')
  return reply('角色分配成功')
})

post('/api/sys/skipSetup', () => reply('已跳过'))

// Departments

function withPlace(company: Company) {
  // Read once and reused by the returned function for each row of the page.
  const all = departments.of(company)
  return (one: Department) => {
    // A department with children gets `isParent` "1" and one without gets "2". In the latter case
    // `nextChild` is undefined and drops out of the JSON answer.
    const nextChild = all.some(({ pid }) => pid === one.deptId)
    const pname = all.find(({ deptId }) => deptId === one.pid)?.deptName ?? ''
    return { ...one, orgId: company.orgId, pname, isParent: nextChild ? '1' : '2', nextChild: nextChild || undefined }
  }
}

post('/api/sys/getChildDepts', ({ company, body }) => {
  // Without a `pid`, the top level is returned, whose departments have the parent -1.
  const parent = Number(body.pid ?? -1)
  const children = departments.of(company).filter(({ pid, status }) => pid === parent && matches(body.status, status))
  return page(children, body, withPlace(company))
})

post('/api/sys/getIsUpDept', ({ company, body }) =>
  page(search(departments.of(company), body.keyword, 'deptName'), body, withPlace(company)),
)

// Companies

export const industries = [
  { code: 'manufacture', name: '生产制造', description: '从销售合同到采购、生产加工、出入库和收付款' },
  { code: 'trade', name: '商贸流通', description: '采购、销售、出入库与往来结算' },
  { code: 'engineering', name: '工程项目', description: '以项目为中心的合同、预算、费用和回款' },
  { code: 'service', name: '专业服务', description: '服务合同、开票、回款与费用报销' },
]

/**
 * Empty for a company that has not chosen an industry yet, as after `foundCompany` without one.
 */
const industryName = (code: string) => industries.find((one) => one.code === code)?.name ?? ''

/**
 * Setting `options` to undefined removes it from the JSON answer. Without a user, `userStatus` is
 * left out in the same way.
 */
const asOrg = (company: Company, user?: Employee) => ({
  ...company,
  options: undefined,
  codeValue: industryName(company.business),
  allSize: employees(company).length,
  userStatus: user && membership(company, user.id)?.status,
})

// Lists memberships in any state and sends the state as `userStatus`. The `status` in the request
// filters by the state of the company, not of the membership.
post('/api/sys/selectOrg', ({ user, body }) =>
  page(
    companies.filter((company) => membership(company, user.id) && matches(body.status, company.status)),
    body,
    (company) => asOrg(company, user),
  ),
)

post('/api/oc/getUserOrg', ({ company, user }) => ({ ...asOrg(company, user), hyMc: industryName(company.business) }))

post('/api/public/SignInfo', anyone, () => ({
  hy: industries.map(({ code, name }) => ({ codeKey: code, codeValue: name })),
}))

/**
 * Serves for reading a request, for recognising a retry and for updating. Keys that are not
 * listed, such as `pid`, `founderId` and `options`, cannot be set by a request.
 */
const texts = [
  'orgAbbrName', 'orgName', 'taxCode', 'bankName', 'bankAccount', 'contact', 'phone', 'address', 'business', 'startPeriod',
] as const

/**
 * Reads each field from the request without merging in stored values, so an update has to send the
 * full record, not just what changed.
 */
function orgFields(body: Body) {
  const fields = Object.fromEntries(texts.map((key) => [key, textOf(body[key])])) as Record<
    (typeof texts)[number], string
  >
  if (!fields.orgName || !fields.orgAbbrName || !fields.business || !fields.startPeriod) refuse('请把带星标的填写完整!')
  if (fields.orgAbbrName.length > 6) refuse('公司简称最多6个字符')
  if (!isPeriod(fields.startPeriod)) refuse('启动期间不正确')
  return fields
}

post('/api/sys/org', 'setting:sys:org:add', ({ company, user, body }) => {
  const fields = orgFields(body)
  // Names are compared across all companies, not just those of the user.
  const known = companies.find(({ orgName }) => orgName === fields.orgName)
  // A retry after a lost response succeeds without creating the company again.
  if (known?.founderId === user.id && texts.every((key) => known[key] === fields[key])) return reply('创建成功')
  if (known) refuse('该公司已存在')
  // The selected company becomes the parent, which gives its administrators rights in the new one.
  // `founderId` is what the retry check above compares.
  const created = foundCompany({ ...fields, pid: company.orgId, founderId: user.id })
  // Without a department name, the founder lands in the first department. `join` leaves the
  // selected company as it is.
  join(created, person(user.id)!, 'cjgly')
  return reply('创建成功')
})

post('/api/sys/updateOrg', (call) => {
  // Arguments are evaluated from left to right: the permission is checked first, then the fields,
  // and nothing is assigned unless both pass.
  Object.assign(companyToChange(call, 'setting:sys:org:modify'), orgFields(call.body))
  return reply('更新成功')
})

// Options

const MAY_SET_OPTIONS = 'setting:sys:userdefine:menu'
/**
 * Opens the option list and the stock switch below, but not the route that changes other options.
 */
const MAY_SWITCH_STOCK = 'setting:wh:stock:basic'

function setOption({ company, user, body }: Call, test: (option: Company['options'][number]) => boolean) {
  const option = company.options.find(test) ?? refuse('选项不存在')
  const former = option.action
  // 0 enables and any other number disables. Text works too: "0" is converted first and so
  // enables.
  option.action = Number(body.action) ? 1 : 0
  const done = `已${option.action ? '关闭' : '开启'}“${option.name}”`
  // The user who made the change is left out, since the reply already says that signing in again
  // is needed.
  const others = employees(company).map(({ id }) => id).filter((id) => id !== user.id)
  if (option.action !== former) askToSignIn(company, others, `管理员${done}`)
  return reply(`${done}，重新登录后生效`)
}

post('/api/sys/getCustomOptionsList', [MAY_SET_OPTIONS, MAY_SWITCH_STOCK], ({ company }) => ({ list: company.options }))

post('/api/sys/updateCustomOption', MAY_SET_OPTIONS, (call) => setOption(call, ({ id }) => id === Number(call.body.id)))

// The option is picked by its type, not by an id from the request, so this permission cannot reach
// any other option.
post('/api/wareHouse/sysWarehouse/toggleInventoryModule', MAY_SWITCH_STOCK, (call) =>
  setOption(call, ({ type }) => type === STOCK_MODULE),
)

// Employees in the external invoice service

const appRoles: Record<string, string> = { 1: '企业普通员工', 2: '企业管理员' }

post('/api/sys/app/getAppRoleList', ({ company, body }) =>
  page(searchStaff(employees(company), body.keyword), body, (one) => {
    // The `id` of a row is replaced by that of the membership, which `saveOrgAppRole` expects
    // back.
    const { id, appRoleId } = membership(company, one.id)!
    return { ...colleague(one), id, appRoleId, appRoleName: appRoles[appRoleId] }
  }),
)

/** Also allows administrators of the invoice service, since the app offers them to assign these roles. */
function mayGiveAppRoles({ company, user, can }: Call) {
  // `join` gives service role 2 to those who enter as `cjgly` and 1 to everyone else.
  if (!can(MAY_SET_ROLES) && membership(company, user.id)!.appRoleId !== '2') refuse('您无此权限')
}

/** Role of the current user. */
post('/api/sys/app/getQbxRole', ({ company, user }) => ({ appRoleId: membership(company, user.id)!.appRoleId }))

post('/api/sys/app/saveOrgAppRole', mayGiveAppRoles, ({ company, user, body }) => {
  for (const { id, mobile, appRoleId } of body.roleVOList ?? []) {
    const one = memberships.get(company, id)
    if (!appRoles[appRoleId]) refuse('请选择角色')
    // Passing this check takes more than the service role: a changed number needs the rights that
    // `setPerson` demands, while an unchanged one goes through and leaves just the role to be
    // saved.
    setPerson(user, one.userId, { mobile })
    // Stored as text, because `mayGiveAppRoles` compares strictly with "2" and the request may
    // contain a number.
    one.appRoleId = String(appRoleId)
  }
  return reply('保存成功')
})

post('/api/sys/app/addOrgAndUserToQbx', mayGiveAppRoles, () => reply('同步成功'))
