import type { PartyKind } from '../../src/components/pick/records'
import { OF_ADVANCE, OF_SETTLEMENT, receiptTypes, type Receipt, type WriteOff } from '../../src/kits/money/records'
import type { OpenReceipt } from '../../src/kits/shares/receipts'
import type { IncomeCategory } from '../../src/settlement/records'
import {
  attachments, book, bookingDate, bookMoney, cents, dayOf, debtChanged, debtOf, employee, entries, inflow, matches, maySee,
  moneyInto, nameOf, newId, nextNumber, now, outflow, page, partsOf, post, refuse, refuseDuplicates, registerMoneyDocuments,
  releaseParts, sameId, sum, table, takenAmount, takeParts, textOf, timeOf, unbook, type Body, type Call, type Company,
  type DebtKind, type Who,
} from '../core'
import { documentName } from '../core/approval/documents'
import { onRemove, type Table } from '../core/store'
import { accountOf, accounts, dayToMove, refuseClosed } from '../funds'
import { EMPLOYEE, partners, PARTNER, partyBank, partyName, paymentMethods, subName } from '../masterdata'
import { projects } from '../projects'

/** A write-off of a receipt, with its ledger entry. */
interface Item extends WriteOff {
  detailId: number
  kind: DebtKind | 'income'
  booked: ReturnType<typeof book>
}

type Row = Omit<
  Receipt, 'list' | 'paymentMethod' | 'accountName' | 'bankAccount' | 'relatedName' | 'subName' | 'rluserName' | 'projectName' |
  'notWriteOff'
> & {
  items: Item[]
  creatorId: number
  /** The source of the receipt: a pre-receipt or a bank entry. */
  prepaidId?: number
  bjournalId?: number
}

export const receipts = table<Row, 'receivId'>('receivId')
export const categories = table<IncomeCategory, 'categoryId'>('categoryId')

/** The amount of a receipt that is neither written off nor reserved by a document in approval. */
export const openOf = (company: Company, { receivId, receivAmount }: Row) =>
  cents(receivAmount - takenAmount(company, receivId, 'writeOff'))

/**
 * Books the part of a receipt that is not written off, so that its account has the whole amount from the day of the receipt on.
 * A write-off on a later day books the money a second time, so this adds a counter entry on that day.
 */
function bookRest(company: Company, receipt: Row) {
  const { receivId: documentId, receivTime, receivAmount: amount, bankId: accountId, skType, projectId } = receipt
  const type = receiptTypes[Number(skType)] ?? '预收款项'
  const open = new Map([[dayOf(receivTime), { date: receivTime, left: amount }]])
  for (const entry of entries(company, [...inflow, ...outflow], {}, { documentId })) {
    const day = open.get(dayOf(entry.date)) ?? { date: entry.date, left: 0 }
    open.set(dayOf(entry.date), { ...day, left: cents(day.left - moneyInto(entry)) })
  }
  for (const { date, left } of open.values()) {
    if (left) book(company, { kind: 'moneyIn', amount: left, type, projectId, accountId, documentId, date })
  }
}

export interface Wanted {
  kind: Item['kind']
  documentId: unknown
  settlementId?: unknown
  amount: number
  date?: string
}

/** The first day on which a receipt can be written off against a document that counts from the day `since`. */
export const usableSince = (company: Company, { receivTime }: Row, since: string) =>
  [since, receivTime].map((day) => bookingDate(company, day)).sort()[1]

