/*
 * Checks the boards and favourites through signed-in requests, and reads or adds ledger entries
 * directly through the core functions. The first two tests book entries into the company's ledger
 * and compare the boards' answers with amounts worked out here. The other two compare endpoints
 * with each other or check refusals. Nothing here removes the booked entries, so balances are
 * compared as differences or recomputed from the ledger.
 */
import { expect, test } from 'vitest'
import { ON_HOLD, PARTLY_PAID, PURCHASE, UNPAID } from '../../src/expense/records'
import { SALES } from '../../src/kits/contract/records'
import { isOneOf } from '../../src/shell/status'
import { book, cents, debts, now, period, settled, sum } from '../core'
import { companyOf } from '../core/people'
import { reports } from '../expense'
import { signIn } from '../testing'

test('ledger entries change the figures of their month', async () => {
  const ask = await signIn('13800000001')
  const company = companyOf(ask.user.orgId)!
  const board = async () => {
    const [{ data: brief }, { data: sales }, { data: flow }] = await Promise.all([
      ask('/api/index/getCompanyNewsletter', { period: period() }),
      ask('/api/index/getSalesBoard', { period: period() }),
      ask('/api/index/getFlowBoard', { period: period(), type: 1 }),
    ])
    // A user outside the ranking gives index -1, which reads as undefined and then counts as 0.
    const rank = sales.rankingVO.salesNameList.indexOf('沈嘉禾')
    return {
      balance: brief.amountBalance, open: brief.receivableBalance, overdue: flow.overdueAmount,
      own: sales.rankingVO.receiveAmountList[rank] ?? 0,
    }
  }
  const before = await board()

  const contract = { contractId: 1, employeeId: ask.user.id, date: now() }
  // The received amount settles document -1, the first receivable: 900,000 - 700,000.25 leaves
  // 199,999.75, overdue since 2020. The 50 due in 2999 is open but not overdue, so the open amount
  // grows by 200,049.75.
  book(company, { ...contract, kind: 'receivable', amount: 900_000, dueDate: '2020-01-01', documentId: -1 })
  book(company, { ...contract, kind: 'received', amount: 700_000.25, settles: -1 })
  book(company, { ...contract, kind: 'receivable', amount: 50, dueDate: '2999-12-31' })
  const after = await board()

  expect(after.balance - before.balance).toBeCloseTo(700_000.25)
  expect(after.open - before.open).toBeCloseTo(200_049.75)
  expect(after.overdue - before.overdue).toBeCloseTo(199_999.75)
  // Unlike the others this is an absolute figure, so it holds only while the user has no other
  // receipts this month.
  expect(after.own).toBe(700_000.25)
})

test('payables are the open amounts of purchase settlements, of which only those past their due date are overdue', async () => {
  const ask = await signIn('13800000001')
  const company = companyOf(ask.user.orgId)!
  // Settlements on hold and amounts with a pending payment are still open.
  const owed = reports.of(company).filter(({ erType, status }) =>
    erType === PURCHASE && isOneOf(status, UNPAID, PARTLY_PAID, ON_HOLD))
  const ahead = debts(company, 'lent').filter(({ books }) => books.kind === 'paid')
  // Both lists must have content: the open reports make up the expected sum, and the `ahead` debts
  // must exist to show that the board leaves them out.
  expect([owed.length, ahead.length]).not.toContain(0)
  book(company, { kind: 'payable', amount: 50, dueDate: '2999-12-31', date: now() })
  const { data } = await ask('/api/index/getFlowBoard', { period: period(), type: 2 })
  expect(data.amount).toBe(cents(50 + sum(owed, (report) => report.amount - settled(company, report.erId, 'pay'))))
  expect(data.overdueAmount).toBeLessThan(data.amount)
})

test('Home and the contract list show the same unsettled amount, even if some contracts ended early', async () => {
  const ask = await signIn('13800000001')
  const total = async (status = '') => (await ask('/api/sys/getSellsOrderTotal', { docType: SALES, status })).data
  const ended = await total('7')
  expect(ended.newSigning).toBeGreaterThan(ended.settled)
  const { data } = await ask('/api/index/getFlowBoard', { period: period(), type: 1 })
  expect((await total()).unSettled).toBe(data.pendingAmount)
})

test('boards need a permission, and invalid favourites are refused', async () => {
  const ask = await signIn('13800000003')
  expect(await ask('/api/index/getProfitBoard', { period: period() })).toMatchObject({ message: '您无此权限' })
  expect(await ask('/api/index/getFlowBoard', { period: period(), type: 2 })).toMatchObject({ status: 500 })

  const favourites = async () => (await ask('/api/index/getMySysFavorite')).data.map(({ pid }: { pid: number }) => pid)
  expect((await ask('/api/index/updateSysFavorite', { ids: [50, 1] })).status).toBe(200)
  expect(await favourites()).toEqual([50, 1])
  // Entry 80 belongs to the fixed group and an empty list is too short, so both requests fail
  // before the stored favourites change.
  expect((await ask('/api/index/updateSysFavorite', { ids: [80] })).status).toBe(500)
  expect((await ask('/api/index/updateSysFavorite', { ids: [] })).status).toBe(500)
  expect(await favourites()).toEqual([50, 1])
})
