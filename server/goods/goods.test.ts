/*
 * Checks how goods, their value and contract quantities change through movements, reservations,
 * reversals and stock documents. Before each test, a sign-in sets the shared company, user and two
 * warehouses. The tests then book a short history, often on a fresh copy of a demo product so that
 * amounts can be worked out by hand, and compare stock and value after each step. Others rely on
 * the demo data, such as its running purchase contracts and closed months. Where a refusal may
 * come after part of the work is done, the call is wrapped in `transaction`, so that the test can
 * continue from the former state.
 */
import { beforeEach, expect, test } from 'vitest'
import { SERIAL } from '../../src/kits/attributes/records'
import { COST, IN, OTHER, OUT, PURCHASE, SALE } from '../../src/kits/goods/records'
import type { StockKind } from '../../src/shell/stockKind'
import { CONFIRMED, TO_CONFIRM } from '../../src/stock/records'
import { booked, entries, newId, type Company } from '../core'
import { companyOf } from '../core/people'
import { refuse } from '../core/refusal'
import { transaction } from '../core/undo'
import { isClosed } from '../funds'
import { products, warehouses } from '../masterdata'
import { contracts, PURCHASES, RUNNING } from '../sales/records'
import { signIn } from '../testing'
import {
  averagePrice, cancelStockDocument, cancelStockDocumentsOf, confirmStockDocument, fieldsOf, fulfilled, guardGoods, lotsAt,
  lotsOfLine, makeStockDocument, moveGoods, onHand, onStockDocument, openQuantity, refuseLessThanTaken, relabel, releaseGoods,
  reserveGoods, returnable, reverseGoods, stockDocuments, stockDocumentsOf, stockValue, storeStockDocument, submitStockDocument,
  TRANSFER, type AttributeValue, type Move,
} from './index'

let ask: Awaited<ReturnType<typeof signIn>>
let company: Company
let who: Parameters<typeof makeStockDocument>[0]
let whId: number
let elsewhere: number

/**
 * For tests that need the demo stock of a product. Use `another` where exact amounts matter.
 */
const named = (name: string) => products.of(company).find(({ serviceName }) => serviceName === name)!.serviceId
/** Adds a product without stock. */
const another = (like = '出口免熏蒸木箱') =>
  products.add(company, { ...products.get(company, named(like)), serviceNo: 'NEW' }).serviceId
/**
 * The direction stays OUT even when `move` receives goods, since the sign of a line's quantity
 * tells whether they come or go.
 */
const origin = (documentId: number, type: StockKind | typeof TRANSFER = OTHER) =>
  ({ documentId, documentNo: `D${documentId}`, direction: OUT, type } as const)
/**
 * Books all lines under one new document id and returns it, so that a test can reverse exactly
 * this movement later.
 */
const move = (...moves: Move[]) => {
  const documentId = newId()
  moveGoods(company, origin(documentId), moves)
  return documentId
}

beforeEach(async () => {
  ask = await signIn('13800000001')
  company = companyOf(ask.user.orgId)!
  // Only the id of the user is filled in. Code under test that reads other user fields would get
  // undefined.
  who = { company, user: { id: ask.user.id } as never }
  const [first, second] = warehouses.of(company)
  ;[whId, elsewhere] = [first!.id, second!.id]
})

