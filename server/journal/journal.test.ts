/*
 * Checks that the journal, the account balances and the accounting periods agree while receipts
 * and transfers are made, approved and cancelled. A cashier enters the money and a finance user
 * approves, reads and cancels. Balances are compared with a snapshot taken before the change, so
 * the tests do not depend on the amounts in the existing data, and each change is undone at the
 * end of its test.
 */
import { beforeAll, expect, test } from 'vitest'
import { PARTNER } from '../../src/components/pick/records'
import { CLOSED, OPEN, PAYMENT, type AccountingPeriod, type CompanyAccount, type JournalEntry } from '../../src/funds/records'
import { FOR_SALES, type Transfer } from '../../src/kits/money/records'
import { cents, daysAgo, now, period, sum } from '../core'
import { companyOf } from '../core/people'
import { held } from '../funds'
import { partners } from '../masterdata'
import { categories } from '../settlement/receipts'
import { signIn } from '../testing'

let cashier: Awaited<ReturnType<typeof signIn>>
let finance: typeof cashier
beforeAll(async () => {
  ;[cashier, finance] = await Promise.all(['13800000007', '13800000002'].map(signIn))
})

const accounts = async () => (await finance('/api/sys/selectSBS', { rows: 50 })).data.list as CompanyAccount[]
const journal = async (query: object = {}) =>
  (await finance('/api/fs/getEnterpriseBill', { page: 1, rows: 0, ...query })).data.list as JournalEntry[]

test('the journal rows of an account add up to its balance', async () => {
  for (const { accountName, initAmount, amount } of await accounts()) {
    // Transfers that are waiting or rejected carry a bracketed note in lx. They are listed in the
    // journal but have moved no money.
    const rows = (await journal({ accountName })).filter(({ lx }) => !lx.includes('（'))
    // Payments are listed with positive amounts and must be subtracted, while the paying side of a
    // transfer is already negative.
    const moved = sum(rows, ({ sfType, sfAcount }) => (sfType === PAYMENT ? -sfAcount : sfAcount))
    expect([accountName, cents(initAmount + moved)]).toEqual([accountName, amount])
  }
})

test('a transfer moves money once it is approved, and back when it is cancelled', async () => {
  const [main, second] = await accounts()
  const body = { reason: '测试调拨', amount: 100.5, inId: second.bankId, outId: main.bankId }
  const send = (fields: object) => cashier<number>('/api/fs/insertCaptransferAll', { ...body, ...fields })
  expect((await send({ inId: main.bankId })).message).toBe('调入方和调出方不能是同一账户')
  expect((await send({ amount: -1 })).message).toBe('调拨金额必须大于0')

  // Compares with the balances read at the start of the test, by position, so the order of the
  // accounts must not change in between.
  const moved = async () => (await accounts()).slice(0, 2).map(({ amount }, at) => cents(amount - [main, second][at].amount))
  const { data: transferId } = await send({})
  expect(await moved()).toEqual([0, 0])
  // Sorting by amount puts the paying row first, as -100.5 comes before 100.5.
  const [paying, receiving] = (await journal({ keyword: '测试调拨' })).sort((a, b) => a.sfAcount - b.sfAcount)
  expect([paying.sfAcount, receiving.sfAcount]).toEqual([-100.5, 100.5])
  // The sfId of a journal row is enough to find its transfer. Here it is the paymentId.
  const { data } = await finance<Transfer>('/api/fs/CaptransferDetail', { paymentId: paying.sfId })
  expect(data).toMatchObject({ transferId, inAccountBank: second.accountName })
  await finance('/api/sys/modifyStatus', { wfvtId: data.verifierUser!.wfvtId, status: 1 })
  expect(await moved()).toEqual([-100.5, 100.5])
  // Cancelling an approved transfer restores both balances and removes both of its rows.
  await finance('/api/fs/delCaptransferAll', { transferId })
  expect([await moved(), await journal({ keyword: '测试调拨' })]).toEqual([[0, 0], []])
})

test('later write-offs do not change past balances, and a receipt can be cancelled while its month is open', async () => {
  const company = companyOf(cashier.user.orgId)!
  const [{ bankId }] = await accounts()
  const came = daysAgo(70)
  // The days lie before, on and after the write-off, so a change that leaks into the past or the
  // future shows up.
  const days = [came, daysAgo(35), now()]
  const balances = () => days.map((day) => held(company, day))
  const before = balances()
  const [{ relatedId }] = partners.of(company)
  const receipt = { bankId, receivTime: came, receivAmount: 90, reciverType: PARTNER, relatedId, skType: FOR_SALES }
  const { data: receivId } = await finance('/api/fs/insertFsReceiptsAllAndDetail', receipt)
  // The money came on the first of the three days, so all three balances rise by 90.
  const during = before.map((amount) => cents(amount + 90))
  expect(balances()).toEqual(during)

  const [{ categoryId: receivableId, categoryType: isRecaiv }] = categories.of(company)
  // Saves the same receipt again with a new list of write-offs. Calling it without arguments sends
  // an empty list, which removes them.
  const save = (...list: object[]) => finance('/api/fs/insertFsReceiptsAllAndDetail', { ...receipt, receivId, list })
  const item = { receivableId, isRecaiv, writeoffAmount: 50, writeoffDate: days[1] }
  expect((await save({ ...item, writeoffDate: daysAgo(300) })).message).toContain('会计期')
  await save(item)
  const rows = (await journal({ sDate: came, eDate: came })).filter(({ sfId }) => sfId === receivId)
  // Writing off 50 of the 90 may split the receipt in the ledger, but the journal must still show
  // one row.
  expect([balances(), rows.length]).toEqual([during, 1])
  await save()
  expect(balances()).toEqual(during)

  // The keyword narrows the list to a year, and the filter then picks the month in which the money
  // came.
  const [{ periodId }] = (await finance('/api/sys/getAccountingPeriod', { keyword: came.slice(0, 4) })).data.list
    .filter((one: AccountingPeriod) => one.period === period(came))
  const admin = await signIn('13800000001')
  const cancel = () => finance('/api/fs/cancelFsReceiptsAll', { receivId })
  await admin('/api/sys/updateAccountingPeriod', { periodId, status: CLOSED })
  expect((await cancel()).message).toContain('会计期')
  await admin('/api/sys/updateAccountingPeriod', { periodId, status: OPEN })
  // The elements are evaluated in order, so the balances are read after the cancellation has
  // finished.
  expect([(await cancel()).status, balances()]).toEqual([200, before])
})

test('a transfer is hidden from users who are not involved and may not see the journal', async () => {
  // Needs at least one transfer in the existing data; the first one was not made by this seller.
  const [{ transferId }] = await journal({ sfType: 3 })
  const seller = await signIn('13800000003')
  expect((await seller('/api/fs/CaptransferDetail', { transferId })).message).toBe('您无此权限')
})
