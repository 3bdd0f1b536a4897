/*
 * Records the issued invoice of an approved application, voids it, and lists both for the finance
 * staff. Registering moves the row to INVOICED and books it in the ledger under its invoiceId;
 * voiding finds the same entries by that id and takes them back, together with the amount that the
 * application had reserved. The status checks keep an invoice from being booked or voided twice.
 */
import {
  APPROVED, CANCELLED, COMPLETED, INVOICED, INVOICING, RECEIVED, SENT, type RegistrationRow,
} from '../../src/invoice/records'
import { isOneOf } from '../../src/shell/status'
import {
  attachments, book, nameOf, now, page, post, refuse, releaseParts, reply, shares, textOf, timeOf, unbook, type Company,
} from '../core'
import { agreedOf } from '../sales'
import { applications, approval, found, type Row } from './applications'

/** Books an invoice on its contracts. An invoice by amount has none and is only booked on the customer. */
function bookInvoice(company: Company, { invoiceId: documentId, relatedId: partnerId, lines, ...row }: Row) {
  const common = { kind: 'invoiceOut', partnerId, documentId, date: row.invoiceDate ?? now() } as const
  // Without lines the loop below does nothing, so this is the only entry, credited to the
  // applicant.
  if (!lines.length) book(company, { ...common, amount: row.invoiceMoney, employeeId: row.userId })
  // Split the tax of the invoice, so that the lines add up to it.
  const taxes = shares(Number(row.tax) || 0, lines.map((line) => line.currentInvoice))
  lines.forEach(({ sellsOrderId: contractId, currentInvoice }, at) => {
    // The entry goes to the employee and project of the contract, who may differ from the
    // applicant.
    const { suserId: employeeId, projectId } = agreedOf(company, contractId)
    book(company, { ...common, amount: currentInvoice, tax: taxes[at], employeeId, projectId, contractId })
  })
}

const MAY_REGISTER = 'tm:register:add'

post('/api/tm/updateRegister', MAY_REGISTER, (call) => {
  const { company, body } = call
  const row = applications.get(company, body.invoiceId)
  if (!isOneOf(row.status, APPROVED, INVOICING)) refuse('只能登记待开票的申请')
  // A missing number is refused while this object is still being built, so the row has not been
  // changed at that point.
  Object.assign(row, {
    status: INVOICED, invoiceDate: timeOf(body.invoiceDate) || now(), invoiceCode: textOf(body.invoiceCode),
    invoceNumber: textOf(body.invoceNumber) || refuse('请填写发票号码！'), invoiceFiles: attachments(company, body.fjList),
  })
  // Must follow the assignment, since the booking takes its date from invoiceDate.
  bookInvoice(company, row)
  approval.note(call, row, '开票登记')
  return reply('登记成功！')
})

post('/api/tm/updateObsolete', 'tm:register:cancel', (call) => {
  const { company, body } = call
  const ids: unknown[] = body.ids ?? []
  for (const row of ids.map((id) => applications.get(company, id))) {
    // Once an invoice is sent, received or completed, it can no longer be voided here.
    if (row.status !== INVOICED) refuse('只能作废已开票的申请')
    row.status = CANCELLED
    // The reservation and the ledger entries are separate records. Without the first call the
    // amount would stay unavailable; without the second it would still count as invoiced.
    releaseParts(company, row.invoiceId)
    unbook(company, row.invoiceId)
    approval.note(call, row, '作废')
  }
  return reply('发票已作废！')
})

const TO_INVOICE = [APPROVED, INVOICING]
const DONE = [INVOICED, SENT, RECEIVED, COMPLETED]
/** The statuses shown in each tab of the list. */
const tabs: Record<string, number[]> = { 1: TO_INVOICE, 2: DONE }

post('/api/tm/selectRegister', [MAY_REGISTER, 'tm:register:cancel'], ({ company, body }) => {
  // A missing or unknown tab shows the rows of both.
  const wanted = tabs[String(body.status)] ?? [...TO_INVOICE, ...DONE]
  // Cancelled rows appear only when no tab is chosen, and only with an invoiceDate, which means
  // that they were registered before.
  const rows = found(company, body).filter(({ status, invoiceDate }) =>
    wanted.includes(status) || (!body.status && status === CANCELLED && !!invoiceDate))
  return page(rows, body, (row): RegistrationRow => {
    const { invoiceId, invoiceNo, invoiceMoney, status, invoiceType, orelatedName, orelatedNsrsbh, userId } = row
    return { invoiceId, invoiceNo, invoiceMoney, status, invoiceType, orelatedName, orelatedNsrsbh, claimer: nameOf(userId) }
  })
})
