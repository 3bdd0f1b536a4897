/*
 * Tests the life of a production order through the requests of the app: taking and returning
 * material, booking work, finishing, reworking and cancelling. `staff` signs in the users and
 * provides helpers that create an approved order and carry its newest stock document through
 * approval and confirmation. The tests compare statuses, stock and costs with values read
 * beforehand, so they don't depend on the amounts in the demo data. The product is CP-2003, whose
 * bill has three materials and two steps.
 */
import { expect, test } from 'vitest'
import { IN } from '../../src/kits/goods/records'
import type { ProcessingOrder } from '../../src/production/records'
import { REJECTED, type StockDocument } from '../../src/stock/records'
import { period } from '../core'
import { companyOf } from '../core/people'
import { signIn } from '../testing'
import { billInForce } from './records'

const STOCK = '/api/wareHouse/whInventoryAll'
const ORDER = '/api/sys/whManufactureAll'

/** Signs in the test users. The keeper also approves stock documents; the head of production approves orders and job bookings. */
async function staff() {
  // The users come back in the order of the list, whichever sign-in ends first.
  const [keeper, head, worker, boss] = await Promise.all(['13800000006', '13800000020', '13800000021', '13800000001'].map(signIn))
  const read = async (processId: number) => (await keeper<ProcessingOrder>(`${ORDER}/detail`, { processId })).data
  // The approval is identified by `wfvtId`, so `verifierUser` has to come from a fresh read of the
  // record to be decided.
  const decide = async (who: typeof keeper, verifierUser: ProcessingOrder['verifierUser'], agrees = true) =>
    expect(await who('/api/sys/modifyStatus', { wfvtId: verifierUser!.wfvtId, status: agrees ? 1 : 2, backMessage: '请核对' }))
      .toMatchObject({ status: 200 })

  /** Approves the newest stock document of an order, and confirms or rejects it as the warehouse keeper. */
  async function move(processId: number, answer: 'confirm' | 'reject' = 'confirm') {
    // `detailList` holds both the material documents and those of the finished goods, so the
    // highest id is the newest movement of either kind.
    const id = Math.max(...(await read(processId)).detailList.map((one) => one.id))
    await decide(keeper, (await keeper<StockDocument>(`${STOCK}/getOne`, { id })).data.verifierUser)
    expect(await keeper(`${STOCK}/${answer}`, { id, rejectReason: '数量不符' })).toMatchObject({ status: 200 })
    // Reads the document again, so that the caller gets it as it is after the keeper's answer.
    return (await keeper<StockDocument>(`${STOCK}/getOne`, { id })).data
  }
  // Neither this product nor its materials have attributes.
  const { data: { list: [product] } } = await keeper('/api/sys/getsysService', { keyword: 'CP-2003', stock: 1, cg: -1, rows: 0 })
  // The first warehouse supplies the material, and the second receives the finished goods.
  const { data: [raw, finished] } = await keeper('/api/wareHouse/sysWarehouse/list')
  const { data: route } = await keeper('/api/whMaterialsAll/getProcedureList', { serviceId: product.serviceId })

  async function newOrder(plannedQuantity: number) {
    // Status 0 submits the order for approval, whereas the draft test below sends -1. The head's
    // approval then puts it into production, so callers can take material at once.
    const { data: processId } = await keeper<number>(`${ORDER}/add`, {
      processingType: 1, processSummary: '立柱试制', serviceId: product.serviceId, plannedQuantity, procedureList: route, status: 0,
    })
    await decide(head, (await read(processId)).verifierUser)
    return processId
  }
  return { keeper, head, worker, boss, read, decide, move, newOrder, raw, finished, product }
}

