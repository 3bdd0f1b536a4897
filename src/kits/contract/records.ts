import { editedIn } from '@/components/document/conflicts'
import type { Attachment } from '@/components/files/attachment'
import type { PartyKind } from '@/components/pick/records'
import type { Statuses } from '@/shell/status'
import type { AttributeRecord } from '../attributes/records'

/** The kind of contract, as the field `docType` of records and requests. */
export enum OmDocType {
  SALES = 1,
  PURCHASES = 2,
}
export const { SALES, PURCHASES } = OmDocType

export enum ContractStatus {
  DRAFT = 1,
  WAITING = 2,
  RUNNING = 3,
  REJECTED = 4,
  /** Has no screen text. */
  UNNAMED = 5,
  EXECUTING = 6,
  ABORTED = 7,
  DONE = 8,
}
export const { DRAFT, WAITING, RUNNING, REJECTED, UNNAMED, EXECUTING, ABORTED, DONE } = ContractStatus

/** Business type (业务性质) of a contract line, stored in its field `note1`. */
export enum LineType {
  SIGNED = 1,
  RENEWED = 2,
  CHANGED = 3,
}
export const { SIGNED, RENEWED, CHANGED } = LineType

export const businessTypeList = [
  { text: '新签', value: SIGNED },
  { text: '续费', value: RENEWED },
  { text: '变更', value: CHANGED },
]

/** Input types of the fields in a contract form. */
export enum InputType {
  TEXT = 1,
  LONG_TEXT = 2,
  NUMBER = 3,
  /** A date that defaults to today. */
  TODAY = 4,
  DATE = 5,
  OPTION = 9,
}
export const { TEXT, NUMBER, TODAY, DATE, OPTION } = InputType

export const IN_EXECUTION = [RUNNING, EXECUTING]

export const contractStatuses: Partial<Statuses<ContractStatus>> = {
  [DRAFT]: { status: '待提交', meaning: 'waiting' },
  [WAITING]: { status: '待审批', meaning: 'waiting' },
  [RUNNING]: { status: '执行中', meaning: 'running' },
  [REJECTED]: { status: '已驳回', meaning: 'refused' },
  [EXECUTING]: { status: '执行中', meaning: 'running' },
  [ABORTED]: { status: '已中止', meaning: 'stopped' },
  [DONE]: { status: '已完成', meaning: 'done' },
}

/**
 * A field of the contract form, in the header or in a contract line. Companies configure the system fields and add custom
 * fields of their own.
 */
export interface FormField {
  id?: number
  /** The key of the field, for example `related_id`. */
  name: string
  /** The label. */
  displayName: string
  placeholder: string
  required: 0 | 1
  /** 1: system field, part of every contract. 0: custom field. */
  system: 0 | 1
  type: InputType
  /** The maximum length of a text. */
  length?: number
  /** The user cannot edit the field. */
  readFlag?: boolean | number | null
  defaultValue?: string
  /** The displayed content: a text, a number or the name of the chosen record. */
  code: string | number
  /** The id of the chosen record. */
  value: string | number
}

/** The contract form: one section with the fields of the header, then two with those of a contract line. */
export type ContractForm = readonly { sysUserDefinedFormFields: FormField[] }[]

/** A header field as sent to the server. */
export type BasicEntry = Pick<FormField, 'name' | 'code' | 'value'>

/** A header field of a stored contract, formatted for display. */
export interface DefinedField {
  name: string
  /** The label. */
  key: string
  value: string
  /** 1: system field, 0: custom field. */
  system?: 0 | 1
}

export const definedValue = (fields: readonly DefinedField[] | undefined, name: string) =>
  fields?.find((field) => field.name === name)

/** Name of the line field that contains the pictures. */
export const PICTURES = 'tupian'

/** A field of a contract line, as stored and as sent. */
export interface LineField extends Partial<Omit<FormField, 'code'>> {
  name: string
  /** The content as in `FormField`; in the field `tupian`, the attached pictures. */
  code: FormField['code'] | Attachment[]
  value: FormField['value']
  fieldId?: number
  specification?: string
}

