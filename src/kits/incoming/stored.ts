import { reactive } from 'vue'
import { recordOf } from '@/shell/http'
import { readInvoice } from './api'
import type { IncomeInvoice } from './records'
import type { InvoiceDraft } from './rules'

interface RecordWithInvoice {
  invoiceId?: number | string | null
  /** The invoice in the form, once it has been loaded or entered. */
  jxfp?: InvoiceDraft | null
}

/**
 * Loads the stored invoice of a record into the form that edits the record. Disable saving until `ready`: a record that is saved
 * without its invoice loses it. An invoice that is in the form already is not loaded again, to keep the user's changes.
 */
export function useStoredInvoice(record: RecordWithInvoice) {
  const invoice = reactive({ ready: true, failure: '', load })

  async function load() {
    if (!record.invoiceId || Object.keys(record.jxfp ?? {}).length) return
    Object.assign(invoice, { ready: false, failure: '' })
    const { status, message, data } = await readInvoice(record.invoiceId)
    const stored = status === 200 ? recordOf<IncomeInvoice>(data) : undefined
    if (stored) record.jxfp = stored
    Object.assign(invoice, { ready: !!stored, failure: stored ? '' : (status !== 200 && message) || '发票不存在或已被删除' })
  }
  void load()

  return invoice
}
