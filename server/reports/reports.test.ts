/*
 * Compares the figures of the reports with each other by querying the same amounts in several
 * ways: as groups, as single rows and as the documents or contracts behind them. The first hook
 * signs in and fills `ask`, `read` and `rows`, which the tests share, so nothing can be queried
 * before it has run. Most checks add up the detailed rows and expect the figure of the level
 * above. One test also submits a changed contract and does not undo it, so the test after it runs
 * on the changed data.
 */
import { beforeAll, expect, test } from 'vitest'
import { RUNNING, SALES } from '../../src/kits/contract/records'
import { cents, sum, type Body } from '../core'
import { signIn } from '../testing'
import { add, expectAgreement, months, reader } from './agreement'
import { NONE } from './groups'

let ask: Awaited<ReturnType<typeof signIn>>
let read: ReturnType<typeof reader>['read']
let rows: ReturnType<typeof reader>['rows']
beforeAll(async () => {
  ask = await signIn('13800000001')
  ;({ read, rows } = reader(ask))
})

test.each(months)('the groups of every report add up to the home screen figures in $name', (month) => expectAgreement(ask, month))

test('the open amount of a group matches its movements, and each figure matches its documents', async () => {
  const [, , { name, from: startTime, to: endTime }] = months
  // The order of `figures` matters: the first raises the open amount, the last is the closing
  // amount, and those between lower it. Each key is also part of a path, as in
  // receivableManagementSettleDrilling.
  const sides = [
    {
      list: '/api/aa/receivableManagement', one: '/api/aa/receivableManagement', drill: 'receivableManagement',
      figures: { Increase: 'thisReceivable', Settle: 'thisReceipt', EndSettle: 'endReceivable' }, start: 'startReceivable',
    },
    {
      list: '/api/sys/getOutputCurrentSituation', one: '/api/aa/copeWithManagement', drill: 'copeWithManagement',
      figures: { Increase: 'thisCopeWith', Payment: 'thisPayment', Settle: 'thisSettle', EndSettle: 'endCopeWith' },
      start: 'startCopeWith',
    },
  ]
  for (const { list, one, drill, figures, start } of sides) {
    // Each code for a kind of group goes with the field that holds the group's id, both in the
    // rows of the list and in the query for one group.
    for (const [type, key] of [[4, 'relatedId'], [2, 'deptId'], [1, 'projectId']] as const) {
      const groups = await rows(list, { period: name, type })
      expect(groups).not.toHaveLength(0)
      for (const group of [...groups.slice(0, 3), ...groups.slice(-1)]) {
        const query = { startTime, endTime, type, [key]: group[key], status: 1 }
        const [month] = await rows(one, query)
        // pop takes the closing figure off the list, so `less` holds just the reductions by the
        // time they are subtracted. For a supplier, 500 at the start, 300 more, 200 paid and 50
        // settled must leave 550.
        const [more, ...less] = Object.values(figures)
        const end = less.pop()!
        expect(month[end]).toBe(group.amount)
        expect(cents(month[start] + month[more] - less.reduce((all, each) => all + month[each], 0))).toBe(month[end])
        expect(cents(month.overdue + month.unOverdue)).toBe(month[end])
        // The five age bands have to cover the overdue amount without gaps or overlaps.
        const ages = ['First', 'Second', 'Third', 'Fourth', 'Fifth'].map((age) => month[`overdue${age}`])
        expect(sum(ages, (age) => age)).toBe(month.overdue)
        for (const [path, figure] of Object.entries(figures)) {
          const documents = await rows(`/api/aa/${drill}${path}Drilling`, { ...query, page: 1, rows: 999 })
          // The path stands in both arrays so that a failure shows which drilling disagrees. The
          // number of documents is compared too, since a wrong set could still have the right sum.
          expect([path, add(documents, 'amount'), documents.length]).toEqual([path, month[figure], month[`${figure}Number`]])
        }
      }
    }
  }
})

test('the documents of a cash flow row and the contract lines of an analysis row add up to it', async () => {
  const [, { from, to }] = months
  const span = { startTime: from, endTime: to }
  for (const path of ['/api/aa/fundAnalysisInner', '/api/aa/fundAnalysisOuter']) {
    for (const type of ['1', '4']) {
      for (const row of await rows(path, { ...span, type })) {
        // The row goes back as part of the query, so its own fields tell which documents are
        // wanted. The page size of 999 has to hold them all, or the sum falls short.
        const documents = await rows(`${path}List`, { ...row, ...span, PickDimension: { value: type }, page: 1, rows: 999 })
        expect(add(documents, 'amount')).toBe(row.amount)
      }
    }
  }
  const all = await rows('/api/aa/getOmAnalysisService', { ...span, docType: SALES })
  // The analysis takes its product groups from the request, so they are built from the list of
  // groups, each without children.
  const groupType = all.map(({ groupId: id }) => ({ id, children: [] }))
  for (const untax of [true, false]) {
    const query = { ...span, docType: SALES, type: '5', untax }
    const [first] = await rows('/api/aa/getOmAnalysisMobile', { ...query, groupType })
    const lines = await rows('/api/aa/getOmAnalysisDetails', { ...query, serviceId: first.rowId, rows: 999 })
    expect(add(lines, 'amount')).toBe(first.recordAmount)
  }
})

