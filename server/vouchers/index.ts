/** Accounting vouchers: those made from the ledger entries of documents, and those written by accountants. */
import { BY_HAND, POSTED, TO_POST, type Voucher, type VoucherRow } from '../../src/kits/vouchers/records'
import {
  between, docKindOf, isPeriod, matches, nameOf, newestFirst, page, post, refuse, refuseWithoutAccess, reply, search, sum,
  type Call, type Company,
} from '../core'
import { departments, membership } from '../core/people'
import { accounts, subjects } from '../funds'
import { partners } from '../masterdata'
import { projects } from '../projects'
import { contracts, typeName } from '../sales'
import type { Line } from './lines'
import { renumber, vouchers, vouchersOf } from './vouchers'
import './demo'

export { makeVouchers } from './vouchers'

type Row = ReturnType<typeof vouchersOf>[number]

/**
 * Takes the lines, the document id and the accounting date out of the row and adds both totals,
 * which are not stored but summed from the lines on each call.
 */
function listed({ lines, ownerId, documentId: _document, day: _day, ...row }: Row): VoucherRow {
  return {
    ...row, ownerName: nameOf(ownerId), jfAmount: sum(lines, ({ debitAmount }) => debitAmount),
    dfAmount: sum(lines, ({ creditAmount }) => creditAmount),
  }
}

/** The vouchers of a document, for its detail screen. */
export const voucherRows = (company: Company, documentId: number) => vouchersOf(company, documentId).map(listed)

/**
 * Both lines of a ledger entry share the same `about`, so the expense type is shown on the debit
 * line only. Anything that cannot be found becomes an empty text.
 */
function shown(company: Company, { code, debitAmount, creditAmount, about }: Line) {
  const contract = contracts.find(company, about.contractId)
  return {
    code, debitAmount, creditAmount,
    codeDescription: subjects.of(company).find((subject) => subject.code === code)?.name ?? '',
    deptName: departments.find(company, membership(company, about.employeeId)?.deptId)?.deptName ?? '',
    userName: nameOf(about.employeeId),
    relatedName: partners.find(company, about.partnerId)?.relatedName ?? '',
    typeName: contract ? typeName(company, contract) : '',
    serviceName: '',
    etypeName: about.kind === 'expense' && debitAmount ? (about.type ?? '') : '',
    sellsOrderNo: contract?.sellsOrderNo ?? '',
    projectName: projects.find(company, about.projectId)?.projectName ?? '',
    bankAccount: accounts.find(company, about.accountId)?.accountName ?? '',
  }
}

post('/api/aa/getAaJournalList', 'aa:aa:view', ({ company, body }) => {
  // `vouchersOf` first makes the vouchers for new ledger entries, so the list is complete without
  // a separate booking step.
  const rows = vouchersOf(company).filter((row) =>
    matches(body.eventsId, row.eventsId) && matches(body.billType, row.billType) && matches(body.preiod, row.preiod) &&
    matches(body.userId, row.ownerId) && between(row.createTime, body.sDate, body.eDate))
  const found = newestFirst(search(rows, body.keyword, 'voucherNo', 'billNo'), 'createTime').map(listed)
  // The amount range is applied after `listed`, which computes `jfAmount`, and before paging, so
  // that pages are cut from matching rows only.
  return { list: page(found.filter(({ jfAmount }) => between(jfAmount, body.samount, body.eamount)), body) }
})

/** Without the permission for vouchers, users can still read those of documents that they may see. */
function readsVoucher(call: Call) {
  const { documentId } = vouchers.get(call.company, call.body.voucherId)
  if (call.can('aa:aa:view')) return
  // Handwritten vouchers have no document whose access could be checked, so they need the
  // permission.
  if (!documentId || !docKindOf(documentId)) refuse('您无此权限')
  refuseWithoutAccess(call, documentId)
}

post('/api/aa/getAaJournalAndDetailList', readsVoucher, ({ company, body }): Voucher => {
  const voucher = vouchers.get(company, body.voucherId)
  const row = listed(voucher)
  return {
    ...row, debitAmount: row.jfAmount, creditAmount: row.dfAmount, ajdList: voucher.lines.map((line) => shown(company, line)),
  }
})

const POST = 1

post('/api/aa/updateZzJournal', 'aa:aa:modify', ({ company, body }) => {
  const posting = Number(body.status) === POST
  // Accepts a single id as well as an array: both 7 and [7] become [7].
  const rows = [body.idList ?? []].flat().map((id) => vouchers.get(company, id))
  if (!rows.length) refuse('请选择凭证')
  for (const row of rows) {
    if (row.billType !== BY_HAND) refuse('只有转账凭证可以过账和反过账')
    // Posting needs a voucher that is still to post, and taking back needs a posted one. Any
    // `status` other than 1 in the request means taking back.
    if (row.status !== (posting ? TO_POST : POSTED)) refuse(posting ? '该凭证已过账' : '该凭证尚未过账')
    row.status = posting ? POSTED : TO_POST
  }
  return reply(posting ? '过账成功！' : '反过账成功！')
})

post('/api/aa/deleteZzJournal', 'aa:aa:delete', ({ company, body }) => {
  const row = vouchers.get(company, body.voucherId)
  // A deleted voucher of a document does not come back, because `makeVouchers` looks only at
  // entries after the last one it has covered.
  if (row.status !== TO_POST) refuse('只能删除待过账的凭证')
  vouchers.remove(company, row)
  return reply('删除成功！')
})

post('/api/public/manualSortCode', 'aa:aa:sort', ({ company, body }) => {
  if (!isPeriod(body.period)) refuse('请选择期间')
  // Called for its effect: entries still without vouchers get them now, so that they take part in
  // the renumbering instead of being appended after it.
  vouchersOf(company)
  return reply(`${body.period}的${renumber(company, body.period)}张凭证已重新编号`)
})