/** Writes off a part of a receipt against a document, or as other income. */
export function writeOffReceipt(who: Who, receipt: Row, wanted: Wanted & { date: string }) {
  const { company, user } = who
  const { kind, documentId, settlementId, date } = wanted
  const amount = cents(wanted.amount)
  if (!(amount > 0)) refuse('核销金额必须大于0')
  refuseClosed(company, date)
  const { receivId, receivAmount, bankId: accountId, reciverType } = receipt
  const detailId = newId()
  const parts = [{ fromId: receivId, amount, whole: receivAmount, name: `收款单${receipt.orderNo}` }]
  const money = { accountId, documentId: receivId, date }
  const common = { detailId, kind, reciverType, writeoffAmount: amount, writeoffDate: date }

  if (kind === 'income') {
    const { categoryId, categoryName, categoryType } = categories.get(company, documentId)
    takeParts(company, detailId, 'writeOff', parts)
    const booked = book(company, { kind: 'moneyIn', amount, type: categoryName, projectId: receipt.projectId, ...money })
    receipt.items.push({
      ...common, booked, receivableId: categoryId, isRecaiv: categoryType, detailName: categoryName, termName: categoryName,
    })
    return
  }
  const debt = debtOf(company, kind, documentId) ?? refuse('核销对象已结清或已取消')
  if (debt.partyType !== reciverType || debt.partyId !== receipt.relatedId) refuse(`${debt.documentNo}不属于该付款人`)
  const term = debt.terms?.find((one) => sameId(settlementId, one.settlementId))
  if (debt.terms && !term) refuse(`${debt.documentNo}没有待收的该项结算条件`)
  const balance = kind === 'lent' ? 'writeOff' : 'pay'
  const fromId = term?.lineId ?? debt.documentId
  const whole = cents(Math.abs(term?.amount ?? debt.amount) + takenAmount(company, fromId, balance))
  const other = { fromId, amount, whole, name: term?.termName ?? debt.documentNo }
  takeParts(company, detailId, 'writeOff', balance === 'writeOff' ? [...parts, other] : parts)
  if (balance !== 'writeOff') takeParts(company, detailId, balance, [other])
  receipt.items.push({
    ...common,
    booked: bookMoney(company, debt, -amount, money),
    receivableId: debt.documentId,
    settlementId: term?.settlementId,
    isRecaiv: kind === 'lent' ? OF_ADVANCE : OF_SETTLEMENT,
    detailName: debt.category,
    termName: debt.title,
    receivableNo: debt.documentNo,
  })
  debtChanged(company, kind, debt.documentId, user)
}

function undoWriteOff({ company, user }: Who, receipt: Row, item: Item) {
  releaseParts(company, item.detailId)
  unbook(company, receipt.receivId, [item.booked])
  receipt.items.splice(receipt.items.indexOf(item), 1)
  if (item.kind !== 'income') debtChanged(company, item.kind, item.receivableId, user)
}

/** Runs `change`, which adds or removes write-offs of a receipt, and then books the rest again. */
export function changeWriteOffs(company: Company, receipt: Row, change: () => void) {
  change()
  bookRest(company, receipt)
}

/** Undoes the write-offs of receipts against a document. */
export function release(who: Who, receivIds: number[], kind: DebtKind, documentId: number) {
  for (const receipt of receivIds.map((id) => receipts.get(who.company, id))) {
    const items = receipt.items.filter((item) => item.kind === kind && item.receivableId === documentId)
    changeWriteOffs(who.company, receipt, () => items.forEach((item) => undoWriteOff(who, receipt, item)))
  }
}

/** Removes cancelled receipts from documents that were going to write them off. */
export const forgetCancelled = <Draft extends { receipts: { receivId: number }[] }>(drafts: Table<Draft>) =>
  onRemove((company, id) => {
    for (const draft of drafts.of(company)) {
      const left = draft.receipts.filter(({ receivId }) => receivId !== id)
      if (left.length < draft.receipts.length) drafts.get(company, drafts.idOf(draft)).receipts = left
    }
  })

/** The parts of receipts to write off against a document, from the rows of its form. */
export const receiptShares = (company: Company, rows: Body[]) =>
  refuseDuplicates(rows.map(({ receivId, writeoffAmount }) => {
    if (!receipts.find(company, receivId)) refuse('所选收款单已取消，请重新选择核销对象')
    return { receivId: Number(receivId), amount: cents(Number(writeoffAmount) || 0) }
  }), (row) => row.receivId)

interface Payer {
  reciverType: PartyKind
  /** 0 while the payer is unknown. */
  relatedId: number
  subId?: number | ''
}

/** For money from an unknown payer, who can be set later on the receipt. */
export const unknownPayer: Payer = { reciverType: PARTNER, relatedId: 0 }

/** The payer that a request names. */
export function payerOf(company: Company, body: Body): Payer {
  const reciverType = Number(body.reciverType) === EMPLOYEE ? EMPLOYEE : PARTNER
  const known = reciverType === EMPLOYEE ? employee(company, body.relatedId) : partners.find(company, body.relatedId)
  if (!known) refuse('请选择付款人')
  return { reciverType, relatedId: Number(body.relatedId), subId: reciverType === PARTNER ? Number(body.subId) || '' : '' }
}

