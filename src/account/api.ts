import { sendDocument } from '@/components/document/send'
import { pages } from '@/components/list/pagedList'
import { call, type PageList } from '@/shell/http'
import type {
  CustomOption, IndustryOption, InvoiceStaff, MatterGroup, Role, RoleAssignment, RoleHolder, SysUser,
} from './records'

export const getUserInfo = (query: { id: unknown }, options?: { quiet: boolean }) =>
  call<SysUser>('/api/sys/user', query, options)
export const roleCgUser = (change: { id: number; realName: string; jsList: RoleAssignment[] }) =>
  sendDocument('/api/sys/cguser', change)

export const getRole = () => call<PageList<Role>>('/api/sys/getRole', { page: 0, rows: 0 })
export const roleUser = pages<RoleHolder>('/api/sys/roleUser')
export const roleUserList = pages<RoleHolder>('/api/sys/userList')
export const entitle = (change: { roleCode: string; upgradeList: string; downgradeList: string }) =>
  sendDocument('/api/sys/entitle', change)

export const getCustomOptionsList = pages<CustomOption>('/api/sys/getCustomOptionsList')

export const getAppRoleList = pages<InvoiceStaff>('/api/sys/app/getAppRoleList')
export const saveOrgAppRole = (roleVOList: Pick<InvoiceStaff, 'id' | 'userId' | 'mobile' | 'appRoleId'>[]) =>
  sendDocument('/api/sys/app/saveOrgAppRole', { roleVOList })
export const addOrgAndUserToQbx = (query: object) => sendDocument('/api/sys/app/addOrgAndUserToQbx', query)

export const getCreateMatterChoose = () => call<IndustryOption[]>('/api/public/getCreateMatterChoose', {}, { quiet: true })
export const updateMatterChoose = (matterChoose: string) => sendDocument('/api/sys/uer/updateMatterChoose', { matterChoose })
export const chooseGetCreateMatter = (industry: string | null) =>
  call<MatterGroup[]>('/api/index/getCreateMatterChoose', { industry }, { quiet: true })

export const getNotificationCount = () =>
  call<Record<'business' | 'system' | 'upgrade', number | string>>(
    '/api/sys/getMessageCount',
    { getCount: true },
    { quiet: true },
  )
