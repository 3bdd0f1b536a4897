import { difference, product, quotient, round, sum, type Num } from '@/components/decimal'
import { saves } from '@/components/document/send'
import { call, type Envelope } from '@/shell/http'
import { can } from '@/shell/session'
import { dateFormat } from '@/shell/format'
import { MONEY, REPORTED, type Delivered, type MonthRecord } from './records'

/** Quantity and amount of a month, and the remainder of the service after it. */
type Figures = { [Key in keyof Delivered]: number }

export const wholeOf = ({ recordUnit, recordUndeliverUnit, recordAmount, recordUndeliverAmount }: Delivered) =>
  ({ quantity: sum([recordUnit, recordUndeliverUnit]), amount: sum([recordAmount, recordUndeliverAmount]) })

export type Whole = ReturnType<typeof wholeOf>

const figures = (whole: Whole, recordUnit: number, recordAmount: number): Figures => ({
  recordUnit, recordAmount, recordUndeliverUnit: difference(whole.quantity, recordUnit),
  recordUndeliverAmount: difference(whole.amount, recordAmount),
})

const within = (value: Num, most: number) => Math.min(Math.max(sum([value]), 0), most)
/** Converts a quantity into an amount, or the reverse. If `value` equals `of`, returns `whole` undivided, since `of` may be 0. */
const part = (value: number, of: number, whole: number) => (value === of ? whole : round(quotient(product(whole, value), of)))

/** Figures of a month for an entered quantity. */
export function byQuantity(whole: Whole, typed: Num) {
  const quantity = within(typed, whole.quantity)
  return figures(whole, quantity, part(quantity, whole.quantity, whole.amount))
}

/** Figures of a month for an entered amount. If the quantity rounds to the whole quantity, the whole amount is reported. */
export function byAmount(whole: Whole, typed: Num) {
  const amount = within(typed, whole.amount)
  const quantity = part(amount, whole.amount, whole.quantity)
  return figures(whole, quantity, quantity === whole.quantity ? whole.amount : amount)
}

/** The stored figures, for a month that the user has not changed. */
export const figuresOf = ({ recordUnit, recordAmount, recordUndeliverUnit, recordUndeliverAmount }: Delivered): Figures => ({
  recordUnit, recordUndeliverUnit, recordAmount: recordAmount ?? 0, recordUndeliverAmount: recordUndeliverAmount ?? 0,
})

type Reported = Pick<MonthRecord, 'recordId' | 'deliverId' | 'oparateTime' | 'bz' | 'fjList'>

/** The month for the request. With `saveOnly` it is only saved, and not reported yet. */
export function monthOnWire({ recordId, deliverId, oparateTime, bz, fjList }: Reported, done: Figures, saveOnly = false) {
  const hasAmounts = can(MONEY) || done.recordAmount || done.recordUndeliverAmount
  const money = hasAmounts ? {} : { recordAmount: null, recordUndeliverAmount: null }
  return {
    recordId, deliverId, ...done, ...money, bz: bz ?? '', fjList: fjList ?? [], status: REPORTED, source: '', rejectReason: '',
    allset: done.recordUndeliverUnit ? 0 : 1, qj: dateFormat(oparateTime, 'YYYY年MM月'), bctag: saveOnly,
  }
}

/** Sends one request per row, all at the same time. Returns the rejected rows and the reason for the first of them. */
export async function sendEach<Row>(path: string, rows: Row[], bodyOf: (row: Row) => object) {
  const answers: Envelope[] = await Promise.all(rows.map((row) => call(path, bodyOf(row), { changes: true, quiet: true })))
  const refused = rows.filter((_, at) => answers[at].status !== 200)
  // Reload other lists with these months. A request may have changed its month even if the answer was lost.
  saves.count++
  return { refused, reason: answers.find(({ status }) => status !== 200)?.message ?? '' }
}