/** Creates a receipt with its write-offs. `body` has the account, payment method, time, files and other fields. */
export function receive(who: Who, body: Body, payer: Payer, receivAmount: number, wanted: Wanted[], source: Partial<Row> = {}) {
  const { company, user } = who
  const amount = cents(receivAmount)
  if (!(amount > 0)) refuse('收款金额必须大于0')
  const receivTime = dayToMove(company, timeOf(body.receivTime) || now())
  const row = receipts.add(company, {
    orderNo: nextNumber(company, 'SKD'), receivTime, receivAmount: amount,
    paymentId: paymentMethods.find(company, body.paymentId)?.paymentId, bankId: accountOf(company, body.bankId).bankId,
    skType: Number(body.skType) || '', referNo: textOf(body.referNo), ...payer, subId: payer.subId ?? '',
    rluserId: employee(company, body.rluserId)?.id ?? user.id, projectId: projects.find(company, body.projectId)?.projectId,
    note: textOf(body.note), fjList: attachments(company, body.fjList), items: [],
    creatorId: user.id, ...source,
  })
  for (const one of wanted) writeOffReceipt(who, row, { ...one, date: one.date ?? receivTime })
  bookRest(company, row)
  return row
}

export function shown(company: Company, stored: Row): Receipt {
  const { items, creatorId: _creator, prepaidId: _prepaid, bjournalId: _entry, ...row } = stored
  const account = accounts.find(company, row.bankId)
  return {
    ...row,
    paymentMethod: paymentMethods.find(company, row.paymentId)?.paymentMethod ?? '',
    accountName: account?.accountName ?? '',
    bankAccount: account?.bankAccount ?? '',
    relatedName: partyName(company, row.reciverType, row.relatedId),
    subName: row.reciverType === EMPLOYEE
      ? partyBank(company, EMPLOYEE, row.relatedId).bankAccount
      : subName(company, row.relatedId, row.subId),
    rluserName: nameOf(row.rluserId),
    projectName: projects.find(company, row.projectId)?.projectName ?? '',
    notWriteOff: cents(row.receivAmount - sum(items, ({ writeoffAmount }) => writeoffAmount)),
    list: items.map(({ kind: _kind, booked: _booked, ...item }) => item),
  }
}

/** Finds a receipt by its id or by the id of one of its write-offs. */
export const receiptAt = (company: Company, id: unknown) =>
  receipts.find(company, id) ?? receipts.of(company).find(({ items }) => items.some(({ detailId }) => detailId === Number(id)))

registerMoneyDocuments({
  kind: 'receipt',
  find(company, id) {
    const row = receiptAt(company, id)
    return row && {
      documentNo: row.orderNo, date: row.receivTime, category: receiptTypes[Number(row.skType)] ?? '收款',
      partyType: row.reciverType === EMPLOYEE ? EMPLOYEE : PARTNER, partyId: row.relatedId,
      partyName: partyName(company, row.reciverType, row.relatedId), referNo: row.referNo, note: row.note,
      creatorId: row.creatorId,
    }
  },
  cancel(call, id) {
    const { company } = call
    const row = receipts.get(company, id)
    const written = row.items.map(({ detailId }) => detailId)
    const holder = partsOf(company, row.receivId, 'writeOff').find(({ taker }) => !written.includes(taker))
    if (holder) refuse(`该收款正在被${documentName(company, holder.taker)}核销，不能取消`)
    for (const day of [row.receivTime, ...row.items.map(({ booked }) => booked.date)]) refuseClosed(company, day)
    for (const item of [...row.items]) undoWriteOff(call, row, item)
    unbook(company, row.receivId)
    receipts.remove(company, row)
  },
})

const MONEY = ['fs:receive:view', 'fs:biz:view'] as const
/** Receipts from partners are also shown on contracts and pre-receipts. */
const READERS = [...MONEY, 'om:sale:view', 'om:purchase:view', 'rs:prepaid:view'] as const

const isOwn = ({ user }: Call, payerType: unknown, payerId: unknown) =>
  Number(payerType) === EMPLOYEE && Number(payerId) === user.id

/**
 * Receipts from employees need a finance permission. Without permission, users can still see receipts of their own money and
 * those written off against a document that they may see.
 */
function maySeeReceipt(call: Call, { reciverType, relatedId, items }: Row) {
  const isEmployee = reciverType === EMPLOYEE
  return (isEmployee ? MONEY : READERS).some(call.can) || isOwn(call, reciverType, relatedId) ||
    items.some(({ kind, receivableId }) => kind !== 'income' && maySee(call, receivableId))
}

