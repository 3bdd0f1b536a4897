/*
 * Fills a company with sample stock documents by calling the app's own operations through perform,
 * so that they pass the same checks as real ones. The generators return events, each an age in
 * days and a function to run, and the callback at the end plays them from the oldest to the
 * newest. Most event functions look up stock only when they run, because earlier events change it.
 * write is the shared last step: it submits a document and then takes it through approval and
 * keeper actions until the wanted status is reached.
 */
import { BATCH, FieldType, PRODUCED, SERIAL, VALID_UNTIL } from '../../src/kits/attributes/records'
import { COST, IN, OTHER, OUT, PURCHASE, type Direction } from '../../src/kits/goods/records'
import { CONFIRMED } from '../../src/stock/records'
import {
  at, dayOf, daysAfter, daysAgo, demoData, newId, now, perform, stockOn, today, vary, withRole, type Body, type Company,
  type Employee,
} from '../core'
import { approvalOf, attriBuild, fieldsOf, lotsAt, onHand, openQuantity, priceToken, stockDocuments, type Lot } from '../goods'
import { documentTypes, EMPLOYEE, products, warehouses } from '../masterdata'
import { contracts, PURCHASES, RUNNING, type Contract } from '../sales/records'

type Product = ReturnType<typeof products.of>[number]

/** The status in which a demo document ends. */
type End = 'confirmed' | 'toConfirm' | 'refused' | 'waiting' | 'draft' | 'cancelled'

const path = (name: string) => `/api/wareHouse/whInventoryAll/${name}`

/** Creates a stock document and processes it up to the status `end`. */
export function write(company: Company, user: Employee, direction: Direction, body: Body, end: End = 'confirmed') {
  // Number(out) is also the index into the pair of operation names, 0 for incoming and 1 for
  // outgoing, so the incoming name must come first in both pairs. An outgoing draft therefore goes
  // to outSubStorage.
  const out = direction === OUT
  const names = end === 'draft' ? ['subStorage', 'outSubStorage'] : ['storage', 'outStorage']
  // The body is spread last, so a caller's memo replaces the empty default. The user is both
  // operator and payee unless the body says otherwise.
  const id = perform<number>(company, user, path(names[Number(out)]), {
    attachments: [], fjList: [], memo: '', createTime: now(), payeeId: user.id, payeeType: EMPLOYEE, operatorId: user.id, ...body,
  })
  const document = stockDocuments.get(company, id)
  // A draft was never submitted and a waiting document must stay unapproved, so both stop before
  // the approval.
  if (end === 'draft' || end === 'waiting') return
  // Confirming and rejecting come after this approval. The end toConfirm matches none of the
  // conditions below, so such a document is left as the approval leaves it.
  approvalOf(document).agree(company, document)
  const [keeper] = withRole(company, 'kgry')
  if (end === 'refused') perform(company, keeper, path('reject'), { id, rejectReason: '实物数量与单据不符，请核对后重新提交' })
  if (end === 'confirmed' || end === 'cancelled') perform(company, keeper, path('confirm'), { id })
  // A cancelled document has been confirmed just before, by the condition above.
  if (end === 'cancelled') perform(company, keeper, path('cancel'), { id })
}

/** Attributes of newly received goods: one row for each piece with a serial number, one batch for other goods. */
export function rowsFor(company: Company, { serviceId, serviceNo }: Product, quantity: number) {
  const fields = fieldsOf(company, serviceId)
  const serial = fields.some(({ fieldType }) => fieldType === SERIAL)
  const [inspector] = withRole(company, 'kgry')
  const day = today()
  // Field types without an entry here get no valueName, except serial numbers, which are made for
  // each row below. For a day written as YYYY-MM-DD, slice(2, 7) keeps the two-digit year and the
  // month, so goods received in the same month share a batch number.
  const texts: Partial<Record<FieldType, string>> = {
    [FieldType.LIST]: '黑色', [FieldType.EMPLOYEE]: inspector.realName, [BATCH]: `B${day.slice(2, 7).replace('-', '')}`,
    [PRODUCED]: day, [VALID_UNTIL]: dayOf(daysAfter(now(), 365)),
  }
  // Three pieces with serial numbers give three rows of 1, other goods one row of 3. Either way
  // the rows add up to the line's quantity, which submitting demands. The callback runs once per
  // row, so newId is called anew for each piece.
  return Array.from({ length: serial ? quantity : 1 }, () => ({
    quantity: serial ? 1 : quantity,
    list: fields.map(({ fieldId, fieldType }) => ({
      fieldId,
      valueId: fieldType === FieldType.EMPLOYEE ? inspector.id : undefined,
      valueName: fieldType === SERIAL ? `${serviceNo.replace('-', '')}${newId()}` : texts[fieldType],
    })),
  }))
}

