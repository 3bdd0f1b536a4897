/*
 * Reads one receipt by its id and opens it in a sheet whose component comes from a dynamic import.
 * The sheet is handed only the id, so a caller needs no loaded receipt to show one.
 */
import type { Attachment } from '@/components/files/attachment'
import { openSheet } from '@/shell/covers'
import { call } from '@/shell/http'
import { late } from '@/shell/late'

const ReceiptSheet = late(() => import('./ReceiptSheet.vue'))

export interface Receipt {
  relatedName: string
  receivAmount: number
  paymentMethod: string
  receivTime: string
  accountName: string
  bankAccount: string
  referNo: string
  orderNo: string
  subName: string
  skType: number
  rluserName: string
  projectName: string
  /**
   * The open amount, still to be written off; the entries of `list` carry what already is.
   */
  notWriteOff: number
  /** What it has been written off against. */
  list?: {
    detailName: string
    writeoffAmount: number
    writeoffDate: string
    receivableNo: string
    termName: string
  }[]
  note: string
  fjList?: Attachment[]
}

export const fsonereceipt = (receivId: number | string) =>
  call<Receipt>('/api/fs/fsonereceipt', { receivId }, { quiet: true })

/** Shows money that came in, over the document that names it. */
export const showReceipt = (receivId: number | string) => openSheet<void>(ReceiptSheet, { receivId })
