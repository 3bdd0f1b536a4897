import { difference, quotient, sum } from '@/components/decimal'
import { editedIn } from '@/components/document/conflicts'
import type { GoodsLine } from '@/kits/goods/settings'
import { stockOn } from '@/shell/session'
import type { DeliveryLine } from './records'

type Figures = 'recordId' | 'recordUnit' | 'recordAmount' | 'recordUndeliverUnit' | 'recordUndeliverAmount'

/** A line of the form. The figures of returns are positive here, but negative on the server. */
export interface Line extends GoodsLine, Omit<DeliveryLine, Figures | 'attributeList' | 'openAttri' | 'serviceUnit'> {
  serviceNo: string
  specification: string
  /** Quantity and amount of this line plus the open remainder of the contract line. */
  whole: number
  wholeAmount: number
  /** Maximum quantity and amount: the stored ones or, for a new line, `whole` and `wholeAmount`. */
  most: number
  mostAmount: number
  /** Remainder of the contract line after this line. */
  left: number
  leftAmount: number
  /** For returns: the server has stored the remainder as a negative number, too. */
  leftBelow: boolean
  /** On hand in the warehouse. */
  whNum?: number
}

export const editedLine = editedIn<Line>(['detailId', 'quantity', 'amount'], {}, 'id')

/** True if the quantity is the sum of the attribute rows. */
const isTracked = ({ openAttri }: Pick<GoodsLine, 'openAttri'>) => stockOn() && Number(openAttri) === 1

/** Applies the limits of a line and updates its remainder. The full quantity always has the full amount, to the cent. */
export function follow(line: Line) {
  if (!isTracked(line) && sum([line.quantity]) > line.most) line.quantity = line.most
  if (sum([line.quantity]) === line.most || sum([line.amount]) > line.mostAmount) line.amount = line.mostAmount
  line.left = difference(line.whole, line.quantity)
  line.leftAmount = difference(line.wholeAmount, line.amount)
}

/** Creates a line of the form from a stored line or, without an id, a new line with the full open quantity. */
export function lineOf(record: DeliveryLine, returns: boolean): Line {
  const { recordId: id, recordUnit, recordAmount, recordUndeliverUnit, recordUndeliverAmount, attributeList, ...goods } = record
  const sized = (figure: number | null) => (returns && id ? Math.abs(sum([figure])) : sum([figure]))
  const [quantity, amount] = [sized(recordUnit), sized(recordAmount)]
  const whole = Math.max(sum([quantity, sized(recordUndeliverUnit)]), 0)
  const wholeAmount = Math.max(sum([amount, sized(recordUndeliverAmount)]), 0)
  const [most, mostAmount] = quantity > 0 ? [quantity, amount] : [whole, wholeAmount]
  // Products with attributes have no default quantity, since the user chooses the lots.
  const proposed = !id && !isTracked(goods)
  const line = {
    ...goods, id, attributeList: attributeList ?? [], whole, wholeAmount, most, mostAmount,
    leftBelow: returns && sum([recordUndeliverUnit]) < 0, price: quotient(mostAmount, most),
    quantity: proposed ? whole : quantity, amount: proposed ? wholeAmount : amount,
  }
  return { ...line, left: difference(whole, line.quantity), leftAmount: difference(wholeAmount, line.amount) }
}

/** The line for the request. If the user may not see amounts, they are sent only if the server has returned them. */
export function recordOf(line: Line, returns: boolean, seesAmounts: boolean) {
  const {
    id, quantity, amount, left, leftAmount, price: _price, whole: _whole, wholeAmount: _wholeAmount, most: _most,
    mostAmount: _mostAmount, leftBelow, ...record
  } = line
  const signed = (figure: Line['quantity'], negative = returns) => (negative ? difference(0, figure) : sum([figure]))
  const hasAmounts = seesAmounts || !!line.mostAmount
  return {
    ...record,
    ...(id && { recordId: id }),
    recordUnit: signed(quantity),
    recordAmount: hasAmounts ? signed(amount) : null,
    recordUndeliverUnit: signed(left, leftBelow),
    recordUndeliverAmount: hasAmounts ? signed(leftAmount, leftBelow) : null,
  }
}
