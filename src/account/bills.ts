import { inboxKind, inboxStatus } from '@/shell/docKinds'
import { moneyFormat } from '@/shell/format'
import { can } from '@/shell/session'
import type { StatusMeaning } from '@/shell/status'
import type { BillAllRow } from './records'

/** Document types in the filter of the inbox. */
export const optionsBillType = [
  { label: '全部', value: '' },
  { label: '应收结算单', value: '1' },
  { label: '预支申请单', value: '3' },
  { label: '支出报销单', value: '2' },
  { label: '采购合同', value: '5' },
  { label: '调拨单', value: '4' },
  { label: '销售合同', value: '7' },
  { label: '物料清单', value: '22' },
]

export function amountText({ billType, amount }: BillAllRow) {
  const permission = inboxKind(billType)?.money
  if (permission && !can(permission)) return '***'
  return Number(amount) ? moneyFormat(amount) : '--'
}

/** Meanings of status texts, since the status codes differ between document types. The first matching pattern counts. */
const MEANINGS: [RegExp, StatusMeaning][] = [
  [/驳回/, 'refused'],
  [/待|未|保存|新建|提交|审批中/, 'waiting'],
  [/部分|中$/, 'running'],
  [/^(已(?!中止|取消|失效)|全)/, 'done'],
]

export function billStatus({ billType, billStatus }: BillAllRow) {
  const text = inboxStatus(billType, billStatus)
  return { text, meaning: MEANINGS.find(([pattern]) => pattern.test(text))?.[1] }
}
