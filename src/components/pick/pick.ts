import { openCover, openSheet } from '@/shell/covers'
import { lazy } from '@/shell/lazy'
import type { Query, Source } from '../list/pagedList'
import { approverUsers, companyBanks, projectGroups, staff, type AccountHolder } from './api'
import Picker from './Picker.vue'
import type { PickItem } from './PickRow.vue'
import type { CompanyBank, Employee, Project, ProjectGroup } from './records'

const StaffPicker = lazy(() => import('./StaffPicker.vue'))
const PartyPicker = lazy(() => import('./PartyPicker.vue'))
const DepartmentPicker = lazy(() => import('./DepartmentPicker.vue'))
const ProjectPicker = lazy(() => import('./ProjectPicker.vue'))
const PayeeAccountSheet = lazy(() => import('./PayeeAccountSheet.vue'))
const ApproverPeople = lazy(() => import('./ApproverPeople.vue'))

/** The settings of a picker for one record. */
export interface Choice<Row> {
  source: Source<Row>
  item: (row: Row) => PickItem
  query?: Query
  /** Rows per page. */
  size?: number
  placeholder?: string
  /** Debounces the search by this many milliseconds. */
  interval?: number
  /** The server returns all rows at once. */
  whole?: boolean
  /** Loads all rows at once and searches them locally. Returns true if the row matches. */
  match?: (row: Row, keyword: string) => boolean
  /** Creates a record, which is then chosen. */
  add?: () => Promise<Row | undefined>
  empty?: string
}

/** Opens a picker. Like all functions below, it returns the choice, or nothing if the user cancels. */
export const pickFrom = <Row extends object>(title: string, choice: Choice<Row>) =>
  openCover(Picker<Row>, { ...choice }, title)

/** One employee of this company or, with `orgId`, of another one. */
export const pickEmployee = ({ orgId }: { orgId?: number } = {}) =>
  openCover(StaffPicker, { source: staff, query: { status: 0, orgId } }, '选择员工') as Promise<Employee | undefined>

type Several = Promise<Employee[] | undefined>

interface People {
  /** Shown as ticked; the user cannot untick them. */
  locked?: Employee[]
  checked?: Employee[]
}

/**
 * Several employees. Returns those given as `locked` or `checked` that are still ticked, then the others in the order of ticking.
 */
export const pickEmployees = (people: People = {}) =>
  openCover(StaffPicker, { source: staff, query: { status: -1 }, many: true, ...people }, '选择员工') as Several

/** The approvers for a step in which the submitter chooses them. */
export const pickApprovers = (verifierId: number, checked: Employee[] = []) =>
  openCover(StaffPicker, { source: approverUsers, query: { verifierId }, many: true, checked }, '选择审批人') as Several

/** Shows the users who can decide in an approval step. */
export const showApprovers = (step: { verifierId: number; wfvtId: number }) =>
  openCover(ApproverPeople, step, '审批人')

/** With `bkkh: 1`, offers only suppliers among the partners. */
export const pickPartyOrEmployee = (filter: { bkkh?: number } = {}) =>
  openCover(PartyPicker, filter, '选择往来单位或员工')

export const pickDepartment = () => openCover(DepartmentPicker, {}, '选择部门')

export interface ProjectFilter {
  listCheck?: boolean
  unrelated?: boolean
  unBudgetRelated?: boolean
  /** Also offers 无项目, with the id "-2". */
  isNullProject?: boolean
}

const avatarOf = (person?: string) => (person ? { realName: person } : undefined)

export const projectItem = ({ projectName, projectNo, realName }: Project): PickItem => ({
  title: projectName, lines: [['项目编号', projectNo]], person: avatarOf(realName),
})

export const pickProject = (filter: ProjectFilter = {}) => openCover(ProjectPicker, filter, '选择项目')

export const groupChoice: Choice<ProjectGroup> = {
  source: projectGroups,
  placeholder: '项目组编号、项目组名称',
  empty: '暂无数据\n请到PC端中添加',
  item: ({ groupName, groupCode, createTime, realName }) => ({
    title: groupName, lines: [['项目编号', groupCode], ['创建日期', createTime]], person: avatarOf(realName),
  }),
}

export const pickProjectGroup = () => pickFrom('选择项目组', groupChoice)

/** An account of the payee. The user can also add a new one. `chosen` is the number of the current account. */
export const pickPayeeAccount = (payee: AccountHolder, chosen?: string) =>
  openSheet(PayeeAccountSheet, { ...payee, chosen })

export const pickCompanyBank = () =>
  pickFrom<CompanyBank>('选择银行账户', {
    source: companyBanks,
    whole: true,
    placeholder: '银行名称',
    empty: '暂无数据\n请到“设置 - 银行账户”中添加',
    interval: 10,
    item: ({ accountName, openingBank, bankAccount, amount, note }) => ({
      title: accountName,
      lines: [
        ['银行开户行', openingBank],
        ['银行账号', bankAccount],
        ['账户余额', amount],
        ['备注', note],
      ],
    }),
  })
