import type { Attachment } from '@/components/files/attachment'
import { DATE_TIME, dateFormat, timeNow } from '@/shell/format'

type Id = number | string

/** What is entered where the company receives or pays money. */
export interface MoneyEntry {
  /** The company's own account, as it is shown, and its number. */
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

/** The part of a receipt that comes from here. */
export const receiptBody = ({ bankId, paymentId, date, note, fjList }: MoneyEntry) => ({
  bankId, paymentId: paymentId || undefined, receivTime: dateFormat(date, DATE_TIME), note, fjList,
})