test('goods move by lots at the average price, for all lines or none', () => {
  const [grease, box] = [another('锂基润滑脂'), named('出口免熏蒸木箱')]
  const at = { serviceId: grease, whId }
  const [{ fieldId }] = fieldsOf(company, grease)
  const batches = ['B1', 'B2', 'B3'].map((valueName) => ({ quantity: 2, list: [{ fieldId, valueName }] }))
  move({ ...at, quantity: 6, price: 320, attributeList: batches })
  // These are the live lots, whose quantities change with later movements. Hence `before` keeps a
  // copy of the numbers.
  const lots = lotsAt(company, at)
  const before = lots.map(({ quantity }) => quantity)
  const boxes = onHand(company, { serviceId: box })

  // The line for the box could be met, but the grease has 6 and needs 7. The box must stay
  // untouched as well.
  expect(() => move({ serviceId: box, whId, quantity: -1 }, { ...at, quantity: -7 })).toThrow('还缺 1 桶')
  expect(() => move({ ...at, whId: elsewhere, quantity: -1 })).toThrow('库存不足')
  expect(onHand(company, { serviceId: box })).toBe(boxes)

  // Without attributes, the oldest lots are used first.
  move({ ...at, quantity: -3 })
  // Taking 3 empties B1 and takes 1 from B2: 2, 2, 2 becomes 0, 1, 2.
  expect(lots.map(({ quantity }) => quantity)).toEqual([before[0]! - 2, before[1]! - 1, before[2]])
  const list = lots[2]!.values
  // Naming the attributes overrides the order by age: B3 is used although B2 still has 1.
  move({ ...at, quantity: -0.5, attributeList: [{ quantity: 0.5, list }] })
  expect(lots[2]!.quantity).toBe(before[2]! - 0.5)

  const late = () => {
    move({ ...at, quantity: -0.5 })
    refuse('超出预算')
  }
  // The movement inside succeeds before the refusal, so the transaction has to undo it. 6 - 3 -
  // 0.5 = 2.5 remain.
  expect(() => transaction(late)).toThrow('超出预算')
  expect([onHand(company, at), stockValue(company, grease)]).toEqual([2.5, 2.5 * 320])

  move({ ...at, quantity: 2.5, price: 520 })
  // (800 + 1300) / 5 = 420.
  expect(averagePrice(company, grease)).toBe((2.5 * 320 + 2.5 * 520) / 5)
})

test('a serial number is in stock only once, and the values of the pieces add up to the line amount', () => {
  const serviceId = another('伺服电机')
  const { fieldId } = fieldsOf(company, serviceId).find(({ fieldType }) => fieldType === SERIAL)!
  const receive = (price: number, ...numbers: string[]) => move({
    serviceId, whId, quantity: numbers.length, price,
    attributeList: numbers.map((valueName) => ({ quantity: 1, list: [{ fieldId, valueName }] })),
  })
  expect(() => receive(1, 'SN1', 'SN1')).toThrow('只能对应一件')
  // Three pieces rounded to 333.33 would add up to only 999.99. The missing cent must not get
  // lost, as the line is worth 1000.
  const documentId = receive(1000 / 3, 'SN1', 'SN2', 'SN3')
  expect(stockValue(company, serviceId)).toBe(1000)
  expect(() => receive(1, 'SN2')).toThrow('已在库存中')
  reverseGoods(company, documentId)
  // Reversing the receipt has freed the number, so it can come in again.
  receive(1, 'SN2')
  const out = move({ serviceId, whId, quantity: -1 })
  const back = receive(1, 'SN2')
  // SN2 is back in stock through `back`, so undoing only `out` would put the same piece there
  // twice. Reversing both together is possible, and leaves the one piece received before.
  expect(() => transaction(() => reverseGoods(company, out))).toThrow('已在库存中')
  // Cancelling an order reverses both the stock-out and the return of the same piece.
  reverseGoods(company, out, back)
  expect(onHand(company, { serviceId })).toBe(1)
})

test('attributes of received goods can only change while all of them are in stock', () => {
  const serviceId = another('锂基润滑脂')
  const at = { serviceId, whId }
  const [{ fieldId }] = fieldsOf(company, serviceId)
  const detailId = newId()
  const attributeList = [[5, 'B1'], [3, 'B2']].map(([quantity, valueName]) =>
    ({ quantity: quantity!, list: [{ fieldId, valueName: String(valueName) }] }))
  // `lineId` ties the lots to the document line, by which `relabel` finds the goods it may change.
  move({ ...at, quantity: 8, price: 1, lineId: detailId, attributeList })
  const [one, two] = lotsAt(company, at).map(({ values }) => values) as [AttributeValue[], AttributeValue[]]
  const correct = (before: AttributeValue[], after: AttributeValue[]) => {
    relabel(company, { detailId, quantity: 5, before, after })
    return lotsAt(company, at).map(({ quantity }) => quantity)
  }
  // All 5 pieces of B1 join the 3 of B2. The emptied lot remains in the list with 0, so the second
  // call can move 5 back.
  expect(correct(one, two)).toEqual([0, 8])
  expect(correct(two, one)).toEqual([5, 3])
  // Without attributes this takes 2 from B1, the older lot. Only 3 of the 5 received pieces are
  // left, too few to relabel.
  move({ ...at, quantity: -2 })
  expect(() => correct(one, two)).toThrow('不能修改属性')
})

