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

/** A list to choose one record from. All but the first two can be left out. */
export interface Choice<Row> {
  source: Source<Row>
  item: (row: Row) => PickItem
  query?: Query
  /** Rows of a page. */
  size?: number
  placeholder?: string
  /** Milliseconds of quiet typing before a search. */
  interval?: number
  /** All rows come at once. */
  whole?: boolean
  /** All rows come at once and are searched on the phone. */
  match?: (row: Row, keyword: string) => boolean
  /** Makes a new record, which counts as chosen. */
  add?: () => Promise<Row | undefined>
  empty?: string
}

/** Every function here covers the screen with a picker and answers with the choice, or nothing when it was left. */
export const pickFrom = <Row extends object>(title: string, choice: Choice<Row>) =>
  openCover(Picker<Row>, { ...choice }, title)

/** One employee, of another company where `orgId` names it. */
export const pickEmployee = ({ orgId }: { orgId?: number } = {}) =>
  openCover(StaffPicker, { source: staff, query: { status: 0, orgId } }, '选择员工') as Promise<Employee | undefined>

type Several = Promise<Employee[] | undefined>

interface People {
  /** Shown ticked, for good. */
  locked?: Employee[]
  checked?: Employee[]
}

/** Several employees: the given ones that are still ticked, then the others in the order of ticking. */
export const pickEmployees = (people: People = {}) =>
  openCover(StaffPicker, { source: staff, query: { status: -1 }, many: true, ...people }, '选择员工') as Several

/** The people for an approval step whose approvers the submitter names. */
export const pickApprovers = (verifierId: number, checked: Employee[] = []) =>
  openCover(StaffPicker, { source: approverUsers, query: { verifierId }, many: true, checked }, '选择审批人') as Several

/** Shows who stands behind a step of an approval flow. */
export const showApprovers = (step: { verifierId: number; wfvtId: number }) =>
  openCover(ApproverPeople, step, '审批人')

/** With `bkkh` 1 only the partners that can supply. */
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

const of = (person?: string) => (person ? { realName: person } : undefined)

export const projectItem = ({ projectName, projectNo, realName }: Project): PickItem => ({
  title: projectName, lines: [['项目编号', projectNo]], person: of(realName),
})

export const pickProject = (filter: ProjectFilter = {}) => openCover(ProjectPicker, filter, '选择项目')

export const groupChoice: Choice<ProjectGroup> = {
  source: projectGroups,
  placeholder: '项目组编号、项目组名称',
  empty: '暂无数据\n请到PC端中添加',
  item: ({ groupName, groupCode, createTime, realName }) => ({
    title: groupName, lines: [['项目编号', groupCode], ['创建日期', createTime]], person: of(realName),
  }),
}

export const pickProjectGroup = () => pickFrom('选择项目组', groupChoice)

/** An account of the payee; a new one can be added on the spot. */
export const pickPayeeAccount = (payee: AccountHolder) =>
  openSheet(PayeeAccountSheet, payee)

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
