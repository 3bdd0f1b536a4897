import type { ContractStatus, LineField, OmDocType, SettlementCondition } from '../../src/kits/contract/records'
import { PURCHASES, type LineType } from '../../src/kits/contract/records'
import { optionOn, refuseStrangers, table, type Attachment, type Call, type Company } from '../core'
import { awaited } from '../goods'
import type { AttributeRow } from '../goods/attributes'
import { documentTypes } from '../masterdata'

export interface Line {
  detailId: number
  /** 0: it was in force before the change that waits for approval. */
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
  /** How it came about, and what the customer gets back. */
  note1: LineType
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
  /** Missing where the lines have rates of their own. */
  taxRate?: number
  note1: string
  note2: string
  bz: string
  /** The company's own fields, by name. */
  own: Record<string, string>
  fjList: Attachment[]
  devo: Line[]
  sevo: Term[]
  /** 1 entered by hand, 2 imported. */
  source: number
  createTime: string
  /** When it was completed or aborted. */
  finishTime: string
  /** How much of it counts as signed. */
  signed: number
  /** What is in force while a change of it waits for approval, or rests as a draft. */
  agreed?: Omit<Contract, 'agreed'> & { attributes: AttributeRow[][] }
  /** The sales contract that a purchase contract buys for. */
  saleContractId?: number
}

/** The rate at which a contract is invoiced. Without lines it has one of its own. */
export const rateOf = ({ devo, taxRate = 0 }: Contract) => devo[0]?.taxRate ?? taxRate

export { ABORTED, DONE, DRAFT, PURCHASES, REJECTED, RUNNING, SALES, WAITING } from '../../src/kits/contract/records'

/** The contract gets a project of its own once it is approved. */
export const CREATE_PROJECT = 1

export const contracts = table<Contract, 'sellsOrderId'>('sellsOrderId')

/** A contract as it was agreed: a change that waits for its approval does not count yet. */
export function agreedOf(company: Company, sellsOrderId: unknown) {
  const contract = contracts.find(company, sellsOrderId)!
  return contract.agreed ?? contract
}

export const saleTypes = table<{ categoryId: number; categoryName: string }, 'categoryId'>('categoryId')

/** Contracts are seen by whoever signs, settles, delivers or receives goods for them. */
export const READERS = [
  'om:sale:view', 'om:purchase:view', 'rs:sale:view', 'es:purchase:view', 'rs:deliver:view', 'wh:in:view', 'wh:out:view',
] as const

const WITH_SETTLEMENT = 4
/** Whether the company has delivered what it settles. */
export const deliversWith = (company: Company) => optionOn(company, WITH_SETTLEMENT)

/** How what is left of a contract is delivered: 1 with its settlement, 2 by hand, 0 where nothing is left. */
export function deliveryOf(company: Company, { devo }: Contract) {
  if (!devo.some(({ detailId }) => awaited(company, detailId) > 0)) return 0
  return deliversWith(company) ? 1 : 2
}

/** For operations about one contract. */
export const readsContract = (call: Call) =>
  refuseStrangers(call, Number(call.body.sellsOrderId ?? call.body.sellOrderId ?? call.body.soId))

export const typeName = (company: Company, { docType, orderType }: Contract) =>
  (docType === PURCHASES
    ? documentTypes.find(company, orderType)?.typeName
    : saleTypes.find(company, orderType)?.categoryName) ?? ''
