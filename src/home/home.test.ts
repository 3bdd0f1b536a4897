/*
 * Tests the calculations, menus, cache and loading of Home without mounting a component. Tests
 * that depend on the user sign one in with `applySession`, which replaces the previous session,
 * and then read the result through the same functions that the screens can use. The tests of
 * `useBoard` run it in an effect scope and hold its requests open, so that they decide when, and
 * in which order, answers arrive.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope, nextTick, ref, shallowRef } from 'vue'
import { inLines, plot, wholeMoney } from '@/components/chart/options'
import type { Envelope } from '@/shell/http'
import type { Need } from '@/shell/rightsTable'
import { applySession, signOut, type LoginUser } from '@/shell/session'
import { monthRange } from './api'
import { useBoard } from './board'
import { cache, cached } from './cache'
import { monthName, spendingSlices } from './charts'
import { fundMonths, fundState, keptRatio } from './funds'
import { shownGroups } from './menu'
import { shownReports } from './reportMenu'
import { wordsOf } from './serverNotice'

/**
 * Without overrides this user has no permissions, no stock module and no access to finance
 * reports, so a test names just what it needs.
 */
const user = (fields: Partial<LoginUser> = {}): LoginUser => ({
  id: 5, token: 'one', orgId: 9, realName: '甲', roleName: 'xsry', permissions: [], customOptions: [], ...fields,
})
/**
 * With this among the custom options, `stockOn()` is true.
 */
const stock = [{ type: 100, action: 0 }]

// The session is shared by all tests here, so each one has to start signed out.
beforeEach(signOut)

// The rows sit on the limits: 600 / 50 is exactly 12 months and still a warning, while 601 / 50 is
// rounded up to 13, which is safe and moves to the mark 18. Equal inflow and outflow last for
// ever, so no mark is found and 24 is used.
test.each([
  { balance: 0, lr: 9, lc: 0, months: 0, state: '危险' },
  { balance: 100, lr: 50, lc: 50, months: 24, state: '安全' },
  { balance: 100, lr: 0, lc: 50, months: 6, state: '危险' },
  { balance: 600, lr: 0, lc: 50, months: 12, state: '预警' },
  { balance: 0.6, lr: 0, lc: 0.1, months: 6, state: '危险' },
  { balance: 601, lr: 0, lc: 50, months: 18, state: '安全' },
  { balance: 1000, lr: 0, lc: 50, months: 24, state: '安全' },
])('a balance of $balance with inflow $lr and outflow $lc lasts $months months: $state', ({ months, state, ...funds }) => {
  expect([fundMonths(funds), fundState(funds).text]).toEqual([months, state])
})

test('the funds gauge shows the unspent percentage of the inflow', () => {
  // For 100.9 and 0.5 the 100.40 left and the inflow are both cut to 100 yuan, which gives 100
  // percent. An inflow of 0.5 is below one yuan and gives 0 instead of a division by zero.
  const ratios = [[200, 50], [50, 200], [100.9, 0.5], [0.5, 0.2]].map(([lr, lc]) => keptRatio({ lr, lc }))
  expect(ratios).toEqual([75, 0, 100, 0])
})

test('requests cover the whole month, and charts abbreviate months and amounts', () => {
  // Months of a `Date` count from 0, so this is February, in a leap year.
  expect(monthRange(new Date(2024, 1, 1))).toEqual({ sDate: '2024-02-01 00:00:00', eDate: '2024-02-29 23:59:59' })
  expect(['21年03月', '21年10月', '21年11月'].map(monthName)).toEqual(['3月', '10月', '11月'])
  expect([2500, 9999, 12345, -25000].map(wholeMoney)).toEqual(['2,500', '1万', '1万', '-2万'])
})

test('chart labels wrap between words, never within a number', () => {
  expect(['26年08月', '业务招待费', '欧阳明远', '何婉清'].map(inLines)).toEqual(['26年\n08月', '业务\n招待费', '欧阳\n明远', '何婉清'])

  // Takes the formatter out of the finished chart options, because how a label wraps there also
  // depends on the number of categories.
  const labelOf = (categories: string[]) => {
    const { xAxis } = plot({ categories, series: [] }) as { xAxis: { axisLabel: { formatter: typeof inLines } } }
    return xAxis.axisLabel.formatter('何婉清')
  }
  // A single category leaves room for the whole name; with 99 it has to break after the first
  // character.
  expect([labelOf(['何婉清']), labelOf(Array(99).fill('何婉清'))]).toEqual(['何婉清', '何\n婉清'])
})

test('the spending chart has five named types and one slice for all others', () => {
  // The last two amounts become 10 and 20 cents, so the rest is exactly 0.3. Adding them as
  // floating-point numbers would give 0.30000000000000004.
  const typeAmountList = [7, 6, 5, 4, 3, 0.1, 0.2]
  const slices = spendingSlices({ typeList: ['a', 'b', 'c', 'd', 'e', 'f', 'g'], typeAmountList })
  expect(slices.map(({ name, value }) => `${name} ${value}`)).toEqual(['a 7', 'b 6', 'c 5', 'd 4', 'e 3', '其他 0.3'])
  expect(spendingSlices({ typeAmountList: [] })).toEqual([])
})

