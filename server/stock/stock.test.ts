/*
 * The tests send requests as signed-in users and check both the answers and the server's own
 * figures from `onHand` and `stockValue`. Each test gets its company and warehouses from `setUp`.
 * Most documents go through `pass`, which approves them and lets the keeper confirm stock
 * documents, because submitting alone leaves the stock as it was. Amounts are compared with
 * figures read at the start of the test, not with fixed totals. Cancelling is expected to bring
 * those figures back.
 */
import { expect, test } from 'vitest'
import { COST, IN, OTHER, OUT, PURCHASE } from '../../src/kits/goods/records'
import { newId, today } from '../core'
import { makeStockDocument, moveGoods, onHand, stockValue, type Move } from '../goods'
import { companyOf, employee } from '../core/people'
import { products, warehouses } from '../masterdata'
import { contracts, PURCHASES, RUNNING } from '../sales/records'
import { signIn } from '../testing'

/**
 * The two logins differ in rights, which the tests rely on: the buyer may submit a purchase
 * receipt but is refused when confirming it or sending goods out, while the keeper may do both.
 */
const buyer = '13800000004'
const keeper = '13800000006'
const admin = '13800000001'
const all = '/api/wareHouse/whInventoryAll/'

/**
 * What `signIn` resolves to: a function that posts a body to a path, which also carries `get` for
 * query requests and `user` for the signed-in person.
 */
type Ask = Awaited<ReturnType<typeof signIn>>

/**
 * Signs in both users and picks a running purchase contract to work with. The non-null assertions
 * are preconditions on the test data: without two warehouses and a matching contract, the property
 * accesses in the return line throw and the test stops here.
 */
async function setUp() {
  const asks = await Promise.all([signIn(buyer), signIn(keeper)])
  const company = companyOf(asks[0].user.orgId)!
  const [first, second] = warehouses.of(company)
  // The first line needs a product without attributes, since the receipts sent later carry no
  // attribute list. More than 10 pieces leave room for the split into a receipt of all but 4
  // pieces and a return of 2.
  const contract = contracts.of(company).find(({ docType, status, devo: [line], sellsOrderNo }) =>
    docType === PURCHASES && status === RUNNING && products.find(company, line?.serviceId)?.openAttri === 0 &&
    line!.quantity > 10 && sellsOrderNo.endsWith('59'))!
  return { asks, company, whId: first!.id, elsewhere: second!.id, contract, line: contract.devo[0]! }
}

/** Approves a document. Stock documents are then confirmed by the warehouse keeper. */
async function pass(ask: Ask, id: number, detail = `${all}getOne`, key = 'id') {
  // The step to approve is named by `wfvtId`, which only the detail answer supplies, so the
  // document is read first. Transfers use another detail path and another id key, hence the two
  // defaults.
  const { data } = await ask(detail, { [key]: id })
  expect(await ask('/api/sys/modifyStatus', { wfvtId: data.verifierUser.wfvtId, status: 1 })).toMatchObject({ status: 200 })
  // The key also tells the kinds apart: with `id` it is a stock document that still needs
  // confirming, and with `transferId` approval is the last step and nothing is returned.
  return key === 'id' ? ask(`${all}confirm`, { id }) : undefined
}

