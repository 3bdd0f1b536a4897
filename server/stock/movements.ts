/*
 * Serves two reports on goods movements: a list of single movements and a summary for each
 * product. Both start from found, which filters by product and place but leaves the time to its
 * caller, since the summary also needs what happened before its period. Sums of movements are
 * balances with a sign; signOf turns them into the figures shown for each type. The value of stock
 * in one place depends on the average price in the whole company, so the summary loads the
 * movements of all places and narrows them down later.
 */
import Decimal from 'decimal.js'
import { stockKinds } from '../../src/kits/goods/kindTable'
import { IN, OUT, summaryGroups, type Direction, type SummaryGroup } from '../../src/kits/goods/records'
import type { StockFigure, StockMovement, StockSummary } from '../../src/stock/records'
import { between, byKey, nameOf, newestFirst, page, post, search, sum, type Body, type Company } from '../core'
import { isAt, movements, quantityOf, TRANSFER } from '../goods'
import { products, warehouses } from '../masterdata'
import { valueOfPart } from './onHand'

type Movement = ReturnType<typeof movements.of>[number]

/**
 * Cost adjustments have an amount but no quantity, so a quantity of 0 gives the price 0 instead of
 * a division by zero. Otherwise 10 for 3 pieces gives 3.3333.
 */
const price = (quantity: number, amount: number) =>
  quantity ? new Decimal(amount).div(quantity).toDecimalPlaces(4).toNumber() : 0

/** The movements that match the filters of a report, except for the time range. */
function found(company: Company, { keyword, projectId, whId }: Body) {
  const named = search(products.of(company), keyword, 'serviceNo', 'serviceName', 'specification')
  const known = new Set(named.map(({ serviceId }) => serviceId))
  return movements.of(company).filter((one) => known.has(one.serviceId) && isAt({ projectId, whId })(one))
}

/** Reports show outgoing goods as positive numbers, next to their type. Transfers keep the sign, since both sides are listed. */
const signOf = ({ direction, type }: Pick<Movement, 'direction' | 'type'>) => (direction === IN || type === TRANSFER ? 1 : -1)

/** Groups the lots of a document line into one row. */
const keyOf = ({ documentId, lineId, serviceId, whId, type, quantity, takenBack, takesBack, time }: Movement) =>
  [documentId, lineId, serviceId, whId, type === TRANSFER && quantity > 0, takenBack && time, takesBack].join()

post('/api/wareHouse/whInventoryAll/inboundAndOutboundDetail', 'rpt:wh:detail:view', ({ company, body }) => {
  const rows = found(company, body).filter(({ time }) => between(time, body.beginTime, body.endTime))
  // The movements of a group share document line, product, warehouse and type, so the first one
  // can supply these columns for the whole row.
  const lines = [...byKey(rows, keyOf).values()].map((group) => ({ group, time: group[0].time }))
  return page(newestFirst(lines, 'time'), body, ({ group }): StockMovement => {
    const { serviceId, whId, direction, type, documentNo, operatorId, time } = group[0]
    const { serviceName, specification, fjList } = products.get(company, serviceId)
    // Two outgoing lots of -3 and -2 are shown as 5, while a transfer of -5 stays -5. The amount
    // gets the same sign, so the price is not affected.
    const quantity = signOf(group[0]) * quantityOf(group)
    const amount = signOf(group[0]) * sum(group, (one) => one.amount)
    return {
      serviceName, specification, direction, type, inventoryNo: documentNo, createTime: time, quantity,
      avgPrice: price(quantity, amount), sumAmount: amount, attachments: fjList,
      whName: warehouses.find(company, whId)?.name ?? '', operator: nameOf(operatorId),
    }
  })
})

/**
 * Transfers are sorted out before the lookup by kind. Both of their directions fall into one
 * group, which makes its quantity the net of the two.
 */
const nameOfGroup = ({ direction, type }: Movement): SummaryGroup =>
  (type === TRANSFER ? 'transferWh' : stockKinds[type].group[direction])

/**
 * The sign of the first movement is used for the whole set, so pass only movements that share one
 * sign. An empty set gives zeros.
 */
function figure(rows: Movement[]): StockFigure {
  const sign = rows.length ? signOf(rows[0]) : 1
  const [quantity, amount] = [sign * quantityOf(rows), sign * sum(rows, (one) => one.amount)]
  return { quantity, price: price(quantity, amount), amount }
}

/**
 * Unlike figure, this leaves the sums as they are, because it describes a balance and not a flow.
 */
const whole = (rows: Movement[]): StockFigure => {
  const [quantity, amount] = [quantityOf(rows), sum(rows, (one) => one.amount)]
  return { quantity, price: price(quantity, amount), amount }
}

/** The stock in a place after these movements of a product, at the average price of the company's whole stock at that time. */
function stockIn(isHere: (row: Movement) => boolean, rows: Movement[]): StockFigure {
  // If the company has 10 pieces worth 50 and 4 of them are here, the result is 4 pieces at 5,
  // worth 20.
  const [all, here] = [whole(rows), rows.filter(isHere)]
  const quantity = quantityOf(here)
  return { quantity, price: quantity ? all.price : 0, amount: valueOfPart(quantity, all) }
}

post('/api/wareHouse/whInventoryAll/inboundAndOutboundSummary', 'rpt:wh:summary:view', ({ company, body }) => {
  const { keyword, projectId, whId } = body
  const isHere = isAt({ projectId, whId })
  // Only the keyword is passed on. Filtering by warehouse or project here would distort the
  // average price that stockIn takes from all rows.
  const upTo = found(company, { keyword }).filter(({ time }) => between(time, '', body.endTime))
  return [...byKey(upTo, ({ serviceId }) => serviceId).values()].flatMap((rows): StockSummary[] => {
    // A movement exactly at beginTime belongs to the period, not to the opening stock. Without a
    // beginTime the opening stock is empty and everything counts as the period.
    const before = body.beginTime ? rows.filter(({ time }) => time < body.beginTime) : []
    const during = rows.filter((row) => isHere(row) && !before.includes(row))
    const opening = stockIn(isHere, before)
    // Leaves out products that neither moved here in the period nor had stock or value here before
    // it.
    if (!during.length && !opening.quantity && !opening.amount) return []
    const { serviceName, specification } = products.get(company, rows[0].serviceId)
    const groups = Object.fromEntries(Object.keys(summaryGroups).map((name) =>
      [name, figure(during.filter((row) => nameOfGroup(row) === name))])) as Record<SummaryGroup, StockFigure>
    // Count only the net quantity of transfers: those between the selected warehouses cancel out.
    const transferred = groups.transferWh.quantity
    // Transfers are excluded, since their net is added once below. A net of 5 raises thisIn by 5
    // and leaves thisOut alone, because Math.min(5, 0) is 0.
    const moved = (direction: Direction) =>
      quantityOf(during.filter((row) => row.type !== TRANSFER && row.direction === direction))
    return [{
      serviceName, specification, ...groups, opening, ending: stockIn(isHere, rows),
      thisIn: new Decimal(moved(IN)).plus(Math.max(transferred, 0)).toNumber(),
      thisOut: new Decimal(moved(OUT)).plus(Math.min(transferred, 0)).toNumber(),
    }]
  })
})
