import { editedIn } from '@/components/document/conflicts'
import type { Attachment } from '@/components/files/attachment'
import type { PartyKind } from '@/components/pick/records'
import type { Statuses } from '@/shell/status'
import type { AttributeRecord } from '../attributes/records'

/** The two kinds of contract, in every field and request that tells one from the other. */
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
  /** No screen has a word for it. */
  UNNAMED = 5,
  EXECUTING = 6,
  ABORTED = 7,
  DONE = 8,
}
export const { DRAFT, WAITING, RUNNING, REJECTED, UNNAMED, EXECUTING, ABORTED, DONE } = ContractStatus

/** How a line came about; kept in its `note1`. */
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

/** What is typed or chosen in a field that the company has defined. */
export enum InputType {
  TEXT = 1,
  LONG_TEXT = 2,
  NUMBER = 3,
  /** A date that is today at first. */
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

/** A field of the form that the company defines for its contracts, or for their lines. */
export interface FormField {
  id?: number
  /** Fixed for the fields that every contract has. */
  name: string
  displayName: string
  placeholder: string
  required: 0 | 1
  /** 1 fixed, 0 the company's own. */
  system: 0 | 1
  type: InputType
  length?: number
  readFlag?: boolean | number | null
  defaultValue?: string
  /** What is shown: the text, the number, the name of the chosen record. */
  code: string | number
  /** The id of the chosen record. */
  value: string | number
}

/** The form: fields of the header, then those of a line in two sections. */
export type ContractForm = readonly { sysUserDefinedFormFields: FormField[] }[]

/** A field of the header as it travels with a contract. */
export type BasicEntry = Pick<FormField, 'name' | 'code' | 'value'>

/** A field of the header as a stored contract shows it: label, text, and whether every contract has it. */
export interface DefinedField {
  name: string
  key: string
  value: string
  system?: 0 | 1
}

export const definedValue = (fields: readonly DefinedField[] | undefined, name: string) =>
  fields?.find((field) => field.name === name)

/** The field of a line that holds its pictures. */
export const PICTURES = 'tupian'

/** A field of a line as it is stored. */
export interface LineField extends Partial<Omit<FormField, 'code'>> {
  name: string
  /** Of the field for pictures, these. */
  code: FormField['code'] | Attachment[]
  value: FormField['value']
  fieldId?: number
  specification?: string
}

export interface SellsOrderDetail {
  /** Missing until the line is stored, as is its contract. */
  detailId?: number
  sellsOrderId?: number | ''
  /** What tells a line apart until then, in the registration step by step. */
  key?: string
  /** 0 on stored lines that stay as they are. */
  newTag?: number | string
  /** It was there before the contract is changed, and stays. */
  isEdit?: boolean
  serviceId: number
  serviceName: string
  serviceNo?: string
  specification: string
  unit?: string
  quantity: number
  price: number
  /** With tax. */
  amount: number | string
  /** Fractions: 0.13 is 13%. Only what is sold has a discount. */
  discountRate?: number | string
  taxRate: number | string
  tax?: number
  untaxPrice?: number
  untaxAmount?: number
  /** From when on the line counts. */
  createTime?: string
  /** Until when, in purchase contracts. */
  endTime?: string
  /** Who is credited with it. */
  yjr?: number | string
  realName?: string
  /** Its `LineType`. */
  note1?: number | string
  /** What is given back to the customer. */
  note2?: number | string
  moreList?: LineField[]
  openAttri?: number
  /** Of a copy: the attributes of its source could not be read. */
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

/** A term of the payment plan. */
export interface SettlementCondition {
  /** Missing until the term is stored. */
  settlementId?: number
  /** The company's settlement condition that it comes from. */
  conditionId?: number
  termName: string
  /** A fraction of the contract's amount; editors hold the percentage. */
  ration: number | string
  amount: number | string
  yjamount?: number
  wjamount?: number
  settlementDate: string
  autoSettlement: number | boolean
  descInput?: string
  /** It was there before the contract is changed, and keeps its share and date. */
  isEdit?: boolean
  /** The settlement that it led to. */
  receivableId?: number | null
  receivableDate?: string | null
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

export interface SellsOrder {
  sellsOrderId: number
  sellsOrderNo: string
  sellsOrderAbstract: string
  docType: OmDocType
  status: ContractStatus
  orderType: number
  categoryName: string
  signTime: string
  /** Of purchase contracts. */
  deliveryTime?: string
  amount: number
  /** Missing where the lines have rates of their own. */
  taxRate?: number | string
  /** The creator, and by name; the salesperson or purchaser is `suserId`. */
  userId: number
  cjr: string
  suserId: number
  userName: string
  deptId?: number
  deptName?: string
  relatedId: number
  relatedName: string
  relatedType: PartyKind
  subId?: number
  subName?: string
  projectId?: number
  projectName?: string
  /** 1: the contract gets a project of its own once it is approved. */
  autoCreateProject: 1 | 2
  groupId?: number
  groupName?: string
  orgId: number
  orgName: string
  receivableId?: number
  receivableNo?: string
  autoDeliver?: number
  note1?: string
  note2?: string
  bz: string
  attachs: Attachment[]
  fjList: Attachment[]
  definedList: DefinedField[]
  basic: BasicEntry[]
  devo: SellsOrderDetail[]
  sevo: SettlementCondition[]
  /** The same, where the server leaves `sevo` out. */
  ses?: SettlementCondition[]
  ccList: Person[]
  verifiers: (Person & { verifierId?: number; userList?: number[] })[]
  verifierUser?: { userId: number; realName: string; wfvtId: number } | null
}

/** A line as details show it, field by field. */
export interface LineCell {
  name: string
  /** The label. */
  key: string
  value: string | number | null
  /** 1: attributes are recorded for it. */
  attr?: number
  /** The product. */
  id?: number
}

export interface LineTable {
  head: { name: string }[]
  valueList: LineCell[][]
}

/** What was spent on a contract beyond its purchases. */
export interface SpendingRow {
  recordId: number
  recordNo: string
  typeName: string
  amount: number
  expensesDate: string
  /** The state, as a text. */
  zt: string
  reciver: string
  realName: string
  /** The document that took it up: an expense report, or goods out (2) or in (1). */
  erCategory?: number | null
  direction?: number | null
  erNo?: string
  erId?: number
}

/** The texts of a table of codes; whatever is not in it counts as another one. */
export const codes = (texts: Record<number, string>) => (code: unknown) => texts[Number(code)] ?? '其他'

export const invoiceKind = codes({
  1: '纸质专票', 2: '纸质普票', 3: '电子普票', 4: '普票', 5: '专票', 6: '机动车销售统一发票',
})

/** An application for an invoice. */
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

/** A contract as lists show it. */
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
  /** Nothing is left to settle, nothing is left to deliver. */
  jsFlag: boolean
  jfFlag: boolean
  undeliverAmount: number
}
