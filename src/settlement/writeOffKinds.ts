import type { Source } from '@/components/list/pagedList'
import type { PickItem } from '@/components/pick/PickRow.vue'
import { moneyFormat } from '@/shell/format'
import { incomeCategories, openAdvances, openLines } from './api'
import type { IncomeCategory, OpenAdvance, OpenLine } from './records'

const advanceTypes: Record<number, string> = {
  1: '员工借款', 2: '预付款', 3: '押金', 4: '保证金', 5: '代垫款项', 6: '客户退款', 7: '收外借款', 8: '减资', 9: '股权投资',
  10: '归还贷款', 11: '其他款项',
}
export const advanceType = (code: unknown) => advanceTypes[Number(code)] ?? '其他'

/** What money that came in can be written off against. */
export type WriteOffObject =
  | ({ kind: 'settlement' } & OpenLine)
  | ({ kind: 'income' } & IncomeCategory)
  | ({ kind: 'lent' } & OpenAdvance)

type Kind = WriteOffObject['kind']

const of = <Row extends object>(kind: Kind, source: Source<Row>): Source<WriteOffObject> => async (query) => {
  const answer = await source(query)
  const list = answer.data?.list?.map((row) => ({ ...row, kind }) as unknown as WriteOffObject) ?? []
  return { ...answer, data: { ...answer.data, list } }
}

export const sources: Record<Kind, Source<WriteOffObject>> = {
  settlement: of('settlement', openLines),
  income: of('income', incomeCategories),
  lent: of('lent', openAdvances),
}

export function objectId(row: WriteOffObject) {
  if (row.kind === 'settlement') return `${row.receivableId}#${row.settlementId}`
  return String(row.kind === 'income' ? row.categoryId : row.loanId)
}

/** What of it is open; income has no limit. */
export const openOf = (row: WriteOffObject) =>
  row.kind === 'settlement' ? row.objSettledAmount : row.kind === 'lent' ? row.amount : undefined

export function objectItem(row: WriteOffObject): PickItem {
  if (row.kind === 'income') {
    return { title: row.categoryName, lines: [['归属科目', row.accountingName], ['说明', row.categoryDescprition || '无']] }
  }
  const open = ['可核销金额', moneyFormat(openOf(row))] as const
  return row.kind === 'lent'
    ? { title: row.subject, lines: [['单据号', row.loanNo], ['单据类型', advanceType(row.billType)], open] }
    : {
        title: row.sellsOrderAbstract,
        lines: [['单据号', row.receivableNo], ['结算条件', row.termName], ['销售合同号', row.sellsOrderNo], open],
      }
}
