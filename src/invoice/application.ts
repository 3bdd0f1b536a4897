import { difference, fixed, quotient, sum } from '@/components/decimal'
import { editedFile, editedIn } from '@/components/document/conflicts'
import type { Attachment } from '@/components/files/attachment'
import type { Partner, PartnerBank } from '@/masterdata/records'
import {
  BY_AMOUNT, BY_CONTRACT, isElectronic, isSpecial, WAITING, type Application, type ApplicationKind, type InvoiceType,
  type OpenContract,
} from './records'

/** A partner with its first contact. */
export type Customer = Partner & { contactName?: string; contactAddress?: string; postcode?: string }

/** The form data of a contract in the application. */
export interface Share {
  sellsOrderId: number
  sellsOrderNo: string
  categoryName: string
  /** The type of the contract: its id or, in a stored application, its name. */
  content: string | number
  rate: number
  /** The maximum of `currentInvoice`. */
  most: number
  currentInvoice: number
}

const editedShare = editedIn<Share>(['sellsOrderId', 'currentInvoice'], {}, 'sellsOrderId')

/** The form data of an application, for both steps: the invoice and its delivery. */
export interface Draft {
  invoiceId?: number
  invoiceBase: ApplicationKind
  invoiceType: InvoiceType | ''
  relatedId: number | ''
  relatedName: string
  nsrsbh: string
  rbankName: string
  rbankAccount: string
  rlocation: string
  rphone: string
  amount: number | ''
  /** The stored customer, and the amount reserved while the application awaits approval. Saving replaces this amount. */
  held: { relatedId?: number | string; amount: number }
  shares: Share[]
  /** The invoice is handed over in person instead of sent by express. */
  inPerson: boolean
  contactName: string
  cphone: string
  contactAddress: string
  cpostcode: string
  email: string
  content: string
  fjList: Attachment[]
}

const editedAlways = editedIn<Draft>(
  ['invoiceType', 'relatedId', 'nsrsbh', 'rbankName', 'rbankAccount', 'rlocation', 'rphone', 'content'],
  { shares: editedShare, fjList: editedFile },
)
const editedDelivery = editedIn<Draft>(['inPerson', 'contactName', 'cphone', 'contactAddress', 'cpostcode'])

export const editedDraft = (draft: Draft) => ({
  ...editedAlways(draft), amount: totalOf(draft),
  ...(isElectronic(draft.invoiceType) ? { email: draft.email } : editedDelivery(draft)),
})

export const newDraft = (invoiceBase: number): Draft => ({
  invoiceBase, invoiceType: '', relatedId: '', relatedName: '', nsrsbh: '', rbankName: '', rbankAccount: '', rlocation: '',
  rphone: '', amount: '', held: { amount: 0 }, shares: [], inPerson: false, contactName: '', cphone: '',
  contactAddress: '', cpostcode: '',
  email: '', content: '', fjList: [],
})

/** The tax rate of a contract is that of its first line. */
export const rateOf = ({ omSellsOrderDeatils }: Pick<OpenContract, 'omSellsOrderDeatils'>) =>
  Number(omSellsOrderDeatils?.[0]?.taxRate) || 0

export const leftOf = ({ rsAmount, invoiceAmount }: Pick<OpenContract, 'rsAmount' | 'invoiceAmount'>) =>
  difference(rsAmount, invoiceAmount)

/** Form data for a chosen contract. By default, the whole open amount is invoiced. */
export function shareOf(contract: OpenContract): Share {
  const { sellsOrderId, sellsOrderNo, categoryName, orderType = '' } = contract
  const most = leftOf(contract)
  return { sellsOrderId, sellsOrderNo, categoryName, content: orderType, rate: rateOf(contract), most, currentInvoice: most }
}

/** Defaults for the buyer's details and the delivery, from the customer's master data and default bank account. */
export function buyerOf(customer: Customer, banks: PartnerBank[]): Partial<Draft> {
  const bank = banks.find(({ defaultAccount }) => Number(defaultAccount) === 1)
  const { relatedName, nsrsbh, location, phone, contactName, contactAddress, postcode } = customer
  return {
    relatedName, nsrsbh, rlocation: location, rphone: phone, rbankName: bank?.relatedBankName ?? customer.bankName,
    rbankAccount: bank?.relatedBankAccount ?? customer.bankAccount, contactName, cphone: phone, contactAddress,
    cpostcode: postcode,
  }
}

