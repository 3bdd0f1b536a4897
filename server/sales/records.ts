import type { ContractStatus, LineField, OmDocType, SettlementCondition } from '../../src/kits/contract/records'
import { PURCHASES, type LineType } from '../../src/kits/contract/records'
import { optionOn, refuseWithoutAccess, table, type Attachment, type Call, type Company } from '../core'
import { openQuantity } from '../goods'
import type { AttributeRow } from '../goods/attributes'
import { documentTypes } from '../masterdata'

export interface Line {
  detailId: number
  /** 0 if the line was in the contract before the pending change, otherwise 1. */
  newTag: number
  serviceId: number
  serviceName: string
  serviceNo: string
  specification: string
  unit: string
  quantity: number
  price: number
  amount: number
  discountRate: number
  taxRate: number
  tax: number
  untaxAmount: number
  untaxPrice: number
  createTime: string
  endTime: string
  yjr?: number
  realName: string
  note1: LineType
  /** The amount given back to the customer. */
  note2: number
  openAttri: number
  moreList: LineField[]
}

export type Term = Pick<SettlementCondition, 'termName' | 'settlementDate' | 'descInput'> & {
  settlementId: number
  conditionId?: number
  ration: number
  amount: number
  autoSettlement: number
}

export interface Contract {
  sellsOrderId: number
  docType: OmDocType
  status: ContractStatus
  sellsOrderNo: string
  sellsOrderAbstract: string
  orderType?: number
  signTime: string
  deliveryTime: string
  userId: number
  suserId: number
  deptId?: number
  relatedId: number
  relatedName: string
  subId?: number
  projectId?: number
  groupId?: number
  autoCreateProject: 1 | 2
  amount: number
  /** Undefined if the lines have their own tax rates. */
  taxRate?: number
  note1: string
  note2: string
  bz: string
  /** Values of the company's custom fields, by field name. */
  own: Record<string, string>
  fjList: Attachment[]
  devo: Line[]
  sevo: Term[]
  /** 1 entered by hand, 2 imported. */
  source: number
  createTime: string
  /** When it was completed or aborted. */
  finishTime: string
  /** The amount booked as signed; 0 until the contract is in force. */
  signed: number
  /** The version in force while a change is pending: it awaits approval or is saved as a draft. */
  agreed?: Omit<Contract, 'agreed'> & { attributes: AttributeRow[][] }
  /** Of a purchase contract: the sales contract that needs the goods. */
  saleContractId?: number
}

/** The tax rate for invoices: that of the first line or, without lines, that of the contract. */
export const rateOf = ({ devo, taxRate = 0 }: Contract) => devo[0]?.taxRate ?? taxRate

export { ABORTED, DONE, DRAFT, PURCHASES, REJECTED, RUNNING, SALES, WAITING } from '../../src/kits/contract/records'

/** Value of `autoCreateProject`: create a project when the contract is approved. */
export const CREATE_PROJECT = 1

export const contracts = table<Contract, 'sellsOrderId'>('sellsOrderId')

/** The version of a contract that is in force, without a pending change. */
export function agreedOf(company: Company, sellsOrderId: unknown) {
  const contract = contracts.find(company, sellsOrderId)!
  return contract.agreed ?? contract
}

export const saleTypes = table<{ categoryId: number; categoryName: string }, 'categoryId'>('categoryId')

/** Each of these permissions allows reading contracts: settlements, deliveries and stock documents refer to them. */
export const READERS = [
  'om:sale:view', 'om:purchase:view', 'rs:sale:view', 'es:purchase:view', 'rs:deliver:view', 'wh:in:view', 'wh:out:view',
] as const

const WITH_SETTLEMENT = 4
/** Whether settling a contract also delivers it, by an option of the company. */
export const deliversWith = (company: Company) => optionOn(company, WITH_SETTLEMENT)

/** How the rest of a contract is delivered: 1 with its settlement, 2 by hand, 0 if nothing is left to deliver. */
export function deliveryOf(company: Company, { devo }: Contract) {
  if (!devo.some(({ detailId }) => openQuantity(company, detailId) > 0)) return 0
  return deliversWith(company) ? 1 : 2
}

/** Permission check for operations on one contract. */
export const readsContract = (call: Call) =>
  refuseWithoutAccess(call, Number(call.body.sellsOrderId ?? call.body.sellOrderId ?? call.body.soId))

export const typeName = (company: Company, { docType, orderType }: Contract) =>
  (docType === PURCHASES
    ? documentTypes.find(company, orderType)?.typeName
    : saleTypes.find(company, orderType)?.categoryName) ?? ''
