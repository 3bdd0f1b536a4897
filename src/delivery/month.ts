import { difference, product, quotient, round, sum, type Num } from '@/components/decimal'
import { saves } from '@/components/document/send'
import { call, type Envelope } from '@/shell/http'
import { can } from '@/shell/session'
import { dateFormat } from '@/shell/format'
import { MONEY, REPORTED, type Delivered, type MonthRecord } from './records'

/** Quantity and amount of a month, and what is left of the service after it. */
type Figures = { [Key in keyof Delivered]: number }

export const wholeOf = ({ recordUnit, recordUndeliverUnit, recordAmount, recordUndeliverAmount }: Delivered) =>
  ({ quantity: sum([recordUnit, recordUndeliverUnit]), amount: sum([recordAmount, recordUndeliverAmount]) })

export type Whole = ReturnType<typeof wholeOf>

const figures = (whole: Whole, recordUnit: number, recordAmount: number): Figures => ({
  recordUnit, recordAmount, recordUndeliverUnit: difference(whole.quantity, recordUnit),
  recordUndeliverAmount: difference(whole.amount, recordAmount),
})

const within = (value: Num, most: number) => Math.min(Math.max(sum([value]), 0), most)
/** Where there is nothing to divide by, the other figure is none. */
const part = (value: number, of: number, whole: number) => (value === of ? whole : round(quotient(product(whole, value), of)))

/** The amount follows from the quantity, in the proportion of the whole, */
export function byQuantity(whole: Whole, typed: Num) {
  const quantity = within(typed, whole.quantity)
  return figures(whole, quantity, part(quantity, whole.quantity, whole.amount))
}

/** and the other way round. Whoever reports the whole quantity reports the whole amount. */
export function byAmount(whole: Whole, typed: Num) {
  const amount = within(typed, whole.amount)
  const quantity = part(amount, whole.amount, whole.quantity)
  return figures(whole, quantity, quantity === whole.quantity ? whole.amount : amount)
}

/** Left as it was loaded, a month stays so. */
export const figuresOf = ({ recordUnit, recordAmount, recordUndeliverUnit, recordUndeliverAmount }: Delivered): Figures => ({
  recordUnit, recordUndeliverUnit, recordAmount: recordAmount ?? 0, recordUndeliverAmount: recordUndeliverAmount ?? 0,
})

type Reported = Pick<MonthRecord, 'recordId' | 'deliverId' | 'oparateTime' | 'bz' | 'fjList'>

/** The month as it travels; `kept` is only saved, and not reported yet. */
export function monthOnWire({ recordId, deliverId, oparateTime, bz, fjList }: Reported, done: Figures, kept = false) {
  const told = can(MONEY) || done.recordAmount || done.recordUndeliverAmount
  const money = told ? {} : { recordAmount: null, recordUndeliverAmount: null }
  return {
    recordId, deliverId, ...done, ...money, bz: bz ?? '', fjList: fjList ?? [], status: REPORTED, source: '', rejectReason: '',
    allset: done.recordUndeliverUnit ? 0 : 1, qj: dateFormat(oparateTime, 'YYYY年MM月'), bctag: kept,
  }
}

/** Sends one request for each row, all at once. Answers the rows that were refused, and the reason for the first of them. */
export async function sendEach<Row>(path: string, rows: Row[], bodyOf: (row: Row) => object) {
  const answers: Envelope[] = await Promise.all(rows.map((row) => call(path, bodyOf(row), { changes: true, quiet: true })))
  const refused = rows.filter((_, at) => answers[at].status !== 200)
  // Other lists show these months, too. Without an answer one may have been changed all the same.
  saves.count++
  return { refused, reason: answers.find(({ status }) => status !== 200)?.message ?? '' }
}
