import type { Source } from '@/components/list/pagedList'
import type { Payer } from '@/components/document/payee'
import type { PickItem } from '@/components/pick/PickRow.vue'
import type { PartyKind } from '@/components/pick/records'
import { OF_ADVANCE, OF_SETTLEMENT, type WriteOff } from '@/kits/money/records'
import { openCover } from '@/shell/covers'
import { dateFormat, moneyFormat } from '@/shell/format'
import { listOf } from '@/shell/http'
import { lazy } from '@/shell/lazy'
import { sameId } from '@/shell/session'
import { incomeCategories, openAdvances, openLines } from './api'
import type { IncomeCategory, OpenAdvance, OpenLine } from './records'

const WriteOffPicker = lazy(() => import('./WriteOffPicker.vue'))

const advanceTypes: Record<number, string> = {
  1: '员工借款', 2: '预付款', 3: '押金', 4: '保证金', 5: '代垫款项', 6: '客户退款', 7: '收外借款', 8: '减资', 9: '股权投资',
  10: '归还贷款', 11: '其他款项',
}
const advanceType = (code: unknown) => advanceTypes[Number(code)] ?? '其他'

/** An object that a receipt can be written off against: a settled term, an income category or an advance. */
export type WriteOffObject = { objectId: string } & (
  | ({ kind: 'settlement' } & OpenLine)
  | ({ kind: 'income' } & IncomeCategory)
  | ({ kind: 'lent' } & OpenAdvance)
)

type Kind = WriteOffObject['kind']

type Ids = [id: number, settlementId?: number]

/**
 * A unique id of a write-off object. It includes the kind, since documents of two kinds may have the same id, and the term, since
 * settlements are written off term by term.
 */
const objectId = (kind: Kind, [id, settlementId]: Ids) => [kind, id, settlementId].join()

export function writeOffKind({ isRecaiv }: Pick<WriteOff, 'isRecaiv'>): Kind {
  if (Number(isRecaiv) === OF_SETTLEMENT) return 'settlement'
  return Number(isRecaiv) === OF_ADVANCE ? 'lent' : 'income'
}

function objectSource<Row extends object>(kind: Kind, source: Source<Row>, ids: (row: Row) => Ids): Source<WriteOffObject> {
  return async (query) => {
    const answer = await source(query)
    const list = listOf<Row>(answer.data)
      .map((row) => ({ ...row, kind, objectId: objectId(kind, ids(row)) }) as unknown as WriteOffObject)
    return { ...answer, data: { ...answer.data, list } }
  }
}

export const sources: Record<Kind, Source<WriteOffObject>> = {
  settlement: objectSource('settlement', openLines, ({ receivableId, settlementId }) => [receivableId, settlementId]),
  income: objectSource('income', incomeCategories, ({ categoryId }) => [categoryId]),
  lent: objectSource('lent', openAdvances, ({ loanId }) => [loanId]),
}

/** The open amount of an object. Income categories have no limit and return undefined. */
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

/** Creates a write-off for the full open amount of an object. */
function newWriteOff(row: WriteOffObject, reciverType?: PartyKind): WriteOff {
  const open = openOf(row)
  const common = { reciverType: Number(reciverType), writeoffAmount: open ?? 0, writeoffDate: dateFormat(new Date()), open }
  if (row.kind === 'income') {
    const { categoryId: receivableId, categoryType: isRecaiv, categoryName } = row
    return { ...common, receivableId, isRecaiv, detailName: categoryName, termName: categoryName }
  }
  if (row.kind === 'lent') {
    const { loanId: receivableId, loanNo: sellsOrderNo, subject: termName, billType } = row
    return { ...common, receivableId, isRecaiv: OF_ADVANCE, detailName: advanceType(billType), termName, sellsOrderNo, billType }
  }
  const { receivableId, settlementId, sellsOrderAbstract: termName, sellsOrderNo } = row
  return { ...common, receivableId, settlementId, isRecaiv: OF_SETTLEMENT, detailName: '应收结算单', termName, sellsOrderNo }
}

const OTHER_INCOME = 1

const objectOf = (item: WriteOff) => objectId(writeOffKind(item), [item.receivableId, item.settlementId])

/** Lets the user add write-offs to a receipt. Objects that it already has cannot be chosen again. */
export async function pickWriteOffs(kind: Kind, { kind: reciverType, id: relatedId, subId }: Payer, known: WriteOff[]) {
  const whole = { page: 0, rows: 0 }
  const query = kind === 'income' ? { ...whole, categoryType: OTHER_INCOME } : { ...whole, relatedId, reciverType, subId }
  const objects = await openCover(WriteOffPicker, { kind, query, taken: known.map(objectOf) }, '选择核销对象')
  return objects?.map((row) => newWriteOff(row, reciverType))
}

/**
 * Merges the write-offs in the form (`list`) with those that others have added or removed between the last two requests (`read`
 * and `now`). `changed` is true if there were any. A new write-off whose object is already stored is treated as saved: the
 * response to an earlier attempt must have been lost.
 */
export function mergeWriteOffs(list: WriteOff[], read: WriteOff[], now: WriteOff[]) {
  const isIn = (rows: WriteOff[]) => ({ detailId }: WriteOff) => !detailId || rows.some((row) => sameId(row.detailId, detailId))
  const stored = (item: WriteOff) => now.find((one) => objectOf(one) === objectOf(item))
  const own = list.map((item) => (item.detailId ? item : { ...item, detailId: stored(item)?.detailId })).filter(isIn(now))
  const others = now.filter((item) => !isIn([...read, ...own])(item))
  return { list: [...own, ...others], changed: own.length < list.length || !!others.length }
}
