import { reactive } from 'vue'
import { recordOf } from '@/shell/http'
import { readInvoice } from './api'
import type { IncomeInvoice } from './records'
import type { InvoiceDraft } from './rules'

interface Holder {
  invoiceId?: number | string | null
  /** What a form has made of the invoice since it was read. */
  jxfp?: InvoiceDraft | null
}

/**
 * Reads the stored invoice of a record that a form is about to change: the record can be saved only once it is there. One
 * that was changed already is not read again, and so does not come back.
 */
export function useStoredInvoice(record: Holder) {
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
