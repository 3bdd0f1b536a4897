/*
 * Carries a pre-receipt, money expected from a payer, from draft through approval to the receipt
 * that brings the money in. Saving stores a draft or hands the row to `approval`, and an approved
 * row counts as an open debt until a receipt exists for it. Creating that receipt leaves the
 * stored row as it is: the link is the `prepaidId` on the receipt, and `current` combines the two
 * on reading. Code that needs the real status must therefore go through `current` or `statusOf`,
 * since the stored status stays at PRE_UNRECEIVED.
 */
import { receiptTypes } from '../../src/kits/money/records'
import {
  PRE_DRAFT, PRE_IN_APPROVAL, PRE_PARTLY_USED, PRE_RECEIVED, PRE_REJECTED, PRE_UNRECEIVED, PRE_USED,
  type PreReceipt, type PreReceiptRow,
} from '../../src/settlement/records'
import { isOneOf } from '../../src/shell/status'
import {
  approvable, attachments, between, cents, employee, matches, nameOf, newestFirst, nextNumber, now, page, post, refuse,
  refuseWithoutAccess, registerDebts, reply, search, table, textOf, timeOf, type Body, type Call, type Company,
} from '../core'
import { accountOf, accounts } from '../funds'
import { EMPLOYEE, PARTNER, partyName, paymentMethods, subName } from '../masterdata'
import { projects } from '../projects'
import { contracts } from '../sales'
import { payerOf, receipts, receive, shown as receiptShown, unknownPayer } from './receipts'

/**
 * `relatedName` is stored with the row because the approval title and the keyword search read it
 * as a plain field. Names of accounts, payment methods and projects are looked up on reading
 * instead.
 */
type Row = Pick<
  PreReceipt,
  | 'prepaidId' | 'prepaidNo' | 'status' | 'receivTime' | 'bankId' | 'receivAmount' | 'paymentId' | 'skType' | 'referNo' | 'note'
  | 'relatedId' | 'reciverType' | 'subId' | 'rluserId' | 'projectId' | 'fjList' | 'createrId'
> & { createTime: string; relatedName: string }

export const preReceipts = table<Row, 'prepaidId'>('prepaidId')

export const approval = approvable('preReceipt', preReceipts, {
  number: 'prepaidNo', title: 'relatedName', amount: 'receivAmount', creator: 'createrId', created: 'createTime',
  status: { waiting: PRE_IN_APPROVAL, approved: PRE_UNRECEIVED, rejected: PRE_REJECTED },
  readers: () => ['rs:prepaid:view', 'rs:prepaid:menu'],
})

/**
 * Gives undefined until a receipt exists. Cancelling a receipt removes it from `receipts`, so the
 * pre-receipt falls back to its stored status and can be received again.
 */
const receiptOf = (company: Company, { prepaidId }: Row) => receipts.of(company).find((one) => one.prepaidId === prepaidId)

/**
 * A pre-receipt with its current status and payer. Once the money is received, the status depends on how much of the receipt is
 * written off, and the payer is that of the receipt.
 */
function current(company: Company, row: Row): Row {
  const receipt = receiptOf(company, row)
  if (!receipt) return row
  const { notWriteOff, receivAmount, relatedId, relatedName, reciverType, subId } = receiptShown(company, receipt)
  // For a receipt of 1000, 1000 left gives PRE_RECEIVED, 400 left gives PRE_PARTLY_USED and 0 left
  // gives PRE_USED.
  const status = notWriteOff === receivAmount ? PRE_RECEIVED : notWriteOff ? PRE_PARTLY_USED : PRE_USED
  // An unknown payer has `relatedId` 0, which spreads nothing, so the payer fields of the
  // pre-receipt stay.
  return { ...row, status, ...(relatedId && { relatedId, relatedName, reciverType, subId }) }
}

const statusOf = (company: Company, row: Row) => current(company, row).status