/** A contract line: a product with quantity and price. */
export interface SellsOrderDetail {
  /** The id of the line. Missing until it is stored. */
  detailId?: number
  /** The id of the contract. Missing until the line is stored. */
  sellsOrderId?: number | ''
  /** Temporary id of a line that was added in the contract wizard. */
  key?: string
  /** 0: the line was already in force before the pending change of the contract. */
  newTag?: number | string
  /** Set by the editor if the line is locked: it can neither be edited nor removed. */
  isEdit?: boolean
  /** The id of the product. */
  serviceId: number
  serviceName: string
  serviceNo?: string
  specification: string
  unit?: string
  quantity: number
  price: number
  /** Including tax. */
  amount: number | string
  /** The share of the price that remains after the discount: 0.95 is 5% off. Sales contracts only. */
  discountRate?: number | string
  /** A fraction: 0.13 is 13%. */
  taxRate: number | string
  tax?: number
  untaxPrice?: number
  untaxAmount?: number
  /** The date from which the line is effective. */
  createTime?: string
  /** The date until which it is effective. Purchase contracts only. */
  endTime?: string
  /** The id of the employee who is credited with the sale (业绩人). */
  yjr?: number | string
  /** The name of that employee. */
  realName?: string
  /** The business type, a `LineType`. */
  note1?: number | string
  /** The amount that is returned to the customer (返充). */
  note2?: number | string
  /** The same values as fields of the contract form, with the pictures and the custom fields. */
  moreList?: LineField[]
  /** 1: the product has attributes, for example colours, and the line has a quantity for each combination. */
  openAttri?: number
  /** Set in a copied line if the attributes of the original could not be loaded. */
  attributesLost?: boolean
  attributeList?: AttributeRecord[]
  attachments?: Attachment[]
  purchasePrice?: number
  settlementAmount?: number
}

const editedAlways = ['serviceId', 'quantity', 'price', 'taxRate', 'createTime', 'note1'] as const
export const editedLine = {
  [SALES]: editedIn<SellsOrderDetail>([...editedAlways, 'discountRate', 'yjr', 'note2'], {}, 'detailId'),
  [PURCHASES]: editedIn<SellsOrderDetail>([...editedAlways, 'endTime'], {}, 'detailId'),
}

/** A term of a contract's payment plan. */
export interface SettlementCondition {
  /** The id of the term. Missing until it is stored. */
  settlementId?: number
  /** The id of the settlement condition in the master data from which the term was created. */
  conditionId?: number
  termName: string
  /** The share of the contract amount: a fraction in server data, a percentage in editors. */
  ration: number | string
  amount: number | string
  /** The amount settled so far. */
  yjamount?: number
  /** The amount still to be settled. */
  wjamount?: number
  /** The planned date of the settlement. */
  settlementDate: string
  /** 1 or true: the term is settled automatically on its date. */
  autoSettlement: number | boolean
  /** The remark. */
  descInput?: string
  /** Set by the editor if the term is locked: it cannot be removed, and its share and date cannot be changed. */
  isEdit?: boolean
  /** The id and date of the settlement that settled the term. */
  receivableId?: number | null
  receivableDate?: string | null
  /** The document numbers of all its settlements. */
  settlementBillNo?: string[]
}

export const editedTerm = editedIn<SettlementCondition>(
  ['termName', 'ration', 'amount', 'settlementDate', 'autoSettlement', 'descInput'], {}, 'settlementId',
)

interface Person {
  userId: number
  realName: string
  imgUrl?: string
  type: number
}