// Follows one contract line of q pieces. Receiving q - 4 leaves 4 open, returning 2 raises that to
// 6, and cancelling the return and then the receipt brings it back to q.
test('a purchase is received in parts after approval and confirmation, and only received goods can be returned', async () => {
  const { asks: [buy, keep], company, whId, contract, line } = await setUp()
  const { serviceId, detailId, quantity } = line
  // Reads the first contract line with a quantity that depends on `stock`: 1 gives what can still
  // be received and 2 gives what can still be returned.
  const read = async (stock: number) => {
    const { data } = await buy.get('/api/om/sellsorderdetail', { soId: contract.sellsOrderId, docType: PURCHASES, stock })
    return (data as typeof contract).devo[0]
  }
  // An empty `id` asks for a new document. `detailId` ties the goods to the contract line whose
  // open quantity they use up.
  const body = (part: number) => ({
    id: '', type: PURCHASE, direction: IN, whId, sellsOrderId: contract.sellsOrderId,
    inventoryDetails: [{ serviceId, detailId, quantity: part, price: 1 }],
  })
  // Without a `whId` this counts the goods in the whole company, so the later comparisons do not
  // depend on the warehouse.
  const before = onHand(company, { serviceId })

  expect((await buy(`${all}storage`, body(quantity + 1))).message).toContain(`只有 ${quantity}`)
  // A receipt counts against the contract as soon as it is submitted. After q - 4 pieces only 4
  // are open, so a second receipt of 5 is refused, although the stock itself has not changed yet.
  const { data: id } = await buy(`${all}storage`, body(quantity - 4))
  expect(await read(1)).toMatchObject({ quantity: 4 })
  expect((await buy(`${all}storage`, body(5))).message).toContain('只有 4')
  expect(onHand(company, { serviceId })).toBe(before)
  // Two different reasons for refusal: the buyer lacks the right to confirm, and the keeper has it
  // but comes too early, because the document has not been approved.
  expect((await buy(`${all}confirm`, { id })).message).toBe('您无此权限')
  expect((await keep(`${all}confirm`, { id })).message).toContain('待确认')
  expect(await pass(keep, id)).toMatchObject({ status: 200 })
  expect(onHand(company, { serviceId })).toBe(before + quantity - 4)

  const { data: document } = await buy(`${all}getOne`, { id })
  // The price comes from the contract, not from the request.
  expect(document).toMatchObject({ status: 1, inventoryDetails: [{ price: line.untaxPrice, quantity: quantity - 4 }] })

  // A return is the same purchase document with the direction turned round, so it refers to the
  // same contract line.
  const back = (part: number) => ({ ...body(part), direction: OUT })
  expect(await read(2)).toMatchObject({ quantity: quantity - 4 })
  // One piece more than was received. The limit is the quantity received under this contract, not
  // the quantity in stock.
  expect((await keep(`${all}outStorage`, back(quantity - 3))).message).toContain('可退')
  const { data: returned } = await keep(`${all}outStorage`, back(2))
  expect(await pass(keep, returned)).toMatchObject({ status: 200 })
  // A receipt with a return against it cannot be cancelled, so the return has to be cancelled
  // first, as the next steps do.
  expect((await keep(`${all}cancel`, { id })).message).toContain('已有退货，不能取消')
  // Returned pieces may be received again: 4 were never received and 2 went back, which makes 6.
  expect(await read(1)).toMatchObject({ quantity: 6 })
  expect(await keep(`${all}cancel`, { id: returned })).toMatchObject({ status: 200 })
  expect(await keep(`${all}cancel`, { id })).toMatchObject({ status: 200 })
  expect([onHand(company, { serviceId }), (await read(1))!.quantity]).toEqual([before, quantity])
})

// Sends the answer of `getOne` straight back to `modify` and expects to read the same content
// again. Each case is then approved, confirmed and cancelled, to show that the stock value moves
// by the document's amount and returns afterwards.
test('submitting a document unchanged keeps its content', async () => {
  const { asks: [, keep], company, whId } = await setUp()
  // The answer holds the average price and a token for it. Lines send the token along, and it must
  // be enough to price a line whose own price is empty.
  const price = (serviceId: number) => keep(`${all}getCurrentAvgPrice`, { serviceId }).then(({ data }) => data)
  // More than 5 pieces in this very warehouse, because the cost cases need a stock to revalue and
  // the last step takes 2 pieces out.
  const loose = products.of(company).filter(({ openAttri, serviceId }) => !openAttri && onHand(company, { serviceId, whId }) > 5)
  const machine = products.of(company).find(({ serviceNo }) => serviceNo.startsWith('CP-10'))!
  const [{ serviceId }] = loose as [typeof loose[0]]
  const { avgPrice, avgPriceToken } = await price(serviceId)
  const whStock = onHand(company, { serviceId, whId })
  const { data: { pageInfo: [field] } } = await keep('/api/attri/getAttributeService', { serviceId: machine.serviceId })
  // One attribute row for a single piece. The case below sends two such rows, matching its line
  // quantity of 2.
  const row = (valueName: string) => ({ quantity: 1, list: [{ ...field, valueName }] })
  // The last entry is the expected amount. Cost cases move no pieces, so theirs is the stock times
  // the change in price: with 50 pieces, raising the price by 2 gives 100 and lowering it by 1
  // gives -50.
  const cases = [
    // Users who may not see prices send an empty one.
    [IN, OTHER, { serviceId, quantity: 2, price: '', avgPriceToken }, avgPrice * 2],
    [IN, OTHER, { serviceId: machine.serviceId, quantity: 2, price: 10, attributeList: [row('A1'), row('A2')] }, 20],
    [IN, COST, { serviceId, quantity: 0, price: 0, whStock, afterPrice: avgPrice + 2, avgPriceToken }, whStock * 2],
    [OUT, COST, { serviceId, quantity: 0, price: 0, whStock, afterPrice: avgPrice - 1, avgPriceToken }, -whStock],
  ] as const
  for (const [direction, type, line, amount] of cases) {
    const path = direction === IN ? 'storage' : 'outStorage'
    // Read anew for each case, since products differ between cases and the value must rise by
    // exactly this document's amount.
    const value = stockValue(company, line.serviceId)
    const { data: id, message } = await keep(`${all}${path}`, { id: '', type, direction, whId, inventoryDetails: [line] })
    expect(message).toBe('提交成功！')
    // `changePrice` asks for the price before the change on cost documents, which is what the form
    // has to send back when the document is modified.
    const read = async () => (await keep(`${all}getOne`, { id, changePrice: true })).data
    const first = await read()
    expect(first.sumAmount).toBeCloseTo(amount, 2)
    expect(await keep(`${all}modify`, first)).toMatchObject({ status: 200 })
    // The approval fields are taken out and replaced by those of the first reading, so that only
    // the document's content is compared.
    const { verifierUser, wfvtId, ...same } = await read()
    expect({ ...same, verifierUser, wfvtId }).toEqual({ ...first, verifierUser, wfvtId })
    expect(await pass(keep, id)).toMatchObject({ status: 200 })
    // A precision of 1 accepts a difference below 0.05. That is looser than the check of
    // `sumAmount`, which accepts less than 0.005.
    expect(stockValue(company, line.serviceId)).toBeCloseTo(value + amount, 1)
    await keep(`${all}cancel`, { id })
    expect(stockValue(company, line.serviceId)).toBeCloseTo(value, 1)
  }
  // Outgoing goods use the average price, not the price of the request.
  const leaving = { id: '', type: OTHER, direction: OUT, whId, inventoryDetails: [{ serviceId, quantity: 2, price: 1 }] }
  // The amount is read without approving the document: it is already 2 times the average price,
  // although the request said 1 per piece.
  const { data: id } = await keep(`${all}outSubStorage`, leaving)
  expect((await keep(`${all}getOne`, { id })).data.sumAmount).toBeCloseTo(avgPrice * 2, 1)
})