test('a reversal restores lots and amounts, keeps the stock value positive, and needs the goods in stock', () => {
  const serviceId = another()
  const at = { serviceId, whId }
  const state = () => [onHand(company, at), stockValue(company, serviceId)]
  move({ ...at, quantity: 6, price: 100 })
  const out = move({ ...at, quantity: -3 })
  move({ ...at, quantity: 3, price: 900 })
  // 6 × 100 - 3 × 100 + 3 × 900 = 3000.
  expect(state()).toEqual([6, 3000])
  reverseGoods(company, out)
  // The second reversal of the same document must change nothing.
  reverseGoods(company, out)
  // The 3 pieces return with the 300 they left with, not at the present average of 500.
  expect(state()).toEqual([9, 3300])

  // These goods came in at a high price and were devalued since: the remaining ones keep their average price.
  const came = move({ ...at, quantity: 1, price: 100_000 })
  // Lowers the value of the 10 pieces from 103300 to 10. Taking back the full 100000 would then
  // make it negative, so the reversal removes 1 piece at the average of 1 and leaves 9 pieces
  // worth 9.
  moveGoods(company, origin(newId(), COST), [{ ...at, quantity: 0, amount: 10 - stockValue(company, serviceId) }])
  reverseGoods(company, came)
  expect(state()).toEqual([9, 9])

  const last = move({ ...at, quantity: 2, price: 1 })
  move({ ...at, quantity: -11 })
  expect(stockValue(company, serviceId)).toBe(0)
  // The 2 received pieces have left with the others, so there is nothing to take back.
  expect(() => reverseGoods(company, last)).toThrow('不能取消')
})

test('a cost adjustment or its reversal is booked in full or refused', () => {
  const serviceId = another()
  const cost = (amount: number) => {
    const documentId = newId()
    moveGoods(company, origin(documentId, COST), [{ serviceId, whId, quantity: 0, amount }])
    return documentId
  }
  move({ serviceId, whId, quantity: 2, price: 30 })
  // The stock is worth 2 × 30 = 60, so one cent more is refused rather than cut to 60.
  expect(() => cost(-60.01)).toThrow('只有60.00元')
  const [less, more] = [cost(-60), cost(40)]
  expect(stockValue(company, serviceId)).toBe(40)
  // Gives the 60 back, so the 2 pieces are worth 100 when they leave.
  reverseGoods(company, less)
  move({ serviceId, whId, quantity: -2 })
  // Reversing the increase would book -40, but no pieces are left to carry it.
  expect(() => reverseGoods(company, more)).toThrow('没有库存')
})

test('a stock document of a closed month cannot be cancelled', async () => {
  const { id } = stockDocuments.of(company).find(({ status, referId, createTime }) =>
    status === CONFIRMED && !referId && isClosed(company, createTime))!
  // Goes through the request, because `cancelStockDocument` itself does not check the month. The
  // refusal arrives as a message, not as an exception.
  expect((await ask('/api/wareHouse/whInventoryAll/cancel', { id })).message).toContain('会计期')
})

test('a submitted document reserves its goods, which still count as stock on hand', async () => {
  const serviceId = another()
  moveGoods(company, { ...origin(newId()), direction: IN }, [{ serviceId, whId: elsewhere, quantity: 5, price: 1 }])
  const at = { serviceId, whId: elsewhere }
  reserveGoods(company, origin(1), [{ ...at, quantity: -4 }])
  // Document 1 holds 4 of the 5 pieces, so one is free and one is missing. The same applies to a
  // direct movement.
  expect(() => reserveGoods(company, origin(2), [{ ...at, quantity: -2 }])).toThrow('还缺 1')
  expect(() => move({ ...at, quantity: -2 })).toThrow('还缺 1')
  const { data } = await ask('/api/attri/outWhAttributeDetail', at)
  expect(data.pageInfo).toMatchObject([{ quantity: 5, exist: true }])
  // A document may use what it has reserved itself. This also has to end the reservation, or the
  // last free piece could not leave in the next step.
  moveGoods(company, origin(1), [{ ...at, quantity: -4 }])
  move({ ...at, quantity: -1 })
  // Releasing after the goods have moved must not bring any back: 5 - 4 - 1 = 0.
  releaseGoods(company, 1)
  expect(onHand(company, at)).toBe(0)
})