registerDebts('prereceipt', {
  // The amount is negative, the sign that `writeOffReceipt` also passes to `bookMoney` for
  // incoming money: 500 expected gives -500. An empty payer becomes party 0.
  open: (company, documentId) =>
    preReceipts.of(company)
      .filter((row) => matches(documentId, row.prepaidId) && statusOf(company, row) === PRE_UNRECEIVED)
      .map((row) => ({
        kind: 'prereceipt', documentId: row.prepaidId, documentNo: row.prepaidNo, date: row.receivTime,
        title: row.skType ? receiptTypes[row.skType] : '预收款', category: '预收款单',
        partyType: row.reciverType === EMPLOYEE ? EMPLOYEE : PARTNER, partyId: Number(row.relatedId),
        subId: Number(row.subId) || undefined, userId: row.createrId, projectId: Number(row.projectId) || undefined,
        amount: -row.receivAmount, books: { kind: 'moneyIn' },
      })),
  // There is nothing to update here, because the status is worked out from the receipt on each
  // read.
  changed: () => undefined,
})

/**
 * The `status` by which a request asks for submission; with any other value the row is kept as a
 * draft.
 */
const SUBMITTED = 3

const own = (call: Call) => approval.own(call, preReceipts.get(call.company, call.body.prepaidId))

post('/api/fs/prepaid/insertOrUpdate', 'rs:prepaid:add', (call) => {
  const { company, user, body } = call
  const former = body.prepaidId ? own(call) : undefined
  if (former && !isOneOf(former.status, PRE_DRAFT, PRE_REJECTED)) refuse('只能修改待提交或已驳回的预收款单')
  const payer = body.relatedId ? payerOf(company, body) : undefined
  // A missing or malformed amount becomes 0 and is refused together with zero and negative ones.
  const receivAmount = cents(Number(body.receivAmount) || 0)
  if (receivAmount <= 0) refuse('请填写收款金额')
  // An edit overwrites all of these fields, so what the request leaves out is reset: without
  // `rluserId`, for example, the current user is set. The object is complete before the row is
  // touched, so a refusal in a lookup leaves the stored row unchanged.
  const fields = {
    receivTime: timeOf(body.receivTime) || now(),
    bankId: accountOf(company, body.bankId).bankId,
    receivAmount,
    paymentId: paymentMethods.find(company, body.paymentId)?.paymentId,
    skType: Number(body.skType) || undefined,
    referNo: textOf(body.referNo),
    note: textOf(body.note),
    relatedId: payer?.relatedId ?? ('' as const),
    relatedName: payer ? partyName(company, payer.reciverType, payer.relatedId) : '',
    reciverType: payer?.reciverType,
    subId: payer?.subId ?? '',
    rluserId: employee(company, body.rluserId)?.id ?? user.id,
    projectId: projects.find(company, body.projectId)?.projectId ?? ('' as const),
    fjList: attachments(company, body.fjList, former?.fjList),
  }
  // An edit changes the stored row in place and keeps its number, creator and creation time.
  const row = former ? Object.assign(former, fields) : preReceipts.add(company, {
    ...fields, prepaidNo: nextNumber(company, 'YSKD'), status: PRE_DRAFT, createrId: user.id, createTime: now(),
  })
  if (Number(body.status) !== SUBMITTED) {
    // A rejected row that is saved again becomes a draft.
    row.status = PRE_DRAFT
    approval.keep(call, row, body.workflowInfo)
    return reply('保存成功！', row.prepaidId)
  }
  approval.submit(call, row, body.workflowInfo)
  return reply('提交成功！', row.prepaidId)
})

/** Creates a receipt for the whole amount of a pre-receipt. */
export function receivePreReceipt(call: Call, prepaidId: unknown, body: Body) {
  const { company } = call
  const row = preReceipts.get(company, prepaidId)
  // This also prevents a second receipt, since `current` gives a different status as soon as one
  // exists.
  if (statusOf(company, row) !== PRE_UNRECEIVED) refuse('只能对未收款的预收款单收款')
  const { skType, referNo, rluserId, projectId, reciverType = PARTNER, relatedId, subId } = row
  const payer = relatedId ? { reciverType, relatedId, subId: Number(subId) || ('' as const) } : unknownPayer
  // Values in the request win over those of the pre-receipt. Account, payment method and time are
  // not copied, so they come from `body`, while payer and amount are passed separately and cannot
  // be overridden by it.
  const fields = { skType, referNo, rluserId, projectId, ...body }
  // No write-offs are passed, so the whole amount is open at first and the status becomes
  // PRE_RECEIVED.
  return receive(call, fields, payer, row.receivAmount, [], { prepaidId: row.prepaidId })
}

