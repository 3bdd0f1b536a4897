import { product as times, quotient, round, sum } from '@/components/decimal'
import type { Product } from '@/masterdata/records'
import { can } from '@/shell/session'
import { asNew } from '../attributes/attributes'
import type { AttributeRecord } from '../attributes/records'
import type { GoodsLine, GoodsSettings } from './settings'

/** Fields of a stored line that refer to its document. */
interface Stored {
  inventoryId?: unknown
  transferId?: unknown
  direction?: unknown
}

export type Figure = 'quantity' | 'price' | 'amount'

export const lineAmount = ({ quantity, price }: Pick<GoodsLine, 'quantity' | 'price'>) => round(times(quantity, price))

export const seesMoney = ({ money }: Pick<GoodsSettings, 'money'>) => !money || can(money)

/** True if the quantity of a line is the sum of its attribute rows. */
export const tracked = ({ openAttri }: GoodsLine, { attributes }: Pick<GoodsSettings, 'attributes'>) =>
  !!attributes && Number(openAttri) === 1

/** Sets one figure of a line. A new amount updates the quantity, a new quantity or price updates the amount. */
export function retype(
  line: GoodsLine, figure: Figure, value: GoodsLine[Figure], settings: Pick<GoodsSettings, 'amountTyped'> = {},
) {
  const same = sum([line[figure]]) === sum([value])
  line[figure] = value
  // Keep the other figures if nothing has changed, or if the user types the amount and there is no price to calculate with.
  if (same || (settings.amountTyped && !sum([line.price]))) return
  if (figure === 'amount') line.quantity = round(quotient(value, line.price))
  else line.amount = lineAmount(line)
}

/** Sets the attribute rows of a line, and its quantity to their exact sum. */
export function divide(line: GoodsLine, rows: AttributeRecord[], settings?: Pick<GoodsSettings, 'amountTyped'>) {
  line.attributeList = rows
  retype(line, 'quantity', sum(rows.map(({ quantity }) => quantity)), settings)
}

/** A new line for a chosen product, without any values of the previous product. */
export function lineOf(product: Product, settings: GoodsSettings): GoodsLine {
  const { serviceId, serviceNo, serviceName, specification, serviceUnit, openAttri, whStock = 0, fjList } = product
  const { attachments = [] } = product as { attachments?: Product['fjList'] }
  const line = {
    serviceId, serviceNo, serviceName, specification, serviceUnit, openAttri, whStock, fjList, attachments,
    quantity: 1, price: settings.priceTyped && !seesMoney(settings) ? '' : product.price, attributeList: [],
  }
  if (tracked(line, settings)) line.quantity = 0
  return { ...line, amount: lineAmount(line) }
}

/** Copies lines for another document, without the ids of stored lines, documents and attribute values. */
export const newLines = <Line extends GoodsLine>(lines: Line[]) =>
  lines.map((line: Line & Stored) => {
    const { id: _line, inventoryId: _document, transferId: _transfer, direction: _direction, attributeList, ...rest } = line
    return { ...rest, ...(attributeList && { attributeList: asNew(attributeList) }) } as Line
  })

/** Removes the chosen lots from all lines, since another warehouse has other lots. */
export const withoutLots = <Line extends GoodsLine>(lines: Line[], settings: GoodsSettings<Line>) =>
  lines.map((line) => {
    if (settings.attributes !== 'lots' || !tracked(line, settings)) return line
    const emptied = { ...line }
    divide(emptied, [], settings)
    settings.follow?.(emptied)
    return emptied
  })

export const totalQuantity = (lines: GoodsLine[]) => sum(lines.map(({ quantity }) => quantity))
export const totalAmount = (lines: GoodsLine[]) => sum(lines.map(({ amount }) => amount))
