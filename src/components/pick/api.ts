import { pages, type Source } from '../list/pagedList'
import type { CompanyBank, Employee, PartnerRow, Project, ProjectGroup, PurchaseOrder } from './records'

export const staff = pages<Employee>('/api/sys/userList')
/** The users behind a node of an approval flow. */
export const approverUsers = pages<Employee>('/api/sys/getVerifierUser')
export const partners = pages<PartnerRow>('/api/public/selectRelated')
export const projectGroups = pages<ProjectGroup>('/api/sys/getAllProjectGroup')
export const companyBanks = pages<CompanyBank>('/api/sys/selectSBS')
export const purchaseOrders = pages<PurchaseOrder>('/api/om/sellsorder')

const allProjects = pages<Project>('/api/sys/selectErProject')
export const projects: Source<Project> = ({ keyword, groupId, ...query }) =>
  allProjects({ ...query, keyword: keyword || undefined, groupId: groupId || undefined })
