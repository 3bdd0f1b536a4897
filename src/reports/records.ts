/** What customers owe the company, or it owes its suppliers, by one of four groups. */
export interface Balance {
  /** The employee, department, partner or project; -1 where the documents name none. */
  rowId: number
  rowName?: string
  relatedName?: string
  deptName?: string
  realName?: string
  projectName?: string
  amount?: number
  endReceivable?: number
  /** As a fraction of the whole. */
  ratio: number
  relatedType?: number
}
