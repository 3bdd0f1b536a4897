import Decimal from 'decimal.js'
import { byKey, employee, refuse, search, sum, type Company, type Entry } from '../core'
import { departments } from '../core/people'
import { partners, products } from '../masterdata'
import { projects } from '../projects'

/** The fields by which figures can be grouped. */
export type About = Partial<Pick<Entry, 'partnerId' | 'employeeId' | 'deptId' | 'projectId' | 'serviceId' | 'type'>> & {
  /** Name of the payee. */
  payee?: string
}

interface Grouping {
  /** The row field for the name of the group. */
  name: string
  /** The group name for figures that belong to no group. */
  none: string
  idOf(company: Company, about: About): number | string | undefined
  nameOf(company: Company, id: number | string): string | undefined
}

const groupings = {
  partner: {
    name: 'relatedName', none: '未指定往来单位', idOf: (_, { partnerId }) => partnerId,
    nameOf: (company, id) => partners.find(company, id)?.relatedName,
  },
  employee: {
    name: 'realName', none: '未指定员工', idOf: (_, { employeeId }) => employeeId,
    nameOf: (company, id) => employee(company, id)?.realName,
  },
  department: {
    name: 'deptName', none: '未指定部门', idOf: (company, { deptId, employeeId }) => deptId ?? employee(company, employeeId)?.deptId,
    nameOf: (company, id) => departments.find(company, id)?.deptName,
  },
  project: {
    name: 'projectName', none: '未指定项目', idOf: (_, { projectId }) => projectId,
    nameOf: (company, id) => projects.find(company, id)?.projectName,
  },
  product: {
    name: 'serviceName', none: '未指定产品', idOf: (_, { serviceId }) => serviceId,
    nameOf: (company, id) => products.find(company, id)?.serviceName,
  },
  type: { name: 'categoryName', none: '其他', idOf: (_, { type }) => type, nameOf: (_, id) => String(id) },
  payee: { name: 'relatedName', none: '未指定收款人', idOf: (_, { payee }) => payee, nameOf: (_, id) => String(id) },
} satisfies Record<string, Grouping>

export type GroupedBy = keyof typeof groupings

/** The grouping for the code in a request. */
export const chosenOf = <By>(groups: Record<string, By>, type: unknown) => groups[String(type)] ?? refuse('没有这种统计方式')

/** The id of the group for all rows that belong to no other. It makes the groups add up to the total. */
export const NONE = -1

interface Group<Row> {
  rowId: number | string
  rowName: string
  rows: Row[]
}

export function grouped<Row>(company: Company, by: GroupedBy, rows: Row[], about: (row: Row) => About): Group<Row>[] {
  const { idOf, nameOf, none }: Grouping = groupings[by]
  const groups = byKey(rows, (row) => idOf(company, about(row)) ?? NONE)
  return [...groups].map(([rowId, own]) => ({ rowId, rowName: (rowId !== NONE && nameOf(company, rowId)) || none, rows: own }))
}

/** The rows of one group, by its `rowId`. */
export function ofGroup<Row>(company: Company, by: GroupedBy, id: unknown, rows: Row[], about: (row: Row) => About) {
  const { idOf }: Grouping = groupings[by]
  return rows.filter((row) => String(idOf(company, about(row)) ?? NONE) === String(id))
}

/** The first fields of a report row. It has the group name twice: as `rowName` and in the field for this kind of group. */
export const headOf = (by: GroupedBy, { rowId, rowName }: Group<unknown>, name: string = groupings[by].name) =>
  ({ rowId, rowName, [name]: rowName })

/** Sorts rows by amount, the highest first, adds their share of the total, and only then filters them by keyword. */
export function ranked<Row extends { rowName: string }>(rows: Row[], amount: (row: Row) => number, keyword: unknown) {
  const whole = sum(rows, amount)
  const shared = [...rows].sort((a, b) => amount(b) - amount(a)).map((row) =>
    ({ ...row, ratio: whole ? new Decimal(amount(row)).div(whole).toDecimalPlaces(4).toNumber() : 0 }))
  return search(shared, keyword, 'rowName')
}
