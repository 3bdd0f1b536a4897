/*
 * Tests the way from stored records through the forms to the request bodies, with fetch replaced
 * by fixed answers. The count tests first call serve, then run beginCount, countAgain or openCheck
 * against it; a later serve replaces the earlier one, which is how stock changes between two
 * steps. The assembly and transfer tests need no requests, since they only convert a record to a
 * draft and back.
 */
import { expect, test, vi } from 'vitest'
import { assemblyBody, blankAssembly, draftOf } from './assemblyForm'
import { beginCount, blankCheck, checkBody, compare, countAgain, openCheck, type CheckDraft, type CountLine } from './checkForm'
import type { AssemblyOrder, StockTransfer } from './records'
import { blankTransfer, draftOf as transferDraft, transferBody } from './transferForm'

/**
 * Shared by the tests, which spread it into a new object before changing anything, because compare
 * writes to its argument.
 */
const line: CountLine = { serviceId: 1, serviceName: '气缸', booked: 10, quantity: undefined, checkProfitNum: 0, checkLossNum: 0 }

/** Serves these responses by a part of the path; other requests fail. */
const serve = (answers: Record<string, unknown>) => vi.stubGlobal('fetch', async (address: string) => {
  // The first key contained in the address wins. A failure is a status of 500 in the body, while
  // the HTTP response itself is still a normal one.
  const path = Object.keys(answers).find((part) => address.includes(part))
  return new Response(JSON.stringify({ status: path ? 200 : 500, message: '', data: path && answers[path] }))
})

// The cases include an empty count, which gives no difference, and a count of 0, which is a full
// shortage. Plain subtraction of 7.1 from 7.3 would not give exactly 0.2. The count 1.2345678 is
// cut to 1.234567, not rounded up, so the surplus is 0.234567.
test.each([
  [10, 7, 0, -3], [10, 12.5, 2.5, 0], [10, 10, 0, 0], [7.1, 7.3, 0.2, 0], [10, '', 0, 0], [10, 0, 0, -10],
  [1, 1.2345678, 0.234567, 0],
])('with %s in stock, a count of %s has a surplus of %s, a shortage of %s', (booked, quantity, checkProfitNum, checkLossNum) => {
  const counted = { ...line, booked, quantity }
  compare(counted)
  expect(counted).toMatchObject({ checkProfitNum, checkLossNum })
})

/**
 * Each name becomes one lot with a quantity of 1, so the number of names is also the stock.
 */
const lotsOf = (...names: string[]) =>
  ({ pageInfo: names.map((valueName) => ({ quantity: 1, exist: true, list: [{ fieldId: 1, valueName }] })) })

test('products are counted again if their stock has changed, even if only the lots differ', async () => {
  serve({ outWhAttributeDetail: lotsOf('A') })
  // The count begins while lot A is in stock, so the line remembers A with a quantity of 1.
  const machine = await beginCount({ ...line, id: 5, serviceId: 5, openAttri: 1, booked: 1 }, 5)
  // With an empty attributeList and no lots, countAgain does not load any lots for these four
  // lines.
  const counted = [1, 2, 3, 4].map((serviceId) => ({ ...line, id: serviceId, serviceId, quantity: 7, attributeList: [] }))
  // Some operations return ids as text.
  const locked = [['1', 10], [2, 8], [5, 1], [6, 3]].map(([serviceId, quantity]) => ({ serviceId, quantity }))
  // Product 3 is out of stock. Product 4 is in stock, but no longer locked.
  const getInOutStock = { list: [{ serviceId: 3, outStock: 0 }, { serviceId: 4, outStock: 10 }] }
  // Product 5 still has a stock of 1, but now it is lot C instead of A.
  serve({ outWhAttributeDetail: lotsOf('C'), getLockServicesByWareHouse: locked, getInOutStock })
  const again = await countAgain([...counted, machine], 5)
  // Product 1 keeps its count although its id came as text. Product 2 went from 10 to 8 and is
  // emptied, product 3 also gets a stock of 0, product 4 is left alone, and product 5 is emptied
  // because of its lot.
  expect(again?.lines.map(({ id, booked, quantity }) => [id, booked, quantity]))
    .toEqual([[1, 10, 7], [2, 8, undefined], [3, 0, undefined], [4, 10, 7], [5, 1, undefined]])
  expect(again?.added).toMatchObject([{ serviceId: 6, booked: 3 }])
})

test.each([
  ['other lots of the same quantity', ['A', 'B'], ['A', 'C'], 1],
  ['one lot more', ['A', 'B'], ['A'], 0],
  ['one lot less', ['A'], ['A', 'B'], 0],
])('a stored count with %s needs a confirmation only if lots are swapped', async (_title, found, there, swapped) => {
  serve({ outWhAttributeDetail: lotsOf(...found) })
  // Removing lots makes the line look like one loaded from the server, which does not know the
  // lots at the beginning. The booked stock equals the current one, so that only the lots can
  // differ.
  const { lots: _begun, ...stored } = await beginCount({ ...line, openAttri: 1, booked: there.length }, 5)
  serve({ outWhAttributeDetail: lotsOf(...there), getLockServicesByWareHouse: [{ serviceId: 1, quantity: there.length }] })
  const again = await countAgain([stored], 5)
  // The count itself is kept in all three cases. In the first, B is one too many and C one too
  // few, which makes a swap; the others differ in one direction only.
  expect(again?.lines).toEqual([stored])
  expect(again?.swapped).toHaveLength(swapped)
})

