import { difference, fixed, quotient, sum } from '@/components/decimal'
import { editedFile, editedIn } from '@/components/document/conflicts'
import type { Attachment } from '@/components/files/attachment'
import type { Partner, PartnerBank } from '@/masterdata/records'
import {
  BY_AMOUNT, BY_CONTRACT, isElectronic, isSpecial, WAITING, type Application, type ApplicationKind, type InvoiceType,
  type OpenContract,
} from './records'

/** A partner comes with its first contact. */
export type Customer = Partner & { contactName?: string; contactAddress?: string; postcode?: string }

/** The share of a contract, as the editor holds it. */
export interface Share {
  sellsOrderId: number
  sellsOrderNo: string
  categoryName: string
  /** What the invoice is for. */
  content: string | number
  rate: number
  /** The most that can be asked for. */
  most: number
  currentInvoice: number
}

const editedShare = editedIn<Share>(['sellsOrderId', 'currentInvoice'], {}, 'sellsOrderId')

/** An application in its editor: what is invoiced to whom, and then how the invoice gets there. */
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
  /** What the stored application asks for already. It may be asked for again. */
  held: { relatedId?: number | string; amount: number }
  shares: Share[]
  /** Handed over, not sent. */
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
const editedToReach = editedIn<Draft>(['inPerson', 'contactName', 'cphone', 'contactAddress', 'cpostcode'])

export const editedDraft = (draft: Draft) => ({
  ...editedAlways(draft), amount: totalOf(draft),
  ...(isElectronic(draft.invoiceType) ? { email: draft.email } : editedToReach(draft)),
})

export const newDraft = (invoiceBase: number): Draft => ({
  invoiceBase, invoiceType: '', relatedId: '', relatedName: '', nsrsbh: '', rbankName: '', rbankAccount: '', rlocation: '',
  rphone: '', amount: '', held: { amount: 0 }, shares: [], inPerson: false, contactName: '', cphone: '',
  contactAddress: '', cpostcode: '',
  email: '', content: '', fjList: [],
})

/** A contract counts with the rate of its first line. */
export const rateOf = ({ omSellsOrderDeatils }: Pick<OpenContract, 'omSellsOrderDeatils'>) =>
  Number(omSellsOrderDeatils?.[0]?.taxRate) || 0

export const leftOf = ({ rsAmount, invoiceAmount }: Pick<OpenContract, 'rsAmount' | 'invoiceAmount'>) =>
  difference(rsAmount, invoiceAmount)

/** A chosen contract is invoiced as far as it can be, unless the user asks for less. */
export function shareOf(contract: OpenContract): Share {
  const { sellsOrderId, sellsOrderNo, categoryName, orderType = '' } = contract
  const most = leftOf(contract)
  return { sellsOrderId, sellsOrderNo, categoryName, content: orderType, rate: rateOf(contract), most, currentInvoice: most }
}

/** What the invoice says of a buyer, and where it goes: proposals, taken from its master data and its default account. */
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

/** What an application cannot go without. By amount it may ask for `most`. */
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

/** What it takes to reach the buyer. */
export function neededToReach({ invoiceType, inPerson, email, ...to }: Draft): Record<string, unknown> {
  if (isElectronic(invoiceType)) return { 邮箱: email }
  return inPerson ? {} : { 姓名: to.contactName, 联系电话: to.cphone, 具体地址: to.contactAddress, 邮编: to.cpostcode }
}

/** What is sent, field by field; a draft differs by its `type`. */
export function bodyOf(draft: Draft, submit: boolean) {
  const { invoiceId, invoiceType, relatedId, nsrsbh, rbankName, rbankAccount, rlocation, rphone, content, fjList } = draft
  const byAmount = draft.invoiceBase === BY_AMOUNT
  const electronic = isElectronic(invoiceType)
  const total = totalOf(draft)
  const rate = draft.shares[0]?.rate ?? 0
  const { contactName, cphone, contactAddress, cpostcode, email } = draft
  const nobody = { contactName: '', cphone: '', contactAddress: '', cpostcode: '' }
  return {
    ...(invoiceId && { invoiceId }),
    invoiceType, relatedId, invoiceMoney: total, isurgent: '0', reciver: '', address: '', postCode: '', phone: '', nsrsbh,
    defalut: 2, invoiceBase: String(draft.invoiceBase), rbankName, rbankAccount, rlocation, rphone,
    expressFlag: draft.inPerson ? 2 : 1,
    ...(electronic ? { ...nobody, email } : { contactName, cphone, contactAddress, cpostcode, email: '' }),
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
