import type { Attachment } from '@/components/files/attachment'
import { DATE_TIME, dateFormat, timeNow } from '@/shell/format'

type Id = number | string

/** Form fields that receipts and payments have in common (see `MoneyCells.vue`). */
export interface MoneyEntry {
  /** The company's account: its id, its text on the screen and its number. */
  bankId: Id
  accountText: string
  bankAccount: string
  paymentId: Id
  paymentMethod: string
  date: string
  note: string
  fjList: Attachment[]
}

export const newEntry = (): MoneyEntry => ({
  bankId: '', accountText: '', bankAccount: '', paymentId: '', paymentMethod: '', date: timeNow(),
  note: '', fjList: [],
})

/** These fields as the server expects them for a receipt. */
export const receiptBody = ({ bankId, paymentId, date, note, fjList }: MoneyEntry) => ({
  bankId, paymentId: paymentId || undefined, receivTime: dateFormat(date, DATE_TIME), note, fjList,
})