test('a transfer keeps lots and value, and a guard can refuse it', () => {
  const serviceId = named('锂基润滑脂')
  moveGoods(company, { ...origin(newId()), direction: IN }, [{ serviceId, whId, quantity: 2, price: 300 }])
  const [value, there] = [stockValue(company, serviceId), onHand(company, { serviceId })]
  const transfer = newId()
  // Moves the total of all warehouses out of the first one, so the product's whole stock has to
  // lie there.
  moveGoods(company, origin(transfer, TRANSFER), [{ serviceId, whId, quantity: -there, to: { whId: elsewhere } }])
  expect(lotsAt(company, { serviceId, whId: elsewhere }).length).toBeGreaterThan(1)
  expect([onHand(company, { serviceId, whId }), stockValue(company, serviceId)]).toEqual([0, value])

  // The guard stays registered after this test, so this flag must be false at the end, or it would
  // go on refusing movements.
  let locked = true
  guardGoods((_, place, { referId }) => {
    if (locked && place.whId === elsewhere && place.serviceId === serviceId && referId !== 77) refuse('正在盘点')
  })
  expect(() => reverseGoods(company, transfer)).toThrow('正在盘点')
  // The guard also covers the destination of a transfer. The first warehouse is empty by now, yet
  // the guard's message is expected, so guards have to run before the check of the stock.
  expect(() => reserveGoods(company, origin(3), [{ serviceId, whId, quantity: -1, to: { whId: elsewhere } }])).toThrow('正在盘点')
  moveGoods(company, { ...origin(newId()), referId: 77 }, [{ serviceId, whId: elsewhere, quantity: -1 }])
  // Guards do not apply to cost adjustments, which move no goods.
  moveGoods(company, origin(newId(), COST), [{ serviceId, whId: elsewhere, quantity: 0, amount: 5 }])
  locked = false
  // This pair cancels itself out. The one piece missing below left under `referId` 77, which the
  // guard lets pass.
  reverseGoods(company, move({ serviceId, whId: elsewhere, quantity: -1 }))
  expect(onHand(company, { serviceId })).toBe(there - 1)
})

