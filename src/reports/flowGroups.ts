import type { Flow } from './records'

/** Codes of inflow and outflow, as tabs and route parameter. */
export const IN = 1
export const OUT = 2

export const flowGroups = [
  { text: '按类别', value: '1' },
  { text: '按员工', value: '2' },
  { text: '按部门', value: '3' },
  { text: '按项目', value: '4' },
  { text: '按往来单位', value: '5' },
]

export const nameOf = (row: Partial<Flow>) =>
  row.categoryName || row.userName || row.deptName || row.projectName || row.relatedName
