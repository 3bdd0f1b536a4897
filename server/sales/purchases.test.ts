/*
 * Runs the purchase contract routes through signed-in requests and checks what they answer. The
 * tests share one client, and most start from records that they look up in lists, so the data has
 * to contain running sales and purchase contracts, partners and products. Some tests add or change
 * contracts, which is why counts and contents are compared with a state read just before, not with
 * fixed numbers.
 */
import { beforeAll, expect, test } from 'vitest'
import { DRAFT, PURCHASES, RUNNING, SALES } from '../../src/kits/contract/records'
import { today } from '../core'
import { signIn } from '../testing'
import type { Contract } from './records'

let ask: Awaited<ReturnType<typeof signIn>>
beforeAll(async () => {
  ask = await signIn('13800000001')
})

/**
 * All four flags of `changePurchase`: stock, plus open purchases, plus goods in production, minus
 * what other running sales contracts still have to deliver.
 */
const counted = { quantityFlag: true, inTransitFlag: true, plannedQuantityFlag: true, recordUndeliverUnitFlag: true }

test('purchases for a sales contract become one draft per supplier; a refused request creates none', async () => {
  const { data: sales } = await ask('/api/om/sellsorder', { docType: SALES, status: RUNNING, keyword: '皮带输送线' })
  const { sellsOrderId } = sales.list[0]
  // With `quantityFlag` alone, the other three parts of the sum are 0, so `inTransit` has to equal
  // the plain stock.
  const { data: onHand } = await ask('/api/om/changePurchase', { quantityFlag: true, sellsOrderId })
  const [need] = onHand
  expect(need.inTransit).toBe(need.whStock)
  // Goods on order, in production or due for other contracts make a difference for some products.
  const all = await Promise.all(sales.list.map((one: { sellsOrderId: number }) =>
    ask('/api/om/changePurchase', { ...counted, sellsOrderId: one.sellsOrderId })))
  expect(all.flatMap(({ data }) => data).some(({ inTransit, whStock }) => inTransit !== whStock)).toBe(true)

  const { data: { detailVOList: parts } } = await ask('/api/whMaterialsAll/one', { serviceId: need.serviceId })
  const { data: partners } = await ask('/api/public/selectRelated', { bkkh: 1, page: 1, rows: 2 })
  const suppliers = partners.list.map(({ relatedId }: { relatedId: number }) => relatedId)
  // The suppliers alternate: parts 0 and 2 go to the first, part 1 to the second. It takes at
  // least two parts for both suppliers to get a draft.
  const devo = parts.map((part: { cost: number }, at: number) => ({
    ...part, sellsOrderId, quantity: 2, price: part.cost, amount: 2 * part.cost, relatedId: suppliers[at % 2],
  }))
  const drafts = async () => (await ask('/api/om/sellsorder', { docType: PURCHASES, status: DRAFT, page: 0, rows: 0 })).data.list
  const before = (await drafts()).length
  // The line without a supplier comes last, after lines that are complete. A route that saved
  // drafts while still checking would leave some behind, and the count would differ from `before`.
  const refused = await ask('/api/om/generatePurchaseOrder', { devo: [...devo, { ...devo[0], relatedId: undefined }] })
  expect([refused.status, (await drafts()).length]).toEqual([500, before])

  expect((await ask('/api/om/generatePurchaseOrder', { devo })).status).toBe(200)
  const made = await drafts()
  expect(made.length).toBe(before + 2)
  // The list is sorted newest first, so the two new drafts lead it. Their order does not matter,
  // hence both sides are sorted; `suppliers` is copied because `sort` works in place.
  expect(made.slice(0, 2).map(({ relatedId }: { relatedId: number }) => relatedId).sort()).toEqual([...suppliers].sort())
})

test('the figures of a purchase contract match its documents', async () => {
  const { data } = await ask('/api/om/sellsorder', { docType: PURCHASES, status: RUNNING, page: 0, rows: 0 })
  // Rounding to two decimals removes the drift of adding floating-point numbers, which would break
  // the exact comparison with the figures.
  const sum = (rows: Record<string, number>[], key: string) =>
    Number(rows.reduce((total, row) => total + row[key], 0).toFixed(2))
  let paid = 0
  for (const { sellsOrderId, amount } of data.list) {
    const [figures, reports, payments, advances] = await Promise.all([
      ask('/api/om/getSellsordercircle', { sellsOrderId }),
      ask('/api/es/getCGExpenditureList', { sellOrderId: sellsOrderId }),
      ask('/api/fs/getCGFKDetail', { sellsOrderId }),
      ask('/api/om/loanreceipt', { sellsOrderId }),
    ]).then((answers) => answers.map((answer) => answer.data))
    // The list can hold reports in other states as well; only these three count towards the
    // settled amount `yjs`.
    const approved = reports.filter(({ status }: { status: number }) => [5, 6, 7].includes(status))
    expect(figures).toMatchObject({ yjs: sum(approved, 'amount'), ysk: sum(payments, 'subAmount'), osa: amount })
    // Payments only name documents of this contract, even if they also paid those of other suppliers.
    const own = [...reports.map(({ erNo }: { erNo: string }) => erNo), ...advances.map(({ docNo }: { docNo: string }) => docNo)]
    // The check goes one way: each document named by a payment must belong to the contract, but a
    // document of the contract may still be unpaid.
    expect(own).toEqual(expect.arrayContaining(payments.map(({ referNo }: { referNo: string }) => referNo)))
    paid += figures.ysk
  }
  // Guards against an empty success: if no contract had payments, the comparisons above would
  // merely match 0 with 0.
  expect(paid).toBeGreaterThan(0)
})

