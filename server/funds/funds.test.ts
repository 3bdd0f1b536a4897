/*
 * Tests bank accounts and accounting periods mainly through the requests that the client sends.
 * Ledger entries and the check for closed months have no request here, so the tests call `book`
 * and `refuseClosed` directly. The steps within a test build on each other: an account is created,
 * used and changed, and a month is closed and then opened again.
 */
import dayjs from 'dayjs'
import { expect, test } from 'vitest'
import { book, now, period } from '../core'
import { answer } from '../core/operations'
import { companyOf } from '../core/people'
import { signIn } from '../testing'
import { refuseClosed } from './index'

test('the balance of an account is calculated from its opening balance and the ledger, not taken from the form', async () => {
  const ask = await signIn('13800000001')
  const company = companyOf(ask.user.orgId)!
  const { data: { list: [subject] } } = await ask('/api/sys/acountd', { page: 1, rows: 15, status: 0, arange: '银行' })
  const form = { accountName: '测试账户', openingBank: '杭州银行', initAmount: '100.1', acId: subject.id }
  expect(await ask('/api/sys/sysBankService', { ...form, acId: undefined })).toMatchObject({ message: '请填写完整！' })
  const { data: bankId } = await ask('/api/sys/sysBankService', form)
  expect(await ask('/api/sys/sysBankService', form)).toMatchObject({ message: '已有同名的银行账户' })
  // Loaded before any booking, so its `amount` of 100.1 is out of date when the form is sent back
  // below.
  const { data: former } = await ask('/api/sys/selectSBS', { bankId })
  expect(former).toMatchObject({ amount: 100.1, code: subject.code, didName: '不限', status: 0 })

  const money = { accountId: bankId, date: now() }
  book(company, { ...money, kind: 'received', amount: 50.2 })
  book(company, { ...money, kind: 'paid', amount: 20 })
  // The refused entry must not stay in the ledger, or the final balance would be infinite.
  expect(() => book(company, { ...money, kind: 'received', amount: Infinity })).toThrow('金额不正确')
  // A transfer carries its own sign, while `paid` is booked as a positive amount and subtracted.
  book(company, { ...money, kind: 'transferred', amount: -30 })
  await ask('/api/sys/updateSBS', { ...former, initAmount: 200.1 })
  // 200.1 + 50.2 - 20 - 30 = 200.3: the new opening balance counts, and the old `amount` in the
  // form is ignored.
  expect((await ask('/api/sys/selectSBS', { bankId })).data.amount).toBe(200.3)
  const cashier = await signIn('13800000007')
  // This user may edit accounts and so gets the opening balance, but the role is not among those
  // that see balances.
  expect((await cashier('/api/sys/selectSBS', { bankId })).data).toMatchObject({ initAmount: 200.1, amount: null })
  const remove = { sourceTable: 'sys_bank', value: bankId }
  expect((await ask('/api/sys/delData', remove)).message).toContain('使用')
})

test('an amount that is too large is refused, but not a text that looks like one', async () => {
  const ask = await signIn('13800000001')
  const { data: { list: [{ id: acId }] } } = await ask('/api/sys/acountd', { page: 1, rows: 15, status: 0, arange: '银行' })
  const { token, orgId } = ask.user
  // Calls `answer` directly, so that an infinite number arrives as it is; `JSON.stringify` would
  // turn it into null.
  const save = (path: string, fields: object) =>
    answer('POST', `/api/sys/${path}`, { token, accountName: '1e400', openingBank: '1e400', acId, ...fields }, orgId)
  const refusal = { status: 500, message: '数字过大，请检查金额和数量' }
  // Covers a text that converts to Infinity and a number that is already -Infinity after parsing.
  for (const initAmount of ['1e400', JSON.parse('-1e400')]) expect(save('sysBankService', { initAmount })).toMatchObject(refusal)
  // Account names are unique, so this also shows that the refused attempts stored no account.
  const { data: bankId } = save('sysBankService', { initAmount: 7 })
  expect(save('updateSBS', { bankId, initAmount: '1e400' })).toMatchObject(refusal)
  expect((await ask('/api/sys/selectSBS', { bankId })).data).toMatchObject({ accountName: '1e400', initAmount: 7 })
})

test('documents in a closed month are refused until it is opened again', async () => {
  const ask = await signIn('13800000001')
  const company = companyOf(ask.user.orgId)!
  const open = async () => (await ask('/api/sys/getacccoutp')).data.map((one: { period: string }) => one.period)
  const { data: { list } } = await ask('/api/sys/getAccountingPeriod', { keyword: dayjs().year() })
  const current = list[list.length - 1]
  // Both lists end with the current month, which the steps below rely on.
  expect([current.period, (await open()).pop()]).toEqual([period(), period()])

  await ask('/api/sys/updateAccountingPeriod', { periodId: current.periodId, status: 1 })
  expect(await open()).not.toContain(period())
  expect(() => refuseClosed(company, now())).toThrow(`请联系系统管理员打开${now().slice(0, 7)}会计期`)
  await ask('/api/sys/updateAccountingPeriod', { periodId: current.periodId, status: 0 })
  expect(() => refuseClosed(company, now())).not.toThrow()
  // Dates before the company's first month have the status of that month, which is closed.
  expect(() => refuseClosed(company, '2001-01-01')).toThrow('2001-01')
  // Sends the period as it was loaded, so only the missing permission can cause the refusal.
  expect(await (await signIn('13800000003'))('/api/sys/updateAccountingPeriod', current)).toMatchObject({ message: '您无此权限' })
})