/** Receives a part of the goods of a purchase contract. */
function receive(company: Company, user: Employee, contract: Contract, part: number, end?: End) {
  const lines = contract.devo.flatMap((line) => {
    const product = products.get(company, line.serviceId)
    // Rounding up lets even a small line deliver something: 0.4 of 1 piece gives 1. The open
    // quantity is the upper limit, so 0.4 of 10 gives 4, but only 3 if no more than 3 are still
    // open.
    const quantity = Math.min(Math.ceil(line.quantity * part), openQuantity(company, line.detailId))
    if (!product.stock || quantity <= 0) return []
    const attributeList = product.openAttri ? rowsFor(company, product, quantity) : undefined
    return [{ serviceId: line.serviceId, detailId: line.detailId, quantity, price: line.untaxPrice, attributeList }]
  })
  // If everything has arrived or no product is kept in stock, no document is written.
  if (!lines.length) return
  const [{ id: whId }] = warehouses.of(company)
  write(company, user, IN, { type: PURCHASE, whId, sellsOrderId: contract.sellsOrderId, inventoryDetails: lines }, end)
}

/**
 * Takes lots in the given order until the quantity is covered. With lots of 3 and 5 and a quantity
 * of 4 it takes 3 and then 1; later lots give 0 and are dropped. If the lots hold less than the
 * quantity, the result is short.
 */
const picked = (lots: Lot[], quantity: number) => {
  let open = quantity
  return lots.flatMap(({ quantity: there, values: list }) => {
    const part = Math.min(open, there)
    open -= part
    return part > 0 ? [{ quantity: part, list, attriBuild: attriBuild(list) }] : []
  })
}

/** A document line that takes a part of a product's stock in one warehouse, with its lots. */
function taken(company: Company, { serviceId, openAttri }: Product, whId: number, part: number) {
  // Rounding down keeps the quantity within the stock for parts up to 1, but it can give 0: a part
  // of 0.2 of 4 pieces is 0.8.
  const quantity = Math.floor(onHand(company, { serviceId, whId }) * part)
  return { serviceId, quantity, ...(openAttri && { attributeList: picked(lotsAt(company, { serviceId, whId }), quantity) }) }
}

/**
 * The name must match exactly; otherwise the result is undefined.
 */
export const typeNamed = (company: Company, name: string) =>
  documentTypes.of(company).find(({ typeName }) => typeName === name)?.typeId

type Event = [daysAgo: number, run: () => void]

function purchases(company: Company, keeper: Employee): Event[] {
  const buyers = withRole(company, 'cgry')
  const [{ id: whId }] = warehouses.of(company)
  const signed = contracts.of(company).filter(({ docType, signed }) => docType === PURCHASES && signed > 0)
  return signed.flatMap((contract, index): Event[] => {
    // Days since signing, rounded to whole days, from which the ages of both events are derived.
    const ago = Math.round((Date.now() - Date.parse(contract.signTime)) / 86_400_000)
    const buyer = buyers[index % buyers.length]
    // Goods of the newest contracts have not arrived yet, and some others only partly.
    if (ago < 25) return []
    // A contract signed 30 days ago is received 18 days ago and its goods are used 10 days ago.
    // With the minimum of 25 days these are 13 and 5, so neither event falls in the future. Every
    // sixth contract brings only 40 percent.
    const came: Event = [ago - 12, () => receive(company, buyer, contract, index % 6 === 5 ? 0.4 : 1)]
    const product = products.get(company, contract.devo[0].serviceId)
    const used: Event = [ago - 20, () => {
      // Worked out inside the event, so the stock includes the receipt eight days earlier.
      const line = taken(company, product, whId, vary(index, 6, 9) / 10)
      if (!line.quantity) return
      write(company, keeper, OUT, {
        type: OTHER, whId, orderType: typeNamed(company, '其他出库'), memo: '车间领用', inventoryDetails: [line],
      })
    }]
    return [came, used]
  })
}