post('/api/fs/prepaid/createReceipt', ['rs:prepaid:menu', 'fs:receive:add'], (call) => {
  receivePreReceipt(call, call.body.prepaidId, call.body)
  return reply('收款成功！')
})

post('/api/fs/prepaid/cancel', 'rs:prepaid:cancel', (call) => {
  const row = own(call)
  if (statusOf(call.company, row) !== PRE_UNRECEIVED) refuse('只能取消未收款的预收款单')
  // As a draft, the row leaves the open debts and can be edited, submitted or deleted again.
  row.status = PRE_DRAFT
  approval.note(call, row, '取消')
  approval.keep(call, row)
  return reply('取消成功！')
})

post('/api/fs/prepaid/delete', 'rs:prepaid:add', (call) => {
  const row = own(call)
  // The stored status is enough here: `receivePreReceipt` demands PRE_UNRECEIVED, and the cancel
  // route refuses once a receipt exists.
  if (!isOneOf(row.status, PRE_DRAFT, PRE_REJECTED)) refuse('只能删除待提交或已驳回的预收款单')
  preReceipts.remove(call.company, row)
  return reply('删除成功！')
})

post('/api/fs/prepaid/selectByInfo', (call): PreReceipt => {
  const { company, body } = call
  const row = current(company, preReceipts.get(company, body.prepaidId))
  // The route names no permission, so access is decided for the single document.
  refuseWithoutAccess(call, row.prepaidId)
  const account = accounts.find(company, row.bankId)
  const receipt = receiptOf(company, row)
  return {
    ...row,
    accountName: account?.accountName ?? '',
    bankAccount: account?.bankAccount ?? '',
    paymentMethod: paymentMethods.find(company, row.paymentId)?.paymentMethod ?? '',
    skTypeName: row.skType ? receiptTypes[row.skType] : '',
    subName: subName(company, row.relatedId, row.subId),
    realName: nameOf(row.rluserId),
    projectName: projects.find(company, row.projectId)?.projectName ?? '',
    receiv: receipt && {
      receivId: receipt.receivId, amount: receipt.receivAmount, status: '已经确认', receivTime: receipt.receivTime,
      orderNo: receipt.orderNo, received: receipt.receivAmount,
    },
    list: receipt?.items.map(({ kind, detailName, writeoffAmount, writeoffDate, receivableNo, termName, booked }) => ({
      detailName, writeoffAmount, writeoffDate,
      ...(kind === 'lent'
        ? { loanNo: receivableNo, subject: termName }
        : { receivableNo, sellsOrderAbstract: contracts.find(company, booked.contractId)?.sellsOrderAbstract ?? termName }),
    })) ?? [],
    ...approval.of(call, row),
  } as PreReceipt
})

post('/api/fs/prepaid/selectByList', 'rs:prepaid:view', (call) => {
  const { company, body } = call
  // `current` runs before the filters, so that a search by status or payer also finds values that
  // come from the receipt.
  const rows = preReceipts.of(company)
    .map((row) => current(company, row))
    .filter((row) =>
      matches(body.status, row.status) && between(row.receivTime, body.receivTimeStart, body.receivTimeEnd) &&
      matches(body.projectId, row.projectId) && matches(body.rluserId, row.rluserId) && matches(body.relatedId, row.relatedId) &&
      matches(body.reciverType, row.reciverType))
  const found = search(rows, body.keyword, 'prepaidNo', 'relatedName', 'referNo', 'note')
  return page(newestFirst(found, 'createTime'), body, (row): PreReceiptRow => {
    // `createUser` carries the id of the creator, not a name.
    const { prepaidId, prepaidNo, status, skType, receivTime, relatedName, note, receivAmount, createrId } = row
    return {
      prepaidId, prepaidNo, status, skType, receivTime, relatedName, note, receivAmount, createUser: createrId,
      ...approval.nextApprover(call, row),
    }
  })
})