export function draftOf(stored: Application): Draft {
  const held = stored.status === WAITING
  const rate = Number(stored.rate) || 0
  return {
    ...newDraft(stored.invoiceBase === BY_AMOUNT ? BY_AMOUNT : BY_CONTRACT),
    invoiceId: stored.invoiceId,
    invoiceType: Number(stored.invoiceType) || '',
    relatedId: stored.relatedId,
    relatedName: stored.orelatedName,
    nsrsbh: stored.orelatedNsrsbh ?? '',
    rbankName: stored.orelatedBankName ?? '',
    rbankAccount: stored.orelatedBankAccount ?? '',
    rlocation: stored.orelatedLocation ?? '',
    rphone: stored.orelatedPhone ?? '',
    amount: stored.invoiceMoney,
    held: { relatedId: stored.relatedId, amount: held ? stored.invoiceMoney : 0 },
    shares: (stored.tia ?? []).map(({ sellsOrderId, sellsOrderNo, categoryName, content, currentInvoice, ...line }) => ({
      sellsOrderId, sellsOrderNo, categoryName, content, rate, currentInvoice,
      most: sum([difference(line.amount, line.invoiceAmount), held ? currentInvoice : 0]),
    })),
    inPerson: Number(stored.expressFlag) === 2,
    contactName: stored.username ?? '',
    cphone: stored.phone ?? '',
    contactAddress: stored.location ?? '',
    cpostcode: stored.postcode ?? '',
    email: stored.email ?? '',
    content: stored.content ?? '',
    fjList: stored.fjList ?? [],
  }
}

export const totalOf = ({ invoiceBase, amount, shares }: Draft) =>
  invoiceBase === BY_AMOUNT ? Number(amount) || 0 : sum(shares.map(({ currentInvoice }) => currentInvoice))

/** Required fields of the first step. `most` limits the amount of applications by amount. */
export function neededFor(draft: Draft, most: number): Record<string, unknown> {
  const { invoiceBase, invoiceType, relatedId, shares } = draft
  const { nsrsbh, rbankName, rbankAccount, rlocation, rphone } = draft
  const total = totalOf(draft)
  return {
    类型: invoiceType,
    发票抬头: relatedId,
    ...(isSpecial(invoiceType) && {
      纳税识别号: nsrsbh, 银行开户行: rbankName, 银行账户: rbankAccount, 地址: rlocation, 电话: rphone,
    }),
    ...(invoiceBase === BY_AMOUNT
      ? { 开票金额: total > 0 && total <= most }
      : {
          合同明细: shares.length,
          本次申请金额: shares.every((share) => share.currentInvoice > 0 && share.currentInvoice <= share.most),
        }),
  }
}

/** Required fields of the second step. */
export function neededForDelivery({ invoiceType, inPerson, email, ...to }: Draft): Record<string, unknown> {
  if (isElectronic(invoiceType)) return { 邮箱: email }
  return inPerson ? {} : { 姓名: to.contactName, 联系电话: to.cphone, 具体地址: to.contactAddress, 邮编: to.cpostcode }
}

/** The request body. Drafts differ only in `type`. */
export function bodyOf(draft: Draft, submit: boolean) {
  const { invoiceId, invoiceType, relatedId, nsrsbh, rbankName, rbankAccount, rlocation, rphone, content, fjList } = draft
  const byAmount = draft.invoiceBase === BY_AMOUNT
  const electronic = isElectronic(invoiceType)
  const total = totalOf(draft)
  const rate = draft.shares[0]?.rate ?? 0
  const { contactName, cphone, contactAddress, cpostcode, email } = draft
  const noContact = { contactName: '', cphone: '', contactAddress: '', cpostcode: '' }
  return {
    ...(invoiceId && { invoiceId }),
    invoiceType, relatedId, invoiceMoney: total, isurgent: '0', reciver: '', address: '', postCode: '', phone: '', nsrsbh,
    defalut: 2, invoiceBase: String(draft.invoiceBase), rbankName, rbankAccount, rlocation, rphone,
    expressFlag: draft.inPerson ? 2 : 1,
    ...(electronic ? { ...noContact, email } : { contactName, cphone, contactAddress, cpostcode, email: '' }),
    content, fjList,
    type: submit ? 2 : 1,
    ...(byAmount
      ? { tia: null, rate: null, tax: null, untaxMoney: null, amount: total }
      : {
          tia: draft.shares.map(({ sellsOrderId, sellsOrderNo, currentInvoice, content: subject }) =>
            ({ rate, sellsOrderId, currentInvoice, content: subject, sellsOrderNo })),
          rate,
          tax: fixed(difference(total, quotient(total, sum([1, rate])))),
        }),
  }
}