/** Documents of each kind and status. */
function others(company: Company, keeper: Employee): Event[] {
  const [{ id: whId }, { id: finished }] = warehouses.of(company)
  // Evaluated while the event list is being built, before any event has run. The events below use
  // indexes 0 to 14, one product each, so at least fifteen products must qualify. The largest
  // quantity, 3 + 14 = 17, is below the limit of 20.
  const loose = products.of(company).filter(({ serviceId, openAttri }) => !openAttri && onHand(company, { serviceId, whId }) > 20)
  const other = (direction: Direction, typeName: string, index: number, memo: string, end?: End) => () =>
    write(company, keeper, direction, {
      type: OTHER, whId, memo, orderType: typeNamed(company, typeName),
      inventoryDetails: [{ serviceId: loose[index].serviceId, quantity: 3 + index, price: loose[index].cost }],
    }, end)
  // The token carries the earlier price, from which submitting works out the amount. With a cost
  // of 10, a factor of 0.9 and 50 pieces, this is (9 - 10) * 50 = -50.
  const cost = (direction: Direction, index: number, factor: number, end?: End) => () => {
    const { serviceId, cost: before } = loose[index]
    const whStock = onHand(company, { serviceId, whId })
    const line = { serviceId, whStock, afterPrice: before * factor, avgPriceToken: priceToken(company, serviceId, before) }
    write(company, keeper, direction, { type: COST, whId, memo: '运费分摊', inventoryDetails: [line] }, end)
  }
  return [
    [64, other(IN, '盘盈入库', 0, '年中盘点')],
    [58, other(OUT, '盘亏出库', 1, '年中盘点')],
    [40, other(OUT, '报废出库', 2, '搬运中损坏')],
    [33, other(IN, '赠品入库', 3, '供应商随货赠送', 'cancelled')],
    [21, other(OUT, '样品领用', 4, '展会样品')],
    [19, cost(IN, 5, 1.1)],
    [17, cost(OUT, 6, 0.9)],
    [9, other(IN, '退料入库', 7, '', 'refused')],
    [8, other(OUT, '样品领用', 8, '客户试用', 'refused')],
    [3, other(IN, '其他入库', 9, '', 'toConfirm')],
    [3, other(OUT, '报废出库', 10, '', 'toConfirm')],
    [2, cost(IN, 11, 1.05, 'waiting')],
    [1, other(OUT, '样品领用', 12, '客户试用', 'waiting')],
    [1, other(IN, '其他入库', 13, '', 'draft')],
    [0, other(OUT, '其他出库', 14, '', 'draft')],
    ...[0, 1].map((index): Event => [30 - index * 10, () => {
      // Searched when the event runs, 30 and 20 days ago, and relies on the second warehouse
      // holding a product with attributes.
      const machine = products.of(company).find(({ openAttri, serviceId }) =>
        openAttri && onHand(company, { serviceId, whId: finished }))!
      const orderType = typeNamed(company, '样品领用')
      write(company, keeper, OUT, {
        type: OTHER, whId: finished, orderType, inventoryDetails: [taken(company, machine, finished, 0.2)],
      })
    }]),
  ]
}

/** Recent returns to suppliers, and recent receipts of purchases. */
function latest(company: Company): Event[] {
  const buyers = withRole(company, 'cgry')
  const [{ id: whId }] = warehouses.of(company)
  const [keeper] = withRole(company, 'kgry')
  const back = (skip: number, end?: End) => () => {
    // Products with attributes are left out, so the return needs no lots. More than one piece must
    // be there, so that returning one does not empty the stock. The skip counts back from the end
    // of the list, which must be longer than the skip.
    const received = stockDocuments.of(company).filter(({ type, direction, status, inventoryDetails: [line] }) =>
      type === PURCHASE && direction === IN && status === CONFIRMED && !products.get(company, line.serviceId).openAttri &&
      onHand(company, { serviceId: line.serviceId, whId }) > 1)
    const { sellsOrderId, inventoryDetails: [{ serviceId, detailId }] } = received[received.length - 1 - skip]
    const line = { serviceId, detailId, quantity: 1 }
    write(company, keeper, OUT, { type: PURCHASE, whId, sellsOrderId, memo: '来料不良', inventoryDetails: [line] }, end)
  }
  // Computed once, when latest is called. filter returns a new array, so reversing it leaves the
  // stored contracts in their order.
  const open = contracts.of(company).filter(({ docType, status, devo }) =>
    docType === PURCHASES && status === RUNNING && devo.some(({ detailId }) => openQuantity(company, detailId) > 0)).reverse()
  const arriving = (index: number, part: number, end: End) => () =>
    open[index] && receive(company, buyers[index % buyers.length], open[index], part, end)
  return [
    [12, back(3)], [5, back(5)], [2, back(8, 'waiting')],
    [4, arriving(4, 0.5, 'confirmed')], [2, arriving(3, 1, 'toConfirm')], [1, arriving(2, 0.3, 'waiting')],
  ]
}

demoData((company) => {
  if (!stockOn(company)) return
  const [keeper] = withRole(company, 'kgry')
  // Larger ages come first. The sort is stable, so events of the same day keep the order in which
  // they are listed.
  const run = (events: Event[]) => events.sort(([a], [b]) => b - a).forEach(([ago, event]) => at(daysAgo(ago), event))
  run([...purchases(company, keeper), ...others(company, keeper)])
  // A separate run, because latest picks its open contracts immediately and must see what the
  // receipts of the first run left open.
  run(latest(company))
})