test('the report menu depends on role, permissions and the stock module', () => {
  const titles = () => shownReports().map(({ title, content }) => `${title} ${content.length}`)
  // Both reports on balances share one permission, hence 2. The stock report is permitted too, but
  // its group stays hidden while the stock module is off.
  applySession(user({ permissions: ['rpt:daily:bal:view', 'rpt:wh:detail:view'] }))
  expect(titles()).toEqual(['往来报表 2'])
  // This role opens the general ledger, whose eight reports need no permission of their own.
  applySession(user({ permissions: ['rpt:wh:detail:view'], roleName: 'cwry', customOptions: stock }))
  expect(titles()).toEqual(['出入库及生产统计表 1', '总账报表 8'])
  applySession(user())
  expect(titles()).toEqual([])
})

test('the menu hides entries without permission, and groups that are empty then', () => {
  const entry = (authority: Need) => ({ id: 1, dmName: authority, authority, mobileIcon: '', color: '' })
  // Of the four sales entries, the permitted one and the one with '-1', which is open to
  // everybody, remain. The purchase group loses its only entry and goes. The last group has the
  // `dmType` of stock, so it waits for the module even though its entry is open.
  const groups = [
    { typeName: '销售', dmType: 1, dmFavoriteList: (['om:sale:add', 'om:sale:add', 'om:sale:view', '-1'] as const).map(entry) },
    { typeName: '采购', dmType: 3, dmFavoriteList: [entry('om:sale:add')] },
    { typeName: '库存', dmType: 2, dmFavoriteList: [entry('-1')] },
  ]
  const shown = () => shownGroups(groups).map(({ typeName, dmFavoriteList }) => typeName + dmFavoriteList.length)
  applySession(user({ permissions: ['om:sale:view'] }))
  expect(shown()).toEqual(['销售2'])
  applySession(user({ permissions: ['om:sale:view'], customOptions: stock }))
  expect(shown()).toEqual(['销售2', '库存1'])
})

test('cached figures are returned only to the same user in the same company', () => {
  applySession(user())
  cache('setSalesData', { newSignAmount: 3 })
  expect(cached('setSalesData')).toEqual({ newSignAmount: 3 })
  applySession(user({ orgId: 10 }))
  expect(cached('setSalesData')).toBeUndefined()
  // Company 9 again, where the figures were cached, but another user: the company alone is not
  // enough.
  applySession(user({ id: 6 }))
  expect(cached('setSalesData')).toBeUndefined()
})

test('a card loads the cached month at once, and loads again if the latest month is another one', async () => {
  // These requests never finish, so the test sees only which months were asked for.
  const ask = vi.fn((_month: Date) => new Promise<Envelope<object>>(() => {}))
  const [known, latest] = [new Date(2026, 10), new Date(2026, 11)]
  const period = shallowRef(known)
  const scope = effectScope()
  // The period wins over the `month` given here: the first request is for `known`, not for today.
  scope.run(() => useBoard(ask, () => period.value, { month: new Date() }))
  expect(ask.mock.calls.map(([month]) => month)).toEqual([known])
  period.value = latest
  await nextTick()
  expect(ask.mock.calls.map(([month]) => month)).toEqual([known, latest])
  scope.stop()
})

test('a card ignores late answers of older requests, and keeps its figures after a failed one', async () => {
  // Holds the resolver of each request in the order of the calls, so `answers[0]` belongs to the
  // first one.
  const answers: ((answer: Partial<Envelope<object>>) => void)[] = []
  const ask = vi.fn(() => new Promise<Envelope<object>>((done) => answers.push(done as (answer: object) => void)))
  const period = shallowRef<Date>()
  const tab = ref(0)
  const { board, month, state, load } =
    effectScope().run(() => useBoard(ask, () => period.value, { tab }))!
  const answer = async (at: number, sent: Partial<Envelope<object>>) => {
    answers[at](sent)
    // Lets the code that waits for the answer run first, and then the updates that Vue has queued.
    await Promise.resolve()
    await nextTick()
  }
  // As long as the period is unknown there is nothing to ask for.
  expect(ask).not.toHaveBeenCalled()
  period.value = new Date(2022, 6, 1)
  await nextTick()
  month.value = new Date(2022, 7, 1)
  await nextTick()
  // August was requested last but is answered first. The answer for July, arriving after it, must
  // not replace it.
  await answer(1, { status: 200, data: { month: 8 } })
  await answer(0, { status: 200, data: { month: 7 } })
  expect([board.value, state.value.loading]).toEqual([{ month: 8 }, false])

  // Not awaited, because it cannot finish before the next line sends its answer.
  void load()
  await answer(2, { status: 500, message: '请稍后再试' })
  expect([board.value, state.value]).toEqual([{ month: 8 }, { loading: false, failure: '请稍后再试', blank: false }])

  // Figures of one tab must not appear under another, so the board is emptied before any answer
  // for the new tab is sent.
  tab.value = 1
  await nextTick()
  expect(board.value).toBeUndefined()
})

test('a notice shows its text without Markdown syntax', () => {
  // The link keeps its words and loses its target. `<b>` is not Markdown syntax and stays as plain
  // characters.
  expect(wordsOf('# 升级\n- **今晚** 22 点\n[说明](javascript:x)<b>')).toBe('升级\n· 今晚 22 点\n说明<b>')
})