test('finished goods enter the stock at the costs of material, work and spending', async () => {
  const { keeper, head, worker, boss, read, decide, move, newOrder, raw, finished, product } = await staff()
  const inProduction = async () => (await boss('/api/index/getStockBoard', { period: period() })).data.manuAmount
  // Read before the order exists. At the end, the value in production must be back at this amount.
  const before = await inProduction()
  const processId = await newOrder(3)
  const status = async () => (await read(processId)).status
  const needs = async () => (await keeper('/api/whMaterialsAll/getOneProcessMaterials', { processId })).data.detailVOList

  const material = await needs()
  // The bill asks for 4, 2 and 2 per piece, which makes 12, 6 and 6 for three pieces.
  expect(material.map(({ quantity }: { quantity: number }) => quantity)).toEqual([12, 6, 6])
  const stock = (path: string, inventoryDetails: object[]) =>
    keeper(`${STOCK}/${path}`, { type: 4, processId, whId: raw.id, inventoryDetails, workflowInfo: {} })
  expect(await stock('outStorage', material)).toMatchObject({ status: 200 })
  // Pending material is not proposed again, and is reserved.
  expect(await needs()).toEqual([])
  expect((await stock('outStorage', [{ ...material[0], quantity: 1e6 }])).message).toMatch(/出库单CK\d+已占用/)
  // Confirms the stock-out, so that the material counts as taken and can be returned.
  const taken = await move(processId)

  const [line] = (await read(processId)).pickingList
  expect(line).toMatchObject({ quantity: 12, serviceId: material[0].serviceId })
  // The absurd price is sent on purpose. The check of `returned.sumAmount` below shows that the
  // return is valued at the price of the material taken instead.
  const back = (quantity: number) => stock('storage', [{ ...line, quantity, price: 1e6 }])
  expect((await back(13)).message).toContain('超出已领数量')
  expect(await back(2)).toMatchObject({ status: 200 })
  // A return that still waits already lowers what can be returned, from 12 to 10. That is why 11
  // is refused next.
  expect((await read(processId)).pickingList[0]).toMatchObject({ quantity: 10 })
  expect((await back(11)).message).toContain('超出已领数量')
  const finish = (actualQuantity = 3) =>
    keeper(`${ORDER}/operating`, { processId, operatingType: 3, actualQuantity, whId: finished.id })
  // The return of 2 is still open, and an order can't be finished while one of its material
  // documents is pending.
  expect((await finish()).message).toContain('尚未确认')
  const returned = await move(processId)
  // Without the 12 taken, the 2 returned would exceed what the order ever received, so the
  // stock-out can no longer be cancelled.
  expect((await keeper(`${STOCK}/cancel`, { id: taken.id })).message).toContain('超出已领数量')
  // Two pieces at the line's price, rounded to cents: price * 2 * 100 / 100.
  expect(returned.sumAmount).toBe(Math.round(line.price * 200) / 100)
  // After the return the order holds 10 of the 12 it needs, so 2 are proposed again.
  expect(await needs()).toMatchObject([{ quantity: 2 }])

  const { data: { list: [type] } } = await keeper('/api/sys/selectECType', { docTypeId: 7, page: 0, rows: 0, status: 0 })
  // The amount is sent as text. Two of the three calls succeed, which gives the 161 expected as
  // `costOfCost` below.
  const spend = () => keeper('/api/es/addExpenditureRecord', { processId, expensesType: type.typeId, amount: '80.5', status: 1 })
  expect(await spend()).toMatchObject({ status: 200 })
  const { pmanId } = (await read(processId)).procedureList[0]
  // Books three pieces of the first step, which pays 12 per piece. This is the 36 expected as
  // `personCost`.
  const { data: orderId } = await worker('/api/work/addWorkOrder', { pmanId, principal: worker.user.id, quantity: 3, status: 4 })
  // The booking still waits for approval, so the costs of the order are not yet final and
  // finishing is refused.
  expect((await finish()).message).toContain('审批中')
  await decide(head, (await keeper('/api/work/getWorkOrderInfo', { orderId })).data.verifierUser)

  expect((await finish(4)).message).toContain('超出计划数量')
  expect(await finish()).toMatchObject({ status: 200 })
  // Status 2 means that the goods wait for the keeper. The order has left production at this
  // point, so spending is refused.
  expect(await status()).toBe(2)
  expect((await spend()).message).toContain('不在生产中')
  // After a rejection the order has status 4 and counts as in production again, which lets the
  // next spending through.
  const { id } = await move(processId, 'reject')
  expect(await status()).toBe(4)

  // Submitting rejected goods again updates their value to the current costs.
  await spend()
  // Sending the `id` submits the rejected document again instead of creating a second one.
  expect(await keeper(`${STOCK}/storage`, { id, type: 5 })).toMatchObject({ status: 200 })
  const { sumAmount, inventoryDetails: [goods] } = (await keeper<StockDocument>(`${STOCK}/getOne`, { id })).data
  // Compared with a tolerance, because the price is the amount divided by 3 and may not be exact.
  expect(Number(goods.price) * 3).toBeCloseTo(sumAmount, 2)
  const came = await move(processId)
  const order = await read(processId)
  const { materialCosts, costOfCost, personCost, whCost, sumCost, unitCost } = order
  expect(order).toMatchObject({ status: 3, actualQuantity: 3, costOfCost: 161, personCost: 36 })
  // Only the material kept by the order counts: what was taken, less the value of the return.
  expect(materialCosts).toBeCloseTo(Number(taken.sumAmount) - Number(returned.sumAmount), 2)
  const overhead = whCost.reduce((all, { amount }) => all + amount!, 0)
  expect(sumCost).toBeCloseTo(materialCosts + costOfCost + personCost + overhead, 2)
  // The goods enter the stock at exactly the total costs of the order, overhead included.
  expect(came).toMatchObject({ sumAmount: sumCost, inventoryDetails: [{ serviceId: product.serviceId, quantity: 3 }] })
  expect(unitCost).toBeCloseTo(sumCost / 3, 3)
  // The costs have left production together with the goods, so nothing of this order remains in
  // the amount.
  expect(await inProduction()).toBeCloseTo(before, 2)
  expect((await stock('outStorage', [{ ...line, quantity: 1 }])).message).toContain('不在生产中')

  const left = async () =>
    (await keeper('/api/sys/getsysService', { keyword: line.serviceNo, whId: raw.id })).data.list[0].whStock
  const there = await left()
  expect(await keeper(`${ORDER}/cancel`, { processId })).toMatchObject({ status: 200 })
  // Cancelling brings back the 12 taken less the 2 already returned, so the stock grows by 10.
  expect(await left()).toBe(there + 10)
  expect(await inProduction()).toBeCloseTo(before, 2)
})

