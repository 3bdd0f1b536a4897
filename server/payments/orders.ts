import { AWAITING, CONFIRMED, REFUSED, TAKEN_BACK, type MoneyStatus, type Paid } from '../../src/kits/money/records'
import { ADVANCE, REPORT, SALES_REFUND, type PayableKind } from '../../src/payments/records'
import { isOneOf } from '../../src/shell/status'
import {
  approvable, attachments, bookMoney, cancelWriteOff, cents, debtChanged, debtOf, debts, maySee, nextNumber, now, post, refuse,
  registerMoneyDocuments, releaseParts, reply, reserveAdvances, sum, table, takenAmount, takeParts, textOf, timeOf, unbook,
  writeOffOldest, writeOffsOf, type Attachment, type Body, type Call, type Company, type Debt, type DebtKind, type Right,
  type Who,
} from '../core'
import { accountOf, dayToMove, refuseClosed } from '../funds'
import { EMPLOYEE, partyBank, partyName, paymentMethods } from '../masterdata'

/** The `billCategory` of each kind of document that can be paid. */
export const codes: Partial<Record<DebtKind, PayableKind>> = { report: REPORT, advance: ADVANCE, settlement: SALES_REFUND }
export const payableKinds = Object.keys(codes) as DebtKind[]

/** A document to pay, as it was when the order was created, with the bank account of the payee. */
interface Item {
  debt: Debt
  amount: number
  relatedBankId: number | ''
  bankName: string
  bankAccount: string
}

interface Order {
  paymentId: number
  orderNo: string
  status: MoneyStatus
  userId: number
  createTime: string
  paymentDate: string
  /** The company's bank account. */
  bankId: number
  methodId?: number
  referNo: string
  note: string
  fjList: Attachment[]
  payee: string
  amount: number
  items: Item[]
  /** The amount of the payee's advances to write off against the document, only for orders with a single document. */
  hxAmount: number
  /** The ids of these write-offs, once the order is paid. */
  hxIds: number[]
}

export const orders = table<Order, 'paymentId'>('paymentId')

const part = (company: Company, { documentId: fromId, documentNo: name, amount: open }: Debt, amount: number) =>
  ({ fromId, name, amount, whole: cents(open + takenAmount(company, fromId, 'pay')) })

const advancesOf = (company: Company, { partyType, partyId }: Debt) =>
  debts(company, 'lent').filter((advance) => advance.partyType === partyType && advance.partyId === partyId)

/** Reserves the documents and advances of an order in approval, so that no other order can use them. */
function hold(company: Company, { paymentId, items, hxAmount }: Order) {
  takeParts(company, paymentId, 'pay', items.map(({ debt, amount }) => part(company, debt, cents(amount + hxAmount))))
  const missing = reserveAdvances(company, paymentId, hxAmount ? advancesOf(company, items[0].debt) : [], hxAmount)
  if (missing > 0) refuse('核销金额超过收款人未核销的预支款')
}

/** The document with its present open amount; refuses if nothing is open. */
const currentDebt = (company: Company, { kind, documentId, documentNo }: Debt) =>
  debtOf(company, kind, documentId) ?? refuse(`${documentNo}已付款或已取消`)

/** Books the payment of each document and writes off the advances. */
function pay(who: Who, order: Order) {
  const { company, user } = who
  const { paymentId, bankId, items, hxAmount } = order
  const date = order.paymentDate = dayToMove(company, order.paymentDate)
  releaseParts(company, paymentId)
  if (hxAmount) {
    const [{ debt }] = items
    order.hxIds = writeOffOldest(who, advancesOf(company, debt), currentDebt(company, debt), hxAmount, date)
      .map(({ hxId }) => hxId)
  }
  const paid = items.filter(({ amount }) => amount > 0)
  takeParts(company, paymentId, 'pay', paid.map(({ debt, amount }) => part(company, currentDebt(company, debt), amount)))
  for (const { debt, amount } of paid) {
    bookMoney(company, debt, amount, { accountId: bankId, documentId: paymentId, date })
    debtChanged(company, debt.kind, debt.documentId, user)
  }
}

export const MAY_READ = ['fs:pay:add', 'fs:biz:view'] as const

export const approval = approvable('payment', orders, {
  number: 'orderNo', title: 'payee', amount: 'amount', creator: 'userId', created: 'createTime',
  status: { waiting: AWAITING, approved: CONFIRMED, rejected: REFUSED },
  approved: (order, who) => pay(who, order),
  rejected: ({ paymentId }, { company }) => releaseParts(company, paymentId),
  readers: () => MAY_READ,
})

/** Contracts show their payments, so the permission for the contract is enough to see them. */
const readersOnContract = ({ kind, contractId }: Debt): Right[] =>
  !contractId ? [] : kind === 'settlement' ? ['om:sale:view', 'rs:sale:view'] : ['om:purchase:view']

