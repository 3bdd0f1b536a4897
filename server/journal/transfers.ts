/*
 * Handles transfers between two accounts of the company, from the request through approval to
 * cancellation. Submitting only stores the transfer; the approval calls move, which books both
 * sides in the ledger. Cancelling removes the entries by the transfer id and then the row itself.
 * The journal reads the table directly and so lists a transfer before any money has moved.
 */
import {
  TRANSFER_DRAFT, TRANSFER_REJECTED, TRANSFER_WAITING, TRANSFERRED, type Transfer,
} from '../../src/kits/money/records'
import {
  approvable, at, attachments, book, cents, daysAgo, demoData, many, newId, nextNumber, now, perform, post,
  refuse, refuseWithoutAccess, reply, sameId, table, textOf, timeOf, unbook, withRole, type Company,
} from '../core'
import { accountOf, accounts, dayToMove, refuseClosed } from '../funds'
import { makeVouchers } from '../vouchers'

type Row = Omit<Transfer, 'verifierUser' | 'verifiers' | 'ccList'> & {
  /** The ids of its two journal rows, for the receiving and the paying account. */
  receivId: number
  paymentId: number
}

export const transfers = table<Row, 'transferId'>('transferId')

/** Books the transfer, and stores the day on which it counts, since the journal shows that day. */
function move(company: Company, row: Row) {
  const { transferId: documentId, inId, outId, amount, userId: employeeId } = row
  // The day may have to change between request and approval, so it is settled again here. Storing
  // it in applyTime keeps the journal and the ledger on the same date.
  const date = row.applyTime = dayToMove(company, row.applyTime)
  // The two entries add up to 0, so the total of the company stays the same. They share one
  // documentId, by which the cancellation finds both.
  for (const [accountId, part] of [[inId, amount], [outId, -amount]]) {
    book(company, { kind: 'transferred', amount: part, accountId, documentId, employeeId, date })
  }
}

const MAY_SEE = 'fs:biz:view'

const approval = approvable('fundTransfer', transfers, {
  number: 'billNo', title: 'reason', amount: 'amount', creator: 'userId', created: 'applyTime',
  status: { waiting: TRANSFER_WAITING, approved: TRANSFERRED, rejected: TRANSFER_REJECTED },
  // The only place where a transfer reaches the ledger, so a rejected one leaves the balances
  // alone.
  approved: (row, { company }) => move(company, row),
  readers: () => [MAY_SEE],
})

post('/api/fs/insertCaptransferAll', MAY_SEE, (call) => {
  const { company, user, body } = call
  const reason = textOf(body.reason) || refuse('请填写事由')
  // Text that is not a number becomes 0 and is refused together with negative amounts.
  const amount = cents(Number(body.amount) || 0)
  if (amount <= 0) refuse('调拨金额必须大于0')
  const [to, from] = [body.inId, body.outId].map((id) => accountOf(company, id))
  // Compares the account objects themselves, which relies on accountOf giving the same object for
  // the same id.
  if (to === from) refuse('调入方和调出方不能是同一账户')
  const applyTime = timeOf(body.applyTime) || now()
  refuseClosed(company, applyTime)
  // The account names and numbers are copied, so the transfer keeps them if an account is renamed
  // later. The two new ids serve as sfId of its journal rows.
  const row = transfers.add(company, {
    billNo: nextNumber(company, 'ZJDB'), status: TRANSFER_DRAFT, userId: user.id, applyTime, reason, amount,
    inId: to.bankId, inAccount: to.openingBank, inAccountBank: to.accountName, inAccountAccount: to.bankAccount,
    outId: from.bankId, outAccount: from.openingBank, outAccountBank: from.accountName, outAccountAccount: from.bankAccount,
    note: textOf(body.note), fjList: attachments(company, body.fjList), receivId: newId(), paymentId: newId(),
  })
  // The row must exist first, since the approval works on it and moves it on from draft.
  approval.submit(call, row, body.workflowInfo)
  return reply('提交成功！', row.transferId)
})

/** Finds a transfer by its id or by that of one of its journal rows. */
post('/api/fs/CaptransferDetail', (call) => {
  const { company, body } = call
  // The first id present wins, in this order. With none of them key is undefined, no row matches,
  // and the request is refused.
  const key = (['transferId', 'receivId', 'paymentId'] as const).find((one) => body[one])
  const row = transfers.of(company).find((one) => key && sameId(body[key], one[key])) ?? refuse('该调拨单不存在或已被取消')
  // The endpoint asks for no permission of its own, so access is decided here for the transfer
  // that was found.
  refuseWithoutAccess(call, row.transferId)
  return { ...row, ...approval.of(call, row) }
})

post('/api/fs/delCaptransferAll', 'fs:transfer:cancel', ({ company, body }) => {
  const row = transfers.get(company, body.transferId)
  makeVouchers(company)
  // Checked before anything is removed, so a refusal in a closed period leaves the transfer and
  // its entries in place.
  refuseClosed(company, row.applyTime)
  unbook(company, row.transferId)
  transfers.remove(company, row)
  return reply('取消成功！')
})

demoData((company) => {
  const [cashier = withRole(company, 'cjgly')[0]] = withRole(company, 'cnry')
  const [main, second, cash] = accounts.of(company)
  const reasons = ['补充备用金', '归集货款', '支付工资前调款']
  // Places the transfers 15 days apart, from 120 days ago for index 0 to today for index 8.
  many(9, (index) => at(daysAgo(120 - index * 15), () => {
    // Every third transfer, starting with index 0, fills the cash account from the main one; the
    // others go from the second account to the main one. Index 4 moves 12,000 + 2,000 = 14,000.
    const [inId, outId, amount] = index % 3 ? [main.bankId, second.bankId, 12_000] : [cash.bankId, main.bankId, 3_000]
    const transferId = perform(company, cashier, '/api/fs/insertCaptransferAll', {
      inId, outId, amount: amount + index * 500, reason: reasons[index % 3],
    })
    const row = transfers.get(company, transferId)
    // The first seven are approved and the eighth is rejected, which leaves the last one waiting.
    if (index < 7) approval.agree(company, row)
    if (index === 7) approval.reject(company, row, '本月货款尚未到账')
  }))
})