test.each([false, true])('contracts add up to their group, done and open parts to the contract (untax: %s)', async (untax) => {
  const signed = { signTimeFrom: months[1].from, signTimeTo: months[2].to, untax }
  for (const group of await rows('/api/aa/omexecution', signed)) {
    // The same path returns groups without a `groupId` and the contracts of one group with it.
    const contracts = await rows('/api/aa/omexecution', { ...signed, groupId: group.groupId, page: 1, rows: 999 })
    expect([contracts.length, add(contracts, 'amount')]).toEqual([group.orderNum, group.amount])
    for (const { amount, settleAmount, unsettleAmount, deliverAmount, undeliverAmount } of contracts) {
      expect(amount).toBeGreaterThan(0)
      // Settlement and delivery split the amount independently of each other; each pair has to
      // make up the whole contract.
      expect([cents(settleAmount + unsettleAmount), cents(deliverAmount + undeliverAmount)]).toEqual([amount, amount])
    }
  }
})

test('contracts add up to the income, the costs and the profit of their project', async () => {
  const ever = { sDate: '2000-01-01', eDate: months[0].to }
  const projects = new Map((await rows('/api/sys/getGrossProfit', { ...ever, getType: 5 })).map((row) => [row.rowId, row]))
  const groups = await rows('/api/aa/omexecution', { signTimeFrom: ever.sDate, signTimeTo: ever.eDate })
  // A project with a single contract would not test any adding up, and the group for contracts
  // without a project is no project.
  const shared = groups.filter(({ groupId, orderNum }) => groupId !== NONE && projects.has(groupId) && orderNum > 1)
  // With no such project the loop would check nothing and the test would still pass.
  expect(shared).not.toHaveLength(0)
  for (const { groupId } of shared) {
    const contracts = await rows('/api/aa/omexecution', {
      signTimeFrom: ever.sDate, signTimeTo: ever.eDate, groupId, page: 1, rows: 999,
    })
    const { inAmount, outAmount, grossProfit } = projects.get(groupId)!
    // The keys are in the order of the expected figures: income, costs and profit.
    expect(['deliverAmount', 'reimburseAmount', 'profitDeliverAmount'].map((key) => add(contracts, key)))
      .toEqual([inAmount, outAmount, grossProfit])
  }
})

test('reports keep a contract with the salesperson who signed it, even if it has another one now', async () => {
  const [, , { from, to }] = months
  const span = { startTime: from, endTime: to, sDate: from, eDate: to, docType: SALES }
  const groupType = (await rows('/api/aa/getOmAnalysisService', span)).map(({ groupId: id }) => ({ id, children: [] }))
  const bySeller = async (path: string, body: Body, key: string) =>
    (await rows(path, { ...span, ...body })).map((row) => [row.rowId, row[key]])
  const analysis = () => bySeller('/api/aa/getOmAnalysisMobile', { type: 2, groupType }, 'recordAmount')
  const before = await analysis()
  const signed = { docType: SALES, status: RUNNING, sDate: from, eDate: to }
  const [{ sellsOrderId: soId, suserId }] = await rows('/api/om/sellsorder', signed)
  const { data } = await ask.get('/api/om/sellsorderdetail', { soId, docType: SALES })
  // The stored contract is sent back with nothing but the salesperson changed. The new one is
  // taken from the report and differs from the present one, so a wrong attribution would move an
  // amount between two rows.
  await read('/api/om/submitsellsorder', { ...(data as Body), suserId: before.find(([id]) => id !== suserId)![0] })
  expect(await analysis()).toEqual(before)
  // The achievement report reads its figures by another route and must give the same people,
  // amounts and order.
  expect(await bySeller('/api/sys/getSellsOrderAchievement', { getType: 1 }, 'receivAmount')).toEqual(before)
})

test('reports return no figures to users without the permission', async () => {
  const staff = await signIn('13800000005')
  // One body holds the parameters of all the paths below, so that the same request can be sent to
  // each.
  const body = { period: months[0].name, type: 4, getType: 1, startTime: months[0].from, endTime: months[0].to, docType: SALES }
  for (const path of [
    'aa/receivableManagement', 'aa/copeWithManagement', 'aa/receivableManagementEndSettleDrilling', 'aa/fundAnalysisInner',
    'aa/getOmAnalysisMobile', 'aa/omexecution', 'sys/getGrossSum', 'sys/getOutputInvoiceSituation', 'sys/getReceivAchievement',
  ]) expect([path, await staff(`/api/${path}`, body)]).toMatchObject([path, { message: '您无此权限', data: null }])
})