/** A sales or purchase contract. */
export interface SellsOrder {
  sellsOrderId: number
  /** The contract number. */
  sellsOrderNo: string
  /** The name of the contract (摘要). */
  sellsOrderAbstract: string
  docType: OmDocType
  status: ContractStatus
  /** The id of the contract type (单据类型). */
  orderType: number
  /** The name of the contract type. */
  categoryName: string
  signTime: string
  /** Purchase contracts only. */
  deliveryTime?: string
  amount: number
  /** A fraction: 0.13 is 13%. Missing if the contract lines have their own tax rates. */
  taxRate?: number | string
  /** The id of the creator. */
  userId: number
  /** The name of the creator. */
  cjr: string
  /** The id of the salesperson or purchaser. */
  suserId: number
  /** The name of the salesperson or purchaser. */
  userName: string
  deptId?: number
  deptName?: string
  /** The id of the partner: the customer or supplier. */
  relatedId: number
  relatedName: string
  relatedType: PartyKind
  /** The id of the partner's sub-account. */
  subId?: number
  subName?: string
  projectId?: number
  projectName?: string
  /** 1: the server creates a project for the contract once it is approved. */
  autoCreateProject: 1 | 2
  /** The id of the project group. */
  groupId?: number
  groupName?: string
  orgId: number
  orgName: string
  receivableId?: number
  receivableNo?: string
  /** 1: settling the contract also delivers it, 2: it is delivered by hand. */
  autoDeliver?: number
  /** The free texts 其他1 and 其他2 of the contract wizard. */
  note1?: string
  note2?: string
  /** The remark. */
  bz: string
  /** The attachments. The server fills this list or `fjList`; `readContract` copies them to both. */
  attachs: Attachment[]
  fjList: Attachment[]
  /** All header fields, formatted for display. */
  definedList: DefinedField[]
  /** All header fields, as sent to the server. */
  basic: BasicEntry[]
  /** The contract lines. */
  devo: SellsOrderDetail[]
  /** The payment plan. */
  sevo: SettlementCondition[]
  /** The payment plan in responses that leave out `sevo`. */
  ses?: SettlementCondition[]
  /** The copy recipients of the approval. */
  ccList: Person[]
  /** The approvers. */
  verifiers: (Person & { verifierId?: number; userList?: number[] })[]
  /** The approver of the current approval step. */
  verifierUser?: { userId: number; realName: string; wfvtId: number } | null
}

/** One field of a contract line, formatted for display. */
export interface LineCell {
  name: string
  /** The label. */
  key: string
  value: string | number | null
  /** 1: the line has attributes. */
  attr?: number
  /** The id of the product. */
  id?: number
}

export interface LineTable {
  head: { name: string }[]
  valueList: LineCell[][]
}

/** An additional cost of a contract, besides its purchases. */
export interface SpendingRow {
  recordId: number
  recordNo: string
  typeName: string
  amount: number
  expensesDate: string
  /** The status, as a text. */
  zt: string
  /** The name of the payee. */
  reciver: string
  /** The name of the employee who recorded the cost. */
  realName: string
  /** 1: the cost is part of the expense report `erId`. */
  erCategory?: number | null
  /** The document behind the cost: 1 a stock-in, 2 a stock-out, 3 an expense report. */
  direction?: number | null
  /** The number of that document. */
  erNo?: string
  erId?: number
}

/** Returns a function that maps codes to their texts, and unknown codes to 其他. */
export const codes = (texts: Record<number, string>) => (code: unknown) => texts[Number(code)] ?? '其他'

export const invoiceKind = codes({
  1: '纸质专票', 2: '纸质普票', 3: '电子普票', 4: '普票', 5: '专票', 6: '机动车销售统一发票',
})

/** An invoice application. */
export interface InvoiceRow {
  invoiceId: number
  invoiceNo: string
  relatedName: string
  createTime: string
  invoiceDate: string
  claimer: string
  invoiceMoney: number
  status: number
  invoiceType: number
  invoiceNumber: string
  expressCompany: string
  expressNo: string
}

/** A contract in a list. */
export interface ContractRow
  extends Pick<
    SellsOrder,
    | 'sellsOrderId' | 'sellsOrderNo' | 'sellsOrderAbstract' | 'status' | 'amount' | 'userId' | 'relatedId' | 'relatedName'
    | 'subId' | 'subName' | 'projectId' | 'projectName' | 'orderType' | 'categoryName' | 'cjr'
  > {
  userAllDefinedList?: DefinedField[]
  createTime: string
  verifierUserId?: number | null
  verifierUserName?: string
  /** The contract is fully settled. */
  jsFlag: boolean
  /** The contract is fully delivered. */
  jfFlag: boolean
  undeliverAmount: number
}
