/*
 * Checks how the stock editor opens a document, limits its lines and builds the request that sends
 * it back. `serve` replaces `fetch`, `open` loads a draft from these answers, and `sent` turns the
 * draft into a request body. A test must therefore call `serve` before it opens anything.
 */
import { beforeAll, expect, test, vi } from 'vitest'
import { COST, IN, MATERIAL, OTHER, OUT, type Direction } from '@/kits/goods/records'
import { useSession } from '@/shell/session'
import { movements } from './directions'
import { draftOnWire, flowOf, openDraft, readOpen, submitsFirst, type Address, type StockDraft } from './form'
import type { StockDocument } from './records'

/**
 * `detailId` links this line to the contract line in `serve`, which has the id as text, so the two
 * must match despite their types.
 */
const goods = {
  id: 71, inventoryId: 7, direction: IN, detailId: 5, serviceId: 1, serviceName: '气缸', quantity: 4, price: 3, amount: 12,
}
/**
 * A rejected stock-in for contract 9, which its creator may change. The tests override single
 * fields of it.
 */
const stored = {
  id: 7, inventoryNo: 'RK1', direction: IN, type: 1, status: 3, sellsOrderId: 9, memo: '急', inventoryDetails: [goods],
  verifiers: [], ccList: [], createBy: 3, referId: 50,
}
// Only the creator may change a document, and `stored` was created by user 3.
beforeAll(() => void (useSession().userId = 3))

const ordered = [{ quantity: 10, listForm: [{ fieldId: 1, fieldType: 10, valueName: 'B1' }] }]

/** Serves this document, and its purchase contract with `left` pieces open. */
function serve(document: object, left = 0) {
  // One stub answers three requests, told apart by their address: the contract, the price token
  // and, for all others, the document.
  vi.stubGlobal('fetch', async (address: string) => {
    const ofContract = address.includes('sellsorderdetail')
    const data = ofContract
      ? {
          sellsOrderId: 9, sellsOrderNo: 'CG9',
          devo: [{ detailId: '5', serviceId: 1, quantity: left, untaxPrice: 3, attributeList: ordered }],
        }
      : address.includes('getStoragePrice') ? { storagePriceToken: 'seal' } : { ...stored, ...document }
    return new Response(JSON.stringify({ status: 200, message: '', data }))
  })
}

const open = async (direction: Direction, how: Partial<Address> = {}) => {
  const { status, data } = await openDraft(movements[direction], { id: 7, type: 1, ...how })
  // A refusal has status 400, so it shows up as undefined.
  return status === 200 ? (data as StockDraft) : undefined
}
/**
 * The last argument returns the lines as they are, so no stored attribute rows are added.
 */
const sent = (draft: StockDraft, direction: Direction) => draftOnWire(draft, movements[direction], true, (lines) => lines)

test.each<[title: string, document: Partial<StockDocument>, direction: Direction, isCopy: boolean, id: unknown, first: boolean]>([
  ['a rejected document is updated', { status: 3 }, IN, false, 7, false],
  ['a draft is submitted for the first time', { status: 9 }, IN, false, 7, true],
  ['a copy is a new document', { status: 1, type: 3 }, IN, true, '', true],
  ['returning a confirmed stock-in creates a new document', { status: 1 }, OUT, false, '', true],
])('%s', async (_title, document, direction, isCopy, id, first) => {
  // With 10 pieces open, the return keeps its line of 4. With none, the line would be removed and
  // there would be nothing to compare.
  serve(document, 10)
  const draft = (await open(direction, { isCopy }))!
  const body = sent(draft, direction)
  expect([body.id, submitsFirst(draft), body.direction]).toEqual([id, first, direction])
  // For a new document, `id` is '' and so is the expected number, since copies and returns start
  // without one.
  expect(body.inventoryNo).toBe(id && 'RK1')
  expect(body.inventoryDetails[0].id).toBe(id ? 71 : undefined)
  expect(body.referId).toBe(id ? 50 : undefined)
  // `most` serves only the editor and is taken out before sending.
  expect(body.inventoryDetails[0]).not.toHaveProperty('most')
})

test.each<[title: string, document: Partial<StockDocument>, direction: Direction]>([
  ['material returned by a production order', { type: 4 }, IN],
  ['an unconfirmed stock-in as a return', { status: 2 }, OUT],
  ['a stock-out as a stock-in', { direction: OUT }, IN],
  ['a confirmed document', { status: 1 }, IN],
  ['a document of another user', { createBy: 4 }, IN],
])('the editor does not open %s', async (_title, document, direction) => {
  // Each case fails a check that comes before the contract is read, so its open quantity does not
  // matter here.
  serve(document)
  expect(await open(direction)).toBeUndefined()
})

test.each<[title: string, status: number, direction: Direction, left: number, most?: number, quantity?: number]>([
  ['includes its own quantity while the document is in approval', 5, IN, 10, 14, 4],
  ['excludes its own quantity after a rejection', 3, IN, 10, 10, 4],
  ['is the open quantity of the contract for a return', 1, OUT, 3, 3, 3],
  ['is 0 if nothing can be returned, which removes the line', 1, OUT, 0],
])('the maximum quantity of a line %s', async (_title, status, direction, left, most, quantity) => {
  // In approval, the document holds its own 4 pieces, so 10 + 4 = 14 are allowed. After a
  // rejection nothing is added to the 10. A return of 4 with 3 open is reduced to 3.
  serve({ status }, left)
  // Without an open quantity the list is empty, so `line` is undefined, and so are both values.
  const [line] = (await open(direction))!.inventoryDetails
  expect([line?.most, line?.quantity]).toEqual([most, quantity])
})

test.each([10, undefined])('opening a cost adjustment does not change it, with a stored previous price of %s', async (price) => {
  // If the previous price is missing, it follows from the other figures: 12 - 200 / 100 = 10.
  const line = { ...goods, quantity: 0, price, afterPrice: 12, whStock: 100, amount: 200 }
  serve({ type: COST, sellsOrderId: undefined, inventoryDetails: [line] as never })
  const draft = (await open(IN))!
  expect(draft.inventoryDetails[0].price).toBe(10)
  // The draft has the previous price for the editor, but the request has 0 for quantity and price.
  expect(sent(draft, IN).inventoryDetails[0]).toMatchObject({ quantity: 0, price: 0, afterPrice: 12, amount: 200 })
})

test.each([[IN, 0], [OUT, 1]] as const)('a contract proposes lots only for returns: direction %s', async (direction, rows) => {
  serve({}, 10)
  // The contract line has one attribute row, which is passed on for a return and left out for a
  // stock-in.
  const { data } = await readOpen(movements[direction], 9)
  expect(data!.inventoryDetails![0].attributeList).toHaveLength(rows)
})

test.each([
  ['material taken by an order', MATERIAL, OUT, { InBound: 4, allAmount: 12, whType: 9 }],
  ['material returned by an order', MATERIAL, IN, { OutBound: 4, amount: 12, whType: 4 }],
  ['other goods that go out', OTHER, OUT, { outBound: 4, amount: 12, whType: 3 }],
] as const)('the approvers for %s are loaded with the same fields as in its editor', (_title, type, direction, fields) => {
  // The amount is 4 * 3 = 12. Material gets its field names from `materialFlow`, other goods from
  // `place`, so `InBound` and `outBound` differ in case too.
  const draft = { type, whId: 4, projectId: 6, inventoryDetails: [goods] } as unknown as StockDraft
  expect(flowOf(draft, movements[direction])).toEqual({ ...fields, projectId: 6 })
})
