import { PAYMENT, RECEIPT, TRANSFER, type JournalEntry } from '../../src/funds/records'
import { TRANSFER_REJECTED, TRANSFER_WAITING } from '../../src/kits/money/records'
import {
  between, cancelMoney, cents, entries, inflow, moneyDocument, nameOf, newestFirst, outflow, page, post, reply, same, search,
  sum, type Company, type Entry,
} from '../core'
import { accounts } from '../funds'
import { partners } from '../masterdata'
import { transfers } from './transfers'

export interface Row extends JournalEntry {
  accountId: number
  referNo: string
  partyType?: number
  partyId?: number
}

const CANCELLABLE_RECEIPT = 1
const CANCELLABLE_TRANSFER = 2

const into = ({ kind, amount }: Entry) => (inflow.includes(kind) ? amount : -amount)

/** What one receipt or payment has moved in all; nothing where it was taken back. */
function rowOf(company: Company, booked: Entry[]): Row | undefined {
  const [{ entryId, documentId, date, type = '', accountId = accounts.of(company)[0].bankId, partnerId, employeeId }] = booked
  const amount = sum(booked, into)
  if (!amount) return undefined
  const money = { sfTime: date, accountId }
  const document = moneyDocument(company, documentId)
  if (!document) {
    return {
      ...money, sfId: documentId ?? entryId, sfType: amount > 0 ? RECEIPT : PAYMENT, sfAcount: Math.abs(amount), orderNo: '',
      relatedName: partners.find(company, partnerId)?.relatedName ?? nameOf(employeeId), note: '', referNo: '', source: 0,
      lx: type || (amount > 0 ? '收款' : '付款'),
    }
  }
  const { kind, documentNo: orderNo, category: lx, partyName: relatedName, partyType, partyId, referNo = '', note } = document
  const receipt = kind === 'receipt'
  return {
    ...money, sfId: documentId!, sfType: receipt ? RECEIPT : PAYMENT, sfAcount: receipt ? amount : -amount, orderNo, lx,
    relatedName, partyType, partyId, referNo, note, source: receipt ? CANCELLABLE_RECEIPT : 0,
  }
}

const states: Record<number, string> = { [TRANSFER_WAITING]: '（待审批）', [TRANSFER_REJECTED]: '（已驳回）' }

const transferRows = (company: Company): Row[] => transfers.of(company).flatMap((row) => {
  const { transferId, amount, billNo: orderNo, reason, applyTime: sfTime, status } = row
  const common = {
    sfType: TRANSFER, sfTime, orderNo, transferId, note: reason, referNo: '', source: CANCELLABLE_TRANSFER,
    lx: `资金调拨${states[status] ?? ''}`,
  }
  return [
    { ...common, sfId: row.receivId, sfAcount: amount, accountId: row.inId, relatedName: row.outAccountBank },
    { ...common, sfId: row.paymentId, sfAcount: -amount, accountId: row.outId, relatedName: row.inAccountBank },
  ]
})

/** Every receipt and payment by what the ledger says of it, so that the rows of an account add up to its balance. */
export function moneyRows(company: Company): Row[] {
  const byDocument = new Map<number, Entry[]>()
  for (const entry of entries(company, [...inflow, ...outflow])) {
    if (entry.kind === 'transferred') continue
    const key = entry.documentId ?? entry.entryId
    byDocument.set(key, [...(byDocument.get(key) ?? []), entry])
  }
  return [...byDocument.values()].flatMap((booked) => rowOf(company, booked) ?? [])
}

export function onAccount(company: Company, rows: Row[], accountName: unknown) {
  const wanted = accounts.of(company).find((account) => account.accountName === String(accountName))
  return rows.filter(({ accountId }) => accountId === wanted?.bankId)
}

const MAY_SEE = 'fs:biz:view'

post('/api/fs/getEnterpriseBill', MAY_SEE, ({ company, body }) => {
  const all = [...moneyRows(company), ...transferRows(company)]
  const rows = (body.accountName ? onAccount(company, all, body.accountName) : all).filter((row) =>
    same(body.sfType, row.sfType) && between(row.sfTime, body.sDate, body.eDate) &&
    between(Math.abs(row.sfAcount), body.sfsamount, body.sfeamount) &&
    same(body.relatedId, row.partyId) && same(body.reciverType, row.partyType))
  const found = search(rows, body.keyword, 'referNo', 'orderNo', 'relatedName', 'note')
  return page(newestFirst(found, 'sfTime'), body, ({ accountId: _account, partyId: _id, partyType: _type, ...row }) => row)
})

post('/api/fs/cancelFsReceiptsAll', 'fs:biz:cancel', (call) => {
  cancelMoney(call, 'receipt', call.body.receivId)
  return reply('取消成功！')
})

post('/api/fs/cancelpayment', 'fs:biz:cancel', (call) => {
  cancelMoney(call, 'payment', call.body.paymentId)
  return reply('取消成功！')
})

/** What came in and went out in a time. The journal and the reports name its ends differently. */
post('/api/aa/fundAnalysisTotal', ({ company, body }) => {
  const rows = moneyRows(company).filter(({ sfTime }) =>
    between(sfTime, body.sDate ?? body.startTime, body.eDate ?? body.endTime))
  const of = (type: number) => cents(sum(rows.filter(({ sfType }) => sfType === type), ({ sfAcount }) => sfAcount))
  return { inAmount: of(RECEIPT), outAmount: of(PAYMENT) }
})
