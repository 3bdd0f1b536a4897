/*
 * Gives the account screens one typed function for each server address they use. Reads go through
 * `call`, changes go through `sendDocument`, and lists are built by `pages`. The type arguments
 * only describe the expected answer: nothing here checks what the server really sends.
 */
import { sendDocument } from '@/components/document/send'
import { pages } from '@/components/list/pagedList'
import { call, type PageList } from '@/shell/http'
import type {
  CustomOption, IndustryOption, InvoiceStaff, MatterGroup, Role, RoleAssignment, RoleHolder, SysUser,
} from './records'

export const readUser = (query: { id: unknown }, options?: { quiet: boolean }) =>
  call<SysUser>('/api/sys/user', query, options)
export const changeRole = (change: { id: number; realName: string; jsList: RoleAssignment[] }) =>
  sendDocument('/api/sys/cguser', change)

export const readRoles = () => call<PageList<Role>>('/api/sys/getRole', { page: 0, rows: 0 })
/**
 * `pages` runs once, when this module loads, so its importers share the one result instead of
 * building their own.
 */
export const roleHolders = pages<RoleHolder>('/api/sys/roleUser')
export const staffWithRoles = pages<RoleHolder>('/api/sys/userList')
/**
 * Both lists are single texts, not arrays, so the caller has to put them together beforehand.
 */
export const assignRole = (change: { roleCode: string; upgradeList: string; downgradeList: string }) =>
  sendDocument('/api/sys/entitle', change)

export const optionRows = pages<CustomOption>('/api/sys/getCustomOptionsList')

export const invoiceStaff = pages<InvoiceStaff>('/api/sys/app/getAppRoleList')
/**
 * `Pick` narrows only the type: a whole `InvoiceStaff` row also fits, and its other fields are
 * then passed on as well.
 */
export const saveInvoiceRoles = (roleVOList: Pick<InvoiceStaff, 'id' | 'userId' | 'mobile' | 'appRoleId'>[]) =>
  sendDocument('/api/sys/app/saveOrgAppRole', { roleVOList })
export const synchroniseInvoiceStaff = (query: object) => sendDocument('/api/sys/app/addOrgAndUserToQbx', query)

export const industryOptions = () => call<IndustryOption[]>('/api/public/getCreateMatterChoose', {}, { quiet: true })
export const chooseIndustry = (matterChoose: string) => sendDocument('/api/sys/uer/updateMatterChoose', { matterChoose })
export const matterMenu = (industry: string | null) =>
  call<MatterGroup[]>('/api/index/getCreateMatterChoose', { industry }, { quiet: true })

/**
 * A count may be a number or a text, so convert it before adding: '2' + 1 gives '21', not 3.
 */
export const unreadCounts = () =>
  call<Record<'business' | 'system' | 'upgrade', number | string>>(
    '/api/sys/getMessageCount',
    { getCount: true },
    { quiet: true },
  )
