/*
 * Tests the voucher operations from the outside, by sending requests as a signed-in demo user. The
 * tests work on the demo data and change it: they post, delete and renumber vouchers and book a
 * receipt. Vouchers appear when the list is requested, so no test has to trigger their creation.
 */
import dayjs from 'dayjs'
import { expect, test } from 'vitest'
import { EMPLOYEE } from '../../src/components/pick/records'
import { ReceiptKind } from '../../src/kits/money/records'
import { BY_HAND, documentKinds, TO_POST, type Voucher, type VoucherRow } from '../../src/kits/vouchers/records'
import { period, sum } from '../core'
import { signIn } from '../testing'

test('every voucher balances, has a known kind of document, and can be found by the document number', async () => {
  const ask = await signIn('13800000002')
  // The page is large so that the checks below cover the whole list and not just its first part.
  const { data } = await ask<{ list: { list: VoucherRow[] } }>('/api/aa/getAaJournalList', { page: 1, rows: 5000, cjsj: 0 })
  const rows = data.list.list
  expect(rows.filter(({ billType }) => !documentKinds[billType])).toEqual([])
  // Comparing with an empty array shows the offending rows on failure. A voucher with two zero
  // totals counts as wrong too.
  expect(rows.filter(({ jfAmount, dfAmount }) => jfAmount !== dfAmount || !jfAmount)).toEqual([])
  expect(new Set(rows.map(({ voucherNo }) => voucherNo)).size).toBe(rows.length)

  const invoice = rows.find(({ billType }) => billType === 4)!
  expect((await ask('/api/aa/getAaJournalList', { keyword: invoice.billNo })).data.list.total).toBe(1)
  const { data: voucher } = await ask<Voucher>('/api/aa/getAaJournalAndDetailList', { voucherId: invoice.voucherId })
  // An outgoing invoice debits subject 2203, and for a positive amount the debit line comes first.
  expect(voucher.ajdList[0]).toMatchObject({ codeDescription: '预收账款', relatedName: expect.stringContaining('公司') })
  expect(sum(voucher.ajdList, ({ creditAmount }) => creditAmount)).toBe(voucher.creditAmount)
})

test('only manual vouchers can be posted, posted ones cannot be deleted, and a period is numbered without gaps', async () => {
  const ask = await signIn('13800000002')
  const list = async (query: object) => (await ask('/api/aa/getAaJournalList', query)).data.list.list as VoucherRow[]
  // Relies on the demo vouchers of the latest months, which are left unposted.
  const open = (await list({ billType: BY_HAND })).filter(({ status }) => status === TO_POST)
  const [{ voucherId, preiod }] = open
  const post = (status: number, id = voucherId) => ask('/api/aa/updateZzJournal', { idList: [id], status })
  const remove = async () => (await ask('/api/aa/deleteZzJournal', { voucherId })).status
  const [made] = (await list({ preiod })).filter(({ billType, status }) => billType !== BY_HAND && status === TO_POST)
  expect((await post(1, made.voucherId)).message).toBe('只有转账凭证可以过账和反过账')
  // The calls run in this order: post, post again (refused), delete while posted (refused), take
  // back, delete.
  expect([(await post(1)).status, (await post(1)).status, await remove(), (await post(2)).status, await remove()])
    .toEqual([200, 500, 500, 200, 200])

  await ask('/api/public/manualSortCode', { period: preiod })
  // The last four characters are the count within the period, so a number ending in -0012 gives
  // 12.
  const numbers = (await list({ preiod })).map(({ voucherNo }) => Number(voucherNo.slice(-4))).sort((a, b) => a - b)
  expect(numbers).toEqual(numbers.map((_, index) => index + 1))
})

test('a receipt that is cancelled before its voucher was made still gets both vouchers with its number', async () => {
  const ask = await signIn('13800000002')
  const [{ bankId }] = (await ask('/api/sys/selectSBS', {})).data.list
  // A date in the previous month makes the period of the receipt differ from that of the booking.
  const receivTime = dayjs().subtract(1, 'month').format('YYYY-MM-DD')
  const { data: receivId } = await ask('/api/fs/insertFsReceiptsAllAndDetail', {
    bankId, receivAmount: 9, skType: ReceiptKind.DEPOSIT, reciverType: EMPLOYEE, relatedId: ask.user.id, receivTime,
  })
  const { data: { orderNo: keyword } } = await ask('/api/fs/fsonereceipt', { receivId })
  await ask('/api/fs/cancelFsReceiptsAll', { receivId })
  const rows = (await ask('/api/aa/getAaJournalList', { keyword })).data.list.list as VoucherRow[]
  // Newest first: event 9 is the cancellation and event 7 the receipt, both under bill type 5.
  expect(rows.map(({ billType, eventsId }) => [billType, eventsId])).toEqual([[5, 9], [5, 7]])
  // The period is that of the receipt, `createTime` is the time of the booking.
  for (const { preiod, createTime } of rows) {
    // A difference of 0 means that the booking is less than a minute old.
    expect([preiod, dayjs().diff(createTime, 'minute')]).toEqual([period(receivTime), 0])
  }
})