test('a purchase contract without lines is settled as one line', async () => {
  const { data: partners } = await ask('/api/public/selectRelated', { bkkh: 1, page: 1, rows: 1 })
  const { relatedId } = partners.list[0]
  const { data: soId } = await ask('/api/om/savesellsorder', { docType: PURCHASES, signTime: today(), relatedId, amount: 900 })
  const read = async (query: object) => (await ask.get('/api/om/sellsorderdetail', { soId, docType: PURCHASES, ...query })).data
  // The older form sends no name, so the contract gets a default one.
  expect(await read({})).toMatchObject({ sellsOrderAbstract: '采购合同', devo: [] })
  // The contract is stored without lines, as the first read shows. Only the read for settlement
  // adds one line for the whole 900, with nothing settled on it yet.
  expect(await read({ settlement: 2 })).toMatchObject({ devo: [{ amount: 900, settlementAmount: 0 }] })
})

test('deleting the draft of a change restores the approved contract', async () => {
  const { data } = await ask('/api/om/sellsorder', { docType: PURCHASES, status: RUNNING, page: 0, rows: 0 })
  const { sellsOrderId } = data.list[0]
  const read = async () => {
    const { data } = await ask.get('/api/om/sellsorderdetail', { soId: sellsOrderId })
    const { status, amount, devo, sevo, signed } = data as Contract
    return { status, amount, devo, sevo, signed }
  }
  const before = await read()
  const { relatedId, sellsOrderAbstract } = data.list[0]
  // The copy of the first line gives up its `detailId`, so that two lines do not share one id.
  const devo = [...before.devo, { ...before.devo[0], detailId: undefined }]
  const change = { sellsOrderId, relatedId, sellsOrderAbstract, signTime: today(), taxRate: null, devo, sevo: before.sevo }
  expect((await ask('/api/om/savesellsorder', change)).status).toBe(200)
  // Makes sure that the change was really saved; otherwise the final comparison with `before`
  // would hold without anything being restored.
  expect((await read()).status).toBe(1)
  const { status, message } = await ask('/api/om/deleteSellsorder', { sellsOrderId })
  expect([status, message]).toEqual([200, expect.stringContaining('变更')])
  // The contract survives the deletion under its own id. Besides lines and terms, this compares
  // `signed`, so the booked amount has to be the same as before the change.
  expect(await read()).toEqual(before)
})

test('approval splits a purchase contract with two tax rates into two', async () => {
  const { data: goods } = await ask('/api/sys/getsysService', { docType: PURCHASES, page: 1, rows: 1 })
  const { data: partners } = await ask('/api/public/selectRelated', { bkkh: 1, page: 1, rows: 1 })
  // Both lines have the same product, quantity and price and differ only in the tax rate, so
  // nothing else can cause the split. The contract itself gets no rate.
  const { data: id } = await ask('/api/om/submitsellsorder', {
    docType: PURCHASES, taxRate: null, signTime: today(), sellsOrderAbstract: '主机与安装', relatedId: partners.list[0].relatedId,
    devo: [0.13, 0.06].map((taxRate) => (
      { serviceId: goods.list[0].serviceId, quantity: 1, price: 500, amount: 500, taxRate }
    )),
  })
  // A second user approves. The entry in that user's inbox is found by the contract id, but the
  // approval needs its `wfvtId`.
  const head = await signIn('13800000016')
  const { data: inbox } = await head('/api/sys/getBillAll', { getType: 1, page: 0, rows: 0 })
  const { wfvtId } = inbox.list.find(({ billId }: { billId: number }) => billId === id)
  const { data } = await head('/api/sys/modifyStatus', { wfvtId, status: 1 })
  // The numbering follows the order of the lines: 13% was entered first and gets the suffix 1.
  expect(data).toEqual([expect.stringMatching(/-1（税率13%）$/), expect.stringMatching(/-2（税率6%）$/)])
})