test('saving a draft unchanged keeps its content and its creator, no matter who saves it', async () => {
  const { keeper, boss, read, product } = await staff()
  const { data: procedureList } = await keeper('/api/whMaterialsAll/getProcedureList', { serviceId: product.serviceId })
  const { data: processId } = await keeper(`${ORDER}/add`, {
    processingType: '2', processSummary: '试制', serviceId: product.serviceId, plannedQuantity: 2, executeType: 2, procedureList,
    status: -1,
  })
  const order = await read(processId)
  // The order was sent with `executeType` 2, and both steps of the product must carry it.
  expect(order.procedureList.map(({ executeType }) => executeType)).toEqual([2, 2])
  // The whole order is sent back as it was read. The comparison covers every field, so a save by
  // the boss must not replace the keeper as creator either.
  for (const anybody of [keeper, boss]) {
    expect(await anybody(`${ORDER}/modify`, { ...order })).toMatchObject({ status: 200 })
    expect(await read(processId)).toEqual(order)
  }
  expect(await boss(`${ORDER}/cancel`, { processId })).toMatchObject({ status: 200 })
})

test('an order can be reworked, finished again and cancelled, and stays finished if its rework is rejected', async () => {
  const { keeper, boss, read, move, newOrder, raw, finished, product } = await staff()
  const inProduction = async () => (await boss('/api/index/getStockBoard', { period: period() })).data.manuAmount
  const onHand = async () =>
    (await keeper('/api/sys/getsysService', { keyword: 'CP-2003', whId: finished.id })).data.list[0].whStock
  const before = await onHand()
  const worth = await inProduction()
  const processId = await newOrder(2)
  const { data: { detailVOList: inventoryDetails } } = await keeper('/api/whMaterialsAll/getOneProcessMaterials', { processId })
  // The material is confirmed before the loop starts, since the first finish would otherwise be
  // refused.
  await keeper(`${STOCK}/outStorage`, { type: 4, processId, whId: raw.id, inventoryDetails })
  await move(processId)
  const operate = (operatingType: number) =>
    keeper(`${ORDER}/operating`, { processId, operatingType, actualQuantity: 2, whId: finished.id })
  // Operation 3 finishes and 4 reworks. `there` is the stock compared with `before`. A rejected
  // rework leaves the order finished with its 2 pieces, and a rejected finish after the rework
  // leaves status 4 and none.
  const steps: [operatingType: number, answer: 'confirm' | 'reject', status: number, there: number][] = [
    [3, 'confirm', 3, 2], [4, 'reject', 3, 2], [4, 'confirm', 6, 0], [3, 'reject', 4, 0],
  ]
  for (const [type, answer, status, there] of steps) {
    // 7 - type turns 3 into 4 and 4 into 3, so each round first checks that the opposite operation
    // is refused. It is sent as text, which the server must accept as well.
    const other = { processId, operatingType: String(7 - type) }
    expect(await keeper(`${ORDER}/getProcessingParam`, other)).toMatchObject({ status: 500 })
    expect(await operate(type)).toMatchObject({ status: 200 })
    // The first request has already moved the order to the stage where its goods wait, so
    // repeating it must fail.
    expect((await operate(type)).status).toBe(500)
    await move(processId, answer)
    const order = await read(processId)
    expect([order.status, await onHand()]).toEqual([status, before + there])
    // The steps count as ended only while the order is finished.
    expect(order.procedureList.every((step) => step.status === 3)).toBe(status === 3)
  }
  // Rejected goods can be submitted again, unless the order has been finished by a newer document.
  const refused = async () =>
    (await read(processId)).detailWorkList.filter(({ status, direction }) => status === REJECTED && direction === IN)
  const again = (id: number) => keeper(`${STOCK}/storage`, { id, type: 5 })
  // This is the stock-in rejected in the last round. The default avoids an error while
  // destructuring if the list is empty; the checks below would then fail instead.
  const [{ id: former } = { id: 0 }] = await refused()
  // Creates a newer stock-in. From here on the former one can't be submitted again, neither while
  // the newer one waits nor after it is rejected.
  await operate(3)
  expect((await again(former)).message).toContain('另行完工')
  await move(processId, 'reject')
  expect((await again(former)).message).toContain('另行完工')
  // The newest rejected document is still allowed, and puts the order back to status 2.
  expect(await again((await refused()).find(({ id }) => id !== former)!.id)).toMatchObject({ status: 200 })
  expect((await read(processId)).status).toBe(2)
  await move(processId)
  expect([(await read(processId)).status, await onHand()]).toEqual([3, before + 2])
  // All costs of the order have left production again, despite the rework and the rejections in
  // between.
  expect(await inProduction()).toBeCloseTo(worth, 2)
  expect(await keeper(`${ORDER}/cancel`, { processId })).toMatchObject({ status: 200 })
  // Cancelling gives status 99 and takes the 2 finished pieces out of the stock.
  expect([(await read(processId)).status, await onHand()]).toEqual([99, before])
  expect(product.serviceNo).toBe('CP-2003')
})