// Receives two pieces with the serial numbers S1 and S2, then renames the first. S2 is refused
// because the other piece holds it, and S3 is accepted because no piece does.
test('a serial number cannot be corrected to that of another piece in stock', async () => {
  const { asks: [, keep], company, whId } = await setUp()
  const { serviceId } = products.of(company).find(({ serviceNo }) => serviceNo === 'CP-1002')!
  const { data: { pageInfo: [field] } } = await keep('/api/attri/getAttributeService', { serviceId })
  const attributeList = ['S1', 'S2'].map((valueName) => ({ quantity: 1, list: [{ ...field, valueName }] }))
  const inventoryDetails = [{ serviceId, quantity: 2, price: 10, attributeList }]
  const { data: id } = await keep(`${all}storage`, { id: '', type: OTHER, whId, inventoryDetails })
  await pass(keep, id)
  // Attribute rows are looked up by the id of the stored line, which the request did not have, so
  // the document is read again after `pass`.
  const { data: { inventoryDetails: [{ id: detailId }] } } = await keep(`${all}getOne`, { id })
  const { data: { pageInfo: [{ listForm: [value] }] } } = await keep('/api/attri/selectByWhDetail', { detailId })
  const correct = (valueName: string) => keep('/api/attri/updateSingleAttributeWh', {
    direction: 1, serviceId, quantity: 1, whId, list: [{ ...value, valueName, value: valueName, valueId: '' }],
  })
  expect((await correct('S2')).message).toBe('序列号S2已在库存中')
  expect((await correct('S3')).status).toBe(200)
})