test('counting a product with attributes starts with the lots in stock, summed over all projects', async () => {
  const lot = (valueName: string, quantity: number) => ({ quantity, exist: quantity > 0, list: [{ fieldId: 1, valueName }] })
  // B1 occurs twice and must add up to exactly 0.3, while B3 has no stock and is left out. The
  // total of 3.3 against 10 in stock is a shortage of 6.7.
  serve({ outWhAttributeDetail: { pageInfo: [lot('B1', 0.1), lot('B2', 3), lot('B1', 0.2), lot('B3', 0)] } })
  const begun = await beginCount({ ...line, openAttri: 1 }, 5)
  expect(begun).toMatchObject({ quantity: 3.3, checkLossNum: -6.7 })
  expect(begun!.attributeList!.map(({ code, quantity }) => [code, quantity])).toEqual([['B1', 0.3], ['B2', 3]])
  serve({ outWhAttributeDetail: { pageInfo: [] } })
  // No lots in stock is a count of 0, not a missing count, so the whole stock of 10 is short.
  expect(await beginCount({ ...line, openAttri: 1 }, 5)).toMatchObject({ quantity: 0, checkLossNum: -10 })
  // If the lots cannot be loaded, the user enters them by hand.
  serve({})
  expect(await beginCount(line, 5)).toEqual(line)
})

const taken = { id: 71, serviceId: 1, serviceName: '气缸', quantity: 10, checkNum: 7, checkProfitNum: 0, checkLossNum: -3 }
const check = {
  checkId: 7, checkNo: 'PD1', status: 3, whId: 5, whName: '原料仓', memo: '急', attachments: [{ attachmentId: 3 }], source: 'pc',
  inventoryCheckDetails: [taken, { ...taken, id: 72, delete: true }], verifiers: [{ userId: 2, type: 5 }], ccList: [],
}

test('changing a stock count keeps all its fields, while a copy counts the products that are locked now', async () => {
  serve({ getInventoryCheckDetail: check, getLockServicesByWareHouse: [{ serviceId: 2, quantity: 4 }], getAutoCode: 'PD2' })
  // The blank form fills in what openCheck leaves out, such as the memo of a copy.
  const sent = async (copies: boolean) => {
    const draft = { ...blankCheck(), ...(await openCheck(7, copies)).data } as CheckDraft
    return checkBody(draft, draft.lines, false)
  }
  expect(await sent(false)).toMatchObject({ ...check, status: '0', fjList: check.attachments })
  const copy = await sent(true)
  expect(copy).toMatchObject({ checkNo: 'PD2', whId: 5, memo: '', fjList: [] })
  expect(copy.inventoryCheckDetails).toMatchObject([{ serviceId: 2, quantity: 4 }])
  // A product that has not been counted is sent without a count, which must not turn into 0.
  expect(copy.inventoryCheckDetails[0]!.checkNum).toBeUndefined()
  for (const key of ['checkId', 'verifiers', 'attachments']) expect(copy).not.toHaveProperty(key)
})

test('changing an assembly order keeps all its fields, while a copy is a new order with new lines', () => {
  const part = { id: 8, processId: 7, serviceId: 1, quantity: 2, price: 3, totalPrice: 6 }
  const order = {
    processId: 7, processNo: 'ZZCX1', processTime: '2026-05-01 10:00:00', processSummary: '组装', inWhId: 1, outWhId: 2,
    attachments: [{ attachmentId: 3 }], inService: [part], outService: [part], source: 'pc',
  }
  // The second argument returns the lines as they are, so no attribute rows are added here.
  const sent = (copies: boolean) =>
    assemblyBody({ ...blankAssembly(), ...draftOf(order as unknown as AssemblyOrder, copies) }, (lines) => lines, copies, true)
  expect(sent(false)).toMatchObject({ ...order, status: 1, inWhList: [part], outWhList: [part] })
  const copy = sent(true)
  expect(copy).toMatchObject({ processId: '', processNo: '', processSummary: '组装', attachments: [] })
  for (const lines of [copy.inService, copy.outService, copy.inWhList, copy.outWhList]) {
    // The lines of the copy have lost their id and processId, so they cannot be taken for lines of
    // order 7.
    expect(lines).toEqual([{ serviceId: 1, quantity: 2, price: 3, totalPrice: 6 }])
  }
})

test('an unchanged transfer keeps the prices and amounts of its lines', () => {
  // The amount is deliberately not 3 × 3.33 = 9.99: the stored 10 must survive instead of being
  // calculated again.
  const line = { id: 8, serviceId: 1, transferQuantity: 3, transferPrice: 3.33, transferAmount: 10 }
  const stored = { transferId: 7, transferDate: '2026-05-01 10:00:00', transferDetail: [line] }
  const draft = { ...blankTransfer(), ...transferDraft(stored as unknown as StockTransfer, true) }
  expect(transferBody(draft, draft.lines)).toMatchObject({ transferId: 7, transferAmount: 10, transferDetails: [line] })
})
