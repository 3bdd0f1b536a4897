import { difference, quotient, sum } from '@/components/decimal'
import { editedIn } from '@/components/document/conflicts'
import type { GoodsLine } from '@/kits/goods/settings'
import { stockOn } from '@/shell/session'
import type { DeliveryLine } from './records'

type Figures = 'recordId' | 'recordUnit' | 'recordAmount' | 'recordUndeliverUnit' | 'recordUndeliverAmount'

/** A line as the form holds it: whatever comes back has no sign here. */
export interface Line extends GoodsLine, Omit<DeliveryLine, Figures | 'attributeList' | 'openAttri' | 'serviceUnit'> {
  serviceNo: string
  specification: string
  /** What is open of it together with what it holds itself. */
  whole: number
  wholeAmount: number
  /** A stored line is not raised above what it held, a new one not above the whole. */
  most: number
  mostAmount: number
  /** What is left after it. */
  left: number
  leftAmount: number
  /** The server has stored what is left of a return below 0, too. */
  leftBelow: boolean
  /** On hand in the warehouse. */
  whNum?: number
}

export const editedLine = editedIn<Line>(['detailId', 'quantity', 'amount'], {}, 'id')

/** Its attributes tell how much of it moves. */
const isTracked = ({ openAttri }: Pick<GoodsLine, 'openAttri'>) => stockOn() && Number(openAttri) === 1

/** What follows from the quantity and the amount of a line. Whoever takes all of it takes the last cent, too. */
export function follow(line: Line) {
  if (!isTracked(line) && sum([line.quantity]) > line.most) line.quantity = line.most
  if (sum([line.quantity]) === line.most || sum([line.amount]) > line.mostAmount) line.amount = line.mostAmount
  line.left = difference(line.whole, line.quantity)
  line.leftAmount = difference(line.wholeAmount, line.amount)
}

/** A line that the server has stored or, without an id, one that is proposed as a whole. */
export function lineOf(record: DeliveryLine, returns: boolean): Line {
  const { recordId: id, recordUnit, recordAmount, recordUndeliverUnit, recordUndeliverAmount, attributeList, ...goods } = record
  const sized = (figure: number | null) => (returns && id ? Math.abs(sum([figure])) : sum([figure]))
  const [quantity, amount] = [sized(recordUnit), sized(recordAmount)]
  const whole = Math.max(sum([quantity, sized(recordUndeliverUnit)]), 0)
  const wholeAmount = Math.max(sum([amount, sized(recordUndeliverAmount)]), 0)
  const [most, mostAmount] = quantity > 0 ? [quantity, amount] : [whole, wholeAmount]
  // Attributes are for the user to choose.
  const proposed = !id && !isTracked(goods)
  const line = {
    ...goods, id, attributeList: attributeList ?? [], whole, wholeAmount, most, mostAmount,
    leftBelow: returns && sum([recordUndeliverUnit]) < 0, price: quotient(mostAmount, most),
    quantity: proposed ? whole : quantity, amount: proposed ? wholeAmount : amount,
  }
  return { ...line, left: difference(whole, line.quantity), leftAmount: difference(wholeAmount, line.amount) }
}

/** The line as it travels. Whoever does not see its amounts sends them only if the server has told them. */
export function recordOf(line: Line, returns: boolean, sees: boolean) {
  const {
    id, quantity, amount, left, leftAmount, price: _price, whole: _whole, wholeAmount: _wholeAmount, most: _most,
    mostAmount: _mostAmount, leftBelow, ...record
  } = line
  const signed = (figure: Line['quantity'], negative = returns) => (negative ? difference(0, figure) : sum([figure]))
  const told = sees || !!line.mostAmount
  return {
    ...record,
    ...(id && { recordId: id }),
    recordUnit: signed(quantity),
    recordAmount: told ? signed(amount) : null,
    recordUndeliverUnit: signed(left, leftBelow),
    recordUndeliverAmount: told ? signed(leftAmount, leftBelow) : null,
  }
}