// Runs a table of requests that must fail, each with a part of the message that has to name the
// reason.
test('incomplete documents and users without permission are refused with a reason', async () => {
  const { asks: [buy, keep], company, whId, contract } = await setUp()
  const machine = products.of(company).find(({ serviceNo }) => serviceNo.startsWith('CP-10'))!
  const other = { id: '', type: OTHER, whId, inventoryDetails: [{ serviceId: machine.serviceId, quantity: 1, price: 1 }] }
  // Made directly by the server function and tied to a contract through `referId`. Deleting such a
  // document is refused with a message that names the contract's number.
  const made = makeStockDocument({ company, user: employee(company, keep.user.id)! }, {
    direction: IN, type: OTHER, whId, referId: contract.sellsOrderId, lines: [{ serviceId: machine.serviceId, quantity: 1 }],
  })
  // `subStorage` accepts the same body that `storage` refuses for its missing attributes. The
  // result belongs to the keeper, so the buyer's attempts to change or delete it fail on
  // ownership.
  const { data: own } = await keep(`${all}subStorage`, other)
  // Apart from the first, the `storage` cases of the keeper change one field of `other` each, so
  // the field that is wrong decides the message.
  const cases: [Ask, string, object, string][] = [
    [keep, 'storage', other, '属性'],
    [keep, 'storage', { ...other, whId: '' }, '请选择仓库'],
    [keep, 'storage', { ...other, inventoryDetails: [] }, '不能为空'],
    [keep, 'storage', { ...other, type: 2 }, '自动生成'],
    [keep, 'storage', { ...other, type: 7 }, '没有这种'],
    [keep, 'storage', { ...other, type: PURCHASE }, '请选择合同'],
    [keep, 'storage', { ...other, type: COST }, '调整后的单价'],
    [buy, 'outStorage', other, '无此权限'],
    [buy, 'storage', { ...other, id: own }, '仅单据创建人'],
    [buy, 'delete', { id: own }, '仅单据创建人'],
    [keep, 'delete', { id: made.id }, contract.sellsOrderNo],
    [keep, 'reject', { id: made.id }, '驳回意见'],
    [keep, 'cancel', { id: own }, '已确认'],
  ]
  for (const [ask, path, body, reason] of cases) {
    const { status, message } = await ask(`${all}${path}`, body)
    // The path is part of both sides only so that a failing comparison shows which case it was.
    expect([path, status === 200, message]).toEqual([path, false, expect.stringContaining(reason)])
  }
})

// Moves the whole stock of one product to the second warehouse. Reservation starts when the
// transfer is added, the goods move on approval, and cancelling brings them back.
test('a transfer reserves its goods, moves them once it is approved, and can be cancelled', async () => {
  const { asks: [, keep], company, whId, elsewhere } = await setUp()
  const { serviceId } = products.of(company).find(({ openAttri, serviceId: id }) =>
    !openAttri && onHand(company, { serviceId: id, whId }) > 5)!
  const [there, before] = [whId, elsewhere].map((id) => onHand(company, { serviceId, whId: id }))
  // Taking everything there is makes the reservation visible: the same request sent again finds
  // nothing left and must name the transfer that holds the goods.
  const body = { transferInWh: elsewhere, transferOutWh: whId, transferDetails: [{ serviceId, transferQuantity: there }] }
  const transfer = (path: string, data: object) => keep(`/api/wareHouse/whInventoryTransfer/${path}`, data)
  expect((await transfer('add', { ...body, transferInWh: whId })).message).toContain('不能都相同')
  const { data: transferId } = await transfer('add', body)
  expect((await transfer('add', body)).message).toMatch(/库存不足.*调拨单WDB\d+已占用/)
  const { serviceName } = products.get(company, serviceId)
  const { data: picker } = await keep('/api/sys/getsysService', { keyword: serviceName, whId, page: 1, rows: 50, status: 0 })
  // Before approval the picker still shows the full stock and nothing in transit, so a reservation
  // alone does not lower the figure shown.
  const shown = picker.list.find((one: { serviceId: number }) => one.serviceId === serviceId)
  expect(shown).toMatchObject({ whStock: there, inTransit: 0 })
  await pass(keep, transferId, '/api/wareHouse/whInventoryTransfer/detail', 'transferId')
  const places = { serviceIdList: [serviceId], inWh: elsewhere, outWh: whId, inProject: '-1', outProject: '-1' }
  const { data: { list } } = await keep('/api/wareHouse/whInventoryTransferDetail/getInOutStock', places)
  // With 8 pieces at the source and 3 at the target, the target must now hold 11 and the source 0.
  expect(list).toEqual([{ serviceId, inStock: before + there, outStock: 0 }])
  expect(await transfer('cancel', { transferId })).toMatchObject({ status: 200 })
  expect(onHand(company, { serviceId, whId })).toBe(there)
})