test('an order needs both quantities if its bill contains a material twice, less the quantity already taken', async () => {
  const { keeper, newOrder, raw, product } = await staff()
  const company = companyOf(keeper.user.orgId)!
  const { detailList } = billInForce(company, product.serviceId)!
  // Adds the line to the stored bill itself, so that the requests below work with four lines. The
  // copy has the same material as the first line, but needs only 1 per piece.
  detailList.push({ ...detailList[0]!, dosage: 1 })
  const processId = await newOrder(1)
  const needs = async () => {
    const { data } = await keeper('/api/whMaterialsAll/getOneProcessMaterials', { processId })
    return data.detailVOList.map(({ quantity }: { quantity: number }) => quantity)
  }
  // For one piece, the quantities equal those of the bill, with the repeated material listed
  // separately.
  expect(await needs()).toEqual([4, 2, 2, 1])
  const inventoryDetails = [{ serviceId: detailList[0]!.serviceId, quantity: 3 }]
  const taken = await keeper(`${STOCK}/outStorage`, { type: 4, processId, whId: raw.id, inventoryDetails })
  expect(taken).toMatchObject({ status: 200 })
  // The 3 taken go to the first line, leaving 4 - 3 = 1, and nothing remains for the last line,
  // which still needs 1. Subtracting 3 from both lines would lose the last one. The stock-out
  // counts although nobody has approved it yet.
  expect(await needs()).toEqual([1, 2, 2, 1])
})