/** The items of an order that the user may see: all with a payment permission, otherwise only those for visible documents. */
export function itemsFor(call: Call, { paymentId, items }: Order) {
  if (maySee(call, paymentId)) return items
  const own = items.filter(({ debt }) =>
    (debt.partyType === EMPLOYEE && debt.partyId === call.user.id) || maySee(call, debt.documentId) ||
    readersOnContract(debt).some(call.can))
  return own.length ? own : refuse('您无此权限')
}

export const payeesOf = (company: Company, items: Item[]) =>
  [...new Set(items.map(({ debt }) => partyName(company, debt.partyType, debt.partyId)))].join('、')

function itemsOf(company: Company, body: Body): Item[] {
  const wanted: Body[] = body.paymentObjects ?? []
  if (!wanted.length) refuse('请选择付款对象')
  const items = wanted.map(({ billCategory, billId }) => {
    const kind = payableKinds.find((one) => codes[one] === Number(billCategory)) ?? refuse('没有这种待付款项')
    const debt = debtOf(company, kind, billId)
    if (!debt || debt.amount <= 0) refuse('所选单据已付款或正在付款，请刷新后重试')
    const bank = partyBank(company, debt.partyType, debt.partyId, wanted.length === 1 ? body.relatedBankId : debt.relatedBankId)
    return { debt, amount: debt.amount, ...bank }
  })
  if (new Set(items.map(({ debt }) => debt.documentId)).size < items.length) refuse('同一单据只能付款一次')
  return items
}

/** Sets the amount to pay and returns the amount to write off. Both can only be chosen for a single document. */
function split([item, ...more]: Item[], { amount, hxAmount }: Body) {
  if (amount === undefined) return 0
  const [paid, writtenOff] = [cents(Number(amount) || 0), cents(Number(hxAmount) || 0)]
  if (more.length || paid < 0 || writtenOff < 0 || paid + writtenOff <= 0) refuse('付款金额不正确')
  if (cents(paid + writtenOff) > item.amount) refuse('核销预付款金额与本次付款金额不得大于总付款金额')
  item.amount = paid
  return writtenOff
}

post('/api/fs/createPaymentByObligations', 'fs:pay:add', (call) => {
  const { company, user, body } = call
  const items = itemsOf(company, body)
  const hxAmount = split(items, body)
  const { bankId } = accountOf(company, body.bankId)
  const paymentDate = timeOf(body.paymentDate) || now()
  refuseClosed(company, paymentDate)
  const order = orders.add(company, {
    orderNo: nextNumber(company, 'FKD'), status: AWAITING, userId: user.id, createTime: now(),
    paymentDate, bankId, methodId: paymentMethods.find(company, body.methodId)?.paymentId, referNo: '',
    note: textOf(body.note),
    fjList: attachments(company, body.fjList), payee: payeesOf(company, items), amount: sum(items, ({ amount }) => amount), items,
    hxAmount, hxIds: [],
  })
  hold(company, order)
  approval.submit(call, order, body.workflowInfo)
  return reply(order.status === AWAITING ? '提交成功！' : '付款成功！', order.paymentId)
})

post('/api/fs/cancelPaymentApprove', 'fs:pay:add', (call) => {
  const order = approval.own(call, orders.get(call.company, call.body.paymentId))
  if (order.status !== REFUSED) refuse('只能删除已驳回的付款单')
  orders.remove(call.company, order)
  return reply('删除成功！')
})

registerMoneyDocuments({
  kind: 'payment',
  find(company, id) {
    const order = orders.find(company, id)
    if (order?.status !== CONFIRMED) return undefined
    const [{ debt }] = order.items
    const { category, partyType, partyId, title } = debt
    return {
      documentNo: order.orderNo, date: order.paymentDate, category, partyType, partyId, partyName: order.payee,
      debts: order.items.map((item) => item.debt), referNo: order.referNo, note: order.note || title,
      creatorId: order.userId,
    }
  },
  cancel(call, id) {
    const { company, user } = call
    const order = orders.get(company, id)
    refuseClosed(company, order.paymentDate)
    order.status = TAKEN_BACK
    // Some write-offs may already be cancelled.
    const left = writeOffsOf(company, order.items[0].debt.documentId).filter(({ hxId }) => order.hxIds.includes(hxId))
    for (const { hxId } of left) cancelWriteOff(call, hxId)
    releaseParts(company, order.paymentId)
    unbook(company, order.paymentId)
    for (const { debt } of order.items.filter((item) => item.amount > 0)) {
      debtChanged(company, debt.kind, debt.documentId, user)
    }
    approval.note(call, order, '取消')
  },
})

/** The payments of a document, including cancelled ones. */
export function paymentsOf(company: Company, documentId: number): Paid {
  const done = orders.of(company).filter(({ status }) => isOneOf(status, CONFIRMED, TAKEN_BACK))
  const paymentList = done.flatMap(({ paymentId, orderNo, status, paymentDate, items }) =>
    items.filter(({ debt }) => debt.documentId === documentId)
      .map(({ amount }) => ({ paymentId, orderNo, status, paymentDate, amount })))
  return { paymentList, payAmount: sum(paymentList.filter(({ status }) => status === CONFIRMED), ({ amount }) => amount) }
}
