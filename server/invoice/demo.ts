/*
 * Fills a demo company with invoice applications by sending the requests that the endpoints take,
 * so their checks and bookings apply here too. The first loop turns settlements into applications
 * by contract and hands the approved ones to issue; the second applies by amount for customers
 * with uninvoiced payments. The loops must keep this order, because applications by contract lower
 * the result of paidWithoutInvoice. Choices depend on index and age instead of chance, which gives
 * a repeatable mix of statuses.
 */
import dayjs from 'dayjs'
import {
  APPROVED, BY_AMOUNT, BY_CONTRACT, COMPLETED, INVOICED, INVOICING, isElectronic, RECEIVED, SENT,
} from '../../src/invoice/records'
import {
  at, cents, daysAfter, daysAgo, demoData, employee, entries, perform, takenAmount, withRole, type Body, type Company,
  type Employee,
} from '../core'
import { partners, PARTNER, partyBank } from '../masterdata'
import { contracts, rateOf, SALES } from '../sales'
import { settledOn } from '../settlement'
import { applications, approval, type Row } from './applications'
import { paidWithoutInvoice } from './open'

const types = [1, 4, 1, 2, 4, 3]

/** The request that the editor would send. */
function bodyOf(company: Company, relatedId: number, index: number): Body {
  // A partner may have no contact, so contact can be undefined and the postal fields below need
  // their fallbacks.
  const { nsrsbh, location, phone, rcContact: [contact] } = partners.get(company, relatedId)
  const { bankName, bankAccount } = partyBank(company, PARTNER, relatedId)
  const invoiceType = types[index % types.length]
  return {
    relatedId, invoiceType, nsrsbh, rlocation: location, rphone: phone, rbankName: bankName, rbankAccount: bankAccount,
    isurgent: '0', expressFlag: index % 7 === 3 ? 2 : 1,
    ...(isElectronic(invoiceType)
      ? { email: `caiwu${index}@example.com` }
      : {
          contactName: contact?.contactName || '财务部', cphone: contact?.phone || phone, contactAddress: location,
          cpostcode: contact?.postcode || '310000',
        }),
    content: index % 6 ? '' : '请在备注栏注明合同编号',
  }
}

/** Registers, sends or completes an approved application, depending on its age in days. */
function issue(company: Company, clerk: Employee, row: Row, index: number, ago: number) {
  // A recent application with an odd index stays approved, so that some are left to register.
  if (ago < 2 && index % 2) return
  if (ago < 4 && index % 3 === 0) {
    row.status = INVOICING
    return
  }
  const number = String(24330000 + index * 37).padStart(8, '0')
  perform(company, clerk, '/api/tm/updateRegister', { invoiceId: row.invoiceId, invoiceCode: '3300231130', invoceNumber: number })
  if (index % 29 === 8) perform(company, clerk, '/api/tm/updateObsolete', { ids: [row.invoiceId] })
  // The request above changes the status of this row, so a voided invoice stops here and is not
  // sent.
  if (row.status !== INVOICED || ago < 6) return
  // Only paper invoices with expressFlag 1 get a parcel: sent at 6 to 13 days, received from 14.
  // Past 30 days the next step completes electronic ones too.
  if (!isElectronic(row.invoiceType) && row.expressFlag === 1) {
    Object.assign(row, { status: ago < 14 ? SENT : RECEIVED, expressCompany: '顺丰速运', expressNo: `SF10${number}${index}` })
  }
  if (ago > 30) row.status = COMPLETED
}

demoData((company) => {
  const [clerk = withRole(company, 'cjgly')[0]] = withRole(company, 'cwry')
  const apply = (path: string, user: Employee, body: Body) =>
    applications.get(company, perform<number>(company, user, path, body))

  // Each settlement is invoiced some days later.
  for (const [index, { contractId, amount, date }] of entries(company, 'receivable').entries()) {
    const contract = contracts.find(company, contractId)
    const user = employee(company, contract?.suserId)
    if (!contract || !user || contract.docType !== SALES) continue
    const { sellsOrderId, relatedId, orderType } = contract
    // Earlier rounds of this loop may have used up part of the same contract, so the rest is
    // calculated afresh for each entry.
    const open = cents(settledOn(company, sellsOrderId) - takenAmount(company, sellsOrderId, 'invoice'))
    const currentInvoice = Math.min(amount, open)
    // The application follows 0 to 4 days after the settlement. Settled 10 days ago with index 3
    // gives 7, which is three days later; a negative result would lie in the future and is
    // skipped.
    const ago = dayjs().diff(dayjs(date).startOf('day'), 'day') - (index % 5)
    if (currentInvoice <= 0 || ago < 0 || index % 16 === 5) continue
    const body = {
      ...bodyOf(company, relatedId, index), invoiceBase: BY_CONTRACT, rate: rateOf(contract),
      tia: [{ sellsOrderId, currentInvoice, content: orderType }],
    }
    at(daysAgo(ago), () => {
      if (ago < 8 && index % 9 === 2) return void apply('/api/tm/createInvoiceApply', user, body)
      const row = apply('/api/tm/submitInvoiceApply', user, body)
      if (index % 41 === 7) return approval.reject(company, row, '纳税识别号与营业执照不一致，请核对')
      if (ago < 5 && index % 4 === 1) return
      approval.agree(company, row)
      // Registration follows a day after the application, except for one made today, which would
      // otherwise be registered tomorrow.
      if (row.status === APPROVED) at(daysAfter(row.createTime, ago ? 1 : 0), () => issue(company, clerk, row, index, ago))
    })
  }

  // Advance payments are invoiced by amount.
  const [seller] = withRole(company, 'xsry')
  // The list is fixed before the loop, and each customer occurs once, so halving the amount below
  // cannot use the same money twice.
  const paid = partners.of(company).filter(({ relatedId }) => paidWithoutInvoice(company, relatedId) > 1_000).slice(0, 6)
  for (const [index, { relatedId }] of paid.entries()) {
    at(daysAgo(index), () => {
      const amount = Math.floor(paidWithoutInvoice(company, relatedId) / 2)
      const body = { ...bodyOf(company, relatedId, index), invoiceBase: BY_AMOUNT, amount }
      // Index 0 stays a draft, 1 and 2 wait for approval, and 3 to 5 are approved but not
      // registered.
      if (!index) return void apply('/api/tm/createInvoiceApply', seller, body)
      const row = apply('/api/tm/submitInvoiceApply', seller, body)
      if (index > 2) approval.agree(company, row)
    })
  }
})