test('the open quantity of a contract line follows from its receipts and returns', () => {
  // Needs a product without attributes, as the lines below send none, and more than 10 pieces, so
  // that 2 or 3 can be subtracted.
  const contract = contracts.of(company).find(({ docType, status, devo }) =>
    docType === PURCHASES && status === RUNNING && products.find(company, devo[0]?.serviceId)?.openAttri === 0 &&
    devo[0]!.quantity > 10)!
  const [{ detailId, serviceId, quantity: ordered }] = contract.devo as [typeof contract.devo[0]]
  const document = (direction: typeof IN | typeof OUT, quantity: number) => storeStockDocument(who, {
    direction, type: PURCHASE, whId, sellsOrderId: contract.sellsOrderId, lines: [{ serviceId, detailId, quantity, price: 7 }],
  })
  const receivedBefore = fulfilled(company, detailId)
  const open = openQuantity(company, detailId)
  expect(open).toBe(ordered - receivedBefore)

  const first = document(IN, open)
  submitStockDocument(who, first)
  // Submitting already uses up the open quantity, while the fulfilled one waits for the
  // confirmation.
  expect([openQuantity(company, detailId), fulfilled(company, detailId)]).toEqual([0, receivedBefore])
  expect(() => submitStockDocument(who, document(IN, 1))).toThrow('只有 0')
  // With a document id, that document's own reservation is not counted, so it does not compete
  // with itself.
  expect(openQuantity(company, detailId, first.id)).toBe(open)

  // Stands in for the approval, since `confirmStockDocument` accepts only this status.
  first.status = TO_CONFIRM
  confirmStockDocument(who, first)
  // Add enough stock, so that only the contract can limit the return.
  move({ serviceId, whId, quantity: ordered })
  const whole = document(OUT, ordered)
  submitStockDocument(who, whole)
  // The submitted return claims the whole ordered quantity, so the receipt behind it cannot be
  // withdrawn. The transaction undoes what the cancellation did before it was refused.
  expect(() => transaction(() => cancelStockDocument(who, first))).toThrow('已有退货')
  // Removing the document must be enough to drop its claim, or the return of 2 below would be
  // refused.
  stockDocuments.remove(company, whole)
  const back = document(OUT, 2)
  submitStockDocument(who, back)
  // A return lowers the returnable quantity on submission, but reopens the contract line only once
  // it is confirmed.
  expect([openQuantity(company, detailId), returnable(company, detailId)]).toEqual([0, ordered - 2])
  back.status = TO_CONFIRM
  confirmStockDocument(who, back)
  expect([openQuantity(company, detailId), fulfilled(company, detailId)]).toEqual([2, ordered - 2])

  const ordering = (quantity: number) => [{ ...contract.devo[0]!, quantity }]
  // `ordered - 2` pieces are fulfilled now. A contract may be reduced to exactly this quantity,
  // but not below it.
  expect(() => refuseLessThanTaken(company, ordering(ordered - 3), contract.devo)).toThrow('超过合同中')
  refuseLessThanTaken(company, ordering(ordered - 2), contract.devo)
})

test('goods returned under another batch are deducted from the batches that left', () => {
  const serviceId = another('锂基润滑脂')
  const [{ fieldId }] = fieldsOf(company, serviceId)
  const rows = (quantity: number, ...names: string[]) => names.map((valueName) => ({ quantity, list: [{ fieldId, valueName }] }))
  const detailId = newId()
  move({ serviceId, whId, quantity: 4, price: 1, attributeList: rows(2, 'B1', 'B2') })
  move({ serviceId, whId, quantity: -4, detailId })
  move({ serviceId, whId, quantity: 3, detailId, attributeList: rows(3, 'B9') })
  // B9 never left, so its 3 pieces are deducted in order: 2 from B1 and 1 from B2, which leaves 1
  // of B2.
  expect(lotsOfLine(company, detailId)).toMatchObject([{ quantity: 1, attriBuild: 'B2' }])
})

test('a stock document created by another one waits for the keeper, calls listeners, and is cancelled with it', () => {
  const serviceId = named('出口免熏蒸木箱')
  const before = [onHand(company, { serviceId }), stockValue(company, serviceId), booked(company, 'stockOut')]
  const referId = newId()
  const notified: number[] = []
  onStockDocument((_, document) => void notified.push(document.referId ?? 0))
  // Reserves the whole stock for the other document. `makeStockDocument` must release this before
  // it reserves the same goods, or it would find none free.
  reserveGoods(company, { documentId: referId }, [{ serviceId, whId, quantity: -before[0]! }])
  const made = makeStockDocument(who, { direction: OUT, type: SALE, whId, referId, lines: [{ serviceId, quantity: before[0]! }] })
  expect(onHand(company, { serviceId })).toBe(before[0])
  confirmStockDocument(who, made)
  // All pieces leave, so the amount of the document equals the whole former stock value. The
  // listener hears of the confirmation only, not of the creation.
  expect([onHand(company, { serviceId }), made.amount, notified]).toEqual([0, before[1], [referId]])
  expect(entries(company, 'stockOut', {}, { documentId: made.id })).toMatchObject([{ amount: before[1] }])

  cancelStockDocumentsOf(who, referId)
  expect(stockDocumentsOf(company, referId)).toEqual([])
  // Cancelling has to restore the booked cost too, not just goods and value.
  expect([onHand(company, { serviceId }), stockValue(company, serviceId), booked(company, 'stockOut')]).toEqual(before)
})
