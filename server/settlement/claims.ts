/*
 * Lists bank entries and claims them by creating receipts. Whether an entry is claimed is not
 * stored: `shown` looks for a receipt with the same `bjournalId`, so the receipt made by the claim
 * route is what changes the status. The list route and `unclaimedEntries` both read entries
 * through `shown`.
 */
import { CLAIMED, UNCLAIMED, type BankEntry } from '../../src/settlement/records'
import {
  between, matches, newestFirst, optionOn, page, post, refuse, reply, search, sum, table, type Body, type Company,
} from '../core'
import { accounts } from '../funds'
import { kindOfItem, payerOf, receipts, receive } from './receipts'

/**
 * Both omitted fields are worked out on reading, so they can't go stale.
 */
type Row = Omit<BankEntry, 'status' | 'companyAccountname'>

export const bankEntries = table<Row, 'bjournalId'>('bjournalId')

/** A bank entry is claimed if there is a receipt for it. */
const shown = (company: Company) => (row: Row): BankEntry & { projectId?: number } => {
  const receipt = receipts.of(company).find(({ bjournalId }) => bjournalId === row.bjournalId)
  return {
    ...row, status: receipt ? CLAIMED : UNCLAIMED, projectId: receipt?.projectId,
    companyAccountname: accounts.find(company, row.companyBankid)?.accountName ?? '',
  }
}

const WITH_PAYER = 1
/** Removes the payer's name, so that the list neither shows nor finds it. Keeps it if the company has enabled `WITH_PAYER`. */
const toClaim = (company: Company) => <Entry extends BankEntry>(row: Entry) =>
  (optionOn(company, WITH_PAYER) ? row : { ...row, relatedAccountname: '' })

post('/api/fs/getrllist', 'fs:receive:view', ({ company, body }) => {
  // `toClaim` must run before `search`, or a keyword would still find a hidden payer. A
  // `projectId` of -2 asks for entries without a project, which includes the unclaimed ones.
  const rows = bankEntries.of(company).map(shown(company)).map(toClaim(company)).filter((row) =>
    matches(body.status, row.status) && between(row.journalTime, body.jsDate, body.jeDate) &&
    between(row.inoutAmount, body.samount, body.eamount) &&
    (Number(body.projectId) === -2 ? !row.projectId : matches(body.projectId, row.projectId)))
  return page(newestFirst(search(rows, body.keyword, 'relatedAccountname', 'referNo'), 'journalTime'), body)
})

/** Claims a bank entry: creates a receipt with the payer and the write-offs. */
post('/api/fs/rl', ['fs:receive:add', 'fs:receive:view'], (call) => {
  const { company, body } = call
  const { bjournalId, inoutAmount, companyBankid: bankId, referNo, journalTime } = bankEntries.get(company, body.bjournalId)
  // Keeps one bank entry from being booked as two receipts.
  if (receipts.of(company).some((one) => one.bjournalId === bjournalId)) refuse('该笔收款已被认领')
  const items: Body[] = body.list ?? []
  const wanted = items.map((item) => ({ ...kindOfItem(item), amount: Number(item.writeoffAmount) || 0 }))
  if (!wanted.length) refuse('请选择核销对象')
  // Less than the full amount is allowed: 600 and 300 pass for an entry of 1,000.
  if (sum(wanted, ({ amount }) => amount) > inoutAmount) refuse('核销金额不能大于收款金额')
  // The entry's bank, reference and time come after `body`, so the client can't replace them.
  const fields = { ...body, bankId, referNo, receivTime: journalTime }
  receive(call, fields, payerOf(company, body), inoutAmount, wanted, { bjournalId })
  return reply('提交成功')
})

export const unclaimedEntries = (company: Company) =>
  bankEntries.of(company).map(shown(company)).filter(({ status }) => status === UNCLAIMED)