// Compares three views of the same goods for every product in stock: the stock list, the movement
// summary and the detail by product. The second half corrects an attribute of received cable and
// looks for it in the stock.
test('stock lists and movement reports agree, and a corrected attribute also changes the stock', async () => {
  const { company } = await setUp()
  const ask = await signIn(admin)
  const { data: { list: { list: stock } } } = await ask(`${all}getInventory`, { projectId: -1 })
  const { data: summary } = await ask(`${all}inboundAndOutboundSummary`, { projectId: '', beginTime: '2026-10-01 00:00:00' })
  for (const { serviceId, serviceName, specification, quantity, sumAmount } of stock) {
    const row = summary.find((one: typeof stock[0]) => one.serviceName === serviceName && one.specification === specification)
    expect([serviceName, row.ending.quantity, row.ending.amount]).toEqual([serviceName, quantity, sumAmount])
    // `thisOut` is added, so it has to be zero or negative: an opening of 100 with 20 in and -30
    // out ends at 90.
    expect(row.opening.quantity + row.thisIn + row.thisOut).toBeCloseTo(quantity, 6)
    const { data } = await ask(`${all}getInventoryDetail`, { serviceId, projectId: '-1' })
    const total = (key: 'quantity' | 'sumAmount') =>
      data.inventoryAllList.reduce((sum: number, one: Record<string, number>) => sum + one[key]!, 0)
    expect([total('quantity'), total('sumAmount')]).toEqual([expect.closeTo(quantity, 6), expect.closeTo(sumAmount, 2)])
  }

  const cable = products.of(company).find(({ serviceNo }) => serviceNo === 'DQ-5006')!
  const whId = warehouses.of(company)[0]!.id
  const { data: { pageInfo: fields } } = await ask('/api/attri/getAttributeService', { serviceId: cable.serviceId })
  // Every attribute of the cable gets the same colour, which is why the uncorrected text would
  // read as that colour twice.
  const attributeList = [{ quantity: 3, list: fields.map((field: object) => ({ ...field, valueName: '紫色' })) }]
  const { data: id } = await ask(`${all}storage`, {
    id: '', type: OTHER, whId, inventoryDetails: [{ serviceId: cable.serviceId, quantity: 3, price: 5, attributeList }],
  })
  await pass(await signIn(keeper), id)
  const { data: { inventoryDetails: [line] } } = await ask(`${all}getOne`, { id })
  const rows = () => ask('/api/attri/selectByWhDetail', { detailId: line.id }).then(({ data }) => data.pageInfo)
  const [{ listForm }] = await rows()
  // Only the first attribute is changed. One stock row must then contain the new colour, and no
  // row may keep the old pair.
  const list = [{ ...listForm[0], valueName: '白色', value: '白色', valueId: '' }]
  expect(await ask('/api/attri/updateSingleAttributeWh', { direction: 1, serviceId: cable.serviceId, quantity: 3, list, whId }))
    .toMatchObject({ status: 200 })
  const { data: { dataList } } = await ask(`${all}getSelectAttribuView`, { projectId: -1, keyword: cable.serviceNo, rows: 50 })
  const texts = dataList.list.map(({ attriBuild }: { attriBuild: string }) => attriBuild)
  expect([texts.filter((text: string) => text.includes('白色')).length, texts.includes('紫色,紫色')]).toEqual([1, false])
  // Cancelling must still work once the attributes differ from those that were received.
  expect(await ask(`${all}cancel`, { id })).toMatchObject({ status: 200 })
})

// Books movements directly with `moveGoods`, without documents or approval, and reads the summary
// of the first warehouse after each one.
test('the summary of one warehouse uses the average price that the company had at the start and at the end', async () => {
  const { company, whId, elsewhere } = await setUp()
  const ask = await signIn(admin)
  // A product under a new name lets the keyword pick out its row, and the first step expects it to
  // open at zero.
  const { serviceId } = products.add(company, { ...products.of(company).find(({ openAttri }) => !openAttri)!, serviceName: '新品' })
  // Expected figures are those of the first warehouse at the company's average price. Ten pieces
  // at 100 and ten elsewhere at 200 average 150, so its ten are worth 1500. Adding 1000 without
  // pieces makes 4000 for 20, or 200 each. Taking its ten out leaves zeros, price included.
  const steps: [move: Omit<Move, 'serviceId'>, quantity: number, price: number, amount: number][] = [
    [{ whId, quantity: 10, price: 100 }, 10, 100, 1000],
    [{ whId: elsewhere, quantity: 10, price: 200 }, 10, 150, 1500],
    [{ whId: elsewhere, quantity: 0, amount: 1000 }, 10, 200, 2000],
    [{ whId, quantity: -10 }, 0, 0, 0],
  ]
  let opening = { quantity: 0, price: 0, amount: 0 }
  for (const [index, [move, quantity, price, amount]] of steps.entries()) {
    // Each step gets its own second, and the report runs from that second to the same second. It
    // therefore covers one movement, and its opening must equal the ending of the step before.
    const time = `${today()} 00:00:0${index}`
    const origin = { documentId: newId(), documentNo: '', direction: IN, type: OTHER, time } as const
    moveGoods(company, origin, [{ serviceId, ...move }])
    const { data: [row] } = await ask(`${all}inboundAndOutboundSummary`, { keyword: '新品', whId, beginTime: time, endTime: time })
    const ending = { quantity, price, amount }
    expect(row).toMatchObject({ opening, ending })
    opening = ending
  }
})