post('/api/fs/fsonereceipt', (call) => {
  const row = receiptAt(call.company, call.body.receivId) ?? refuse('该收款不存在或已被取消')
  if (!maySeeReceipt(call, row)) refuse('您无此权限')
  return shown(call.company, row)
})

/** The receipts of a payer that are not used up. */
post('/api/fs/selectFsReceiptsAllhx', (call) => {
  const { company, body, can } = call
  if (!isOwn(call, body.skrType, body.skrId) && !can('rs:sale:add') && !can('fs:receive:view')) refuse('您无此权限')
  return receipts.of(company)
    .filter((row) =>
      row.reciverType === Number(body.skrType) && sameId(body.skrId, row.relatedId) &&
      (!row.subId || matches(Number(body.subId) || '', row.subId)) && openOf(company, row) > 0)
    .map((row): OpenReceipt => {
      const { receivId, orderNo, receivTime, receivAmount } = row
      return { receivId, orderNo, receivTime, receivAmount, notWriteOff: openOf(company, row) }
    })
})

export function kindOfItem(item: Body): Pick<Wanted, 'kind' | 'documentId' | 'settlementId'> {
  const { isRecaiv, receivableId, loanId, settlementId } = item
  if (Number(isRecaiv) === OF_SETTLEMENT) return { kind: 'settlement', documentId: receivableId, settlementId }
  if (Number(isRecaiv) === OF_ADVANCE) return { kind: 'lent', documentId: loanId ?? receivableId }
  // Other income: receipts send the category in `receivableId`, claims of bank entries in `isRecaiv`.
  return { kind: 'income', documentId: receivableId ?? isRecaiv }
}

const MAY_RECEIVE = 'fs:receive:add'

/** Creates a receipt, or replaces the write-offs of a stored one. */
post('/api/fs/insertFsReceiptsAllAndDetail', MAY_RECEIVE, (call) => {
  const { company, body } = call
  const items: Body[] = body.list ?? []
  const row = body.receivId ? receipts.get(company, body.receivId) : undefined
  const former = new Map(row?.items.map(({ detailId, kind, receivableId: documentId, settlementId }) =>
    [detailId, { kind, documentId, settlementId }]))
  const wanted = (item: Body): Wanted => ({
    ...(former.get(Number(item.detailId)) ?? kindOfItem(item)),
    amount: Number(item.writeoffAmount) || 0, date: timeOf(item.writeoffDate) || undefined,
  })
  const payer = () => (body.relatedId ? payerOf(company, body) : unknownPayer)
  if (!row) return receive(call, body, payer(), Number(body.receivAmount), items.map(wanted)).receivId

  if (!row.relatedId) Object.assign(row, payer())
  if (row.reciverType === PARTNER) row.subId ||= Number(body.subId) || ''
  row.referNo ||= textOf(body.referNo)
  row.projectId ??= projects.find(company, body.projectId)?.projectId
  changeWriteOffs(company, row, () => {
    const kept = (item: Item) => items.find((one) =>
      sameId(one.detailId, item.detailId) && cents(Number(one.writeoffAmount) || 0) === item.writeoffAmount &&
      matches(dayOf(textOf(one.writeoffDate)), dayOf(item.writeoffDate)))
    const fresh = items.filter((one) => !row.items.some((item) => kept(item) === one))
    for (const item of row.items.filter((one) => !kept(one))) undoWriteOff(call, row, item)
    for (const item of row.items) item.writeoffDate = textOf(kept(item)!.writeoffDate) || item.writeoffDate
    for (const item of fresh.map(wanted)) writeOffReceipt(call, row, { ...item, date: item.date ?? now() })
  })
  return row.receivId
})

post('/api/sys/selectIncomeCategory', ({ company, body }) =>
  page(categories.of(company).filter(({ categoryType }) => matches(body.categoryType, categoryType)), body))

export function addCategories(company: Company) {
  const rows: [categoryType: number, ...names: string[]][] = [
    [1, '废品处置收入', '押金没收', '赔偿收入'], [2, '政府补助', '利息收入', '租金收入', '其他杂项收入'],
  ]
  for (const [categoryType, ...names] of rows) {
    for (const categoryName of names) {
      categories.add(company, { categoryName, categoryType, accountingName: '营业外收入', categoryDescprition: '' })
    }
  }
}
