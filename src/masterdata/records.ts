import type { Attachment } from '@/components/files/attachment'

export enum PartnerKind {
  CUSTOMER = 1,
  BOTH = 2,
  SUPPLIER = 3,
}
export const { CUSTOMER, BOTH, SUPPLIER } = PartnerKind

export const partnerKinds: Record<PartnerKind, string> = { [CUSTOMER]: '客户', [BOTH]: '客户供应商', [SUPPLIER]: '供应商' }

/** Review status of partners and products, in companies that have enabled reviews. */
export enum ReviewStatus {
  REVIEWED = 0,
  TO_REVIEW = 1,
}
export const { REVIEWED, TO_REVIEW } = ReviewStatus

export const reviewStates = [
  { label: '全部', value: '' },
  { label: '待审核', value: String(TO_REVIEW) },
  { label: '已审核', value: String(REVIEWED) },
]

export enum SubAccountStatus {
  SUB_VALID = 0,
  SUB_INVALID = 1,
}
export const { SUB_VALID } = SubAccountStatus

/** Status of a partner's bank account. The codes are the reverse of those of a sub-account. */
export enum BankStatus {
  BANK_INVALID = 0,
  BANK_VALID = 1,
}
export const { BANK_INVALID, BANK_VALID } = BankStatus

export interface SubAccount {
  subId?: number
  subName: string
  subText: string
  /** 1 marks the default. The misspelling is the server's. */
  defalut: number
  status: SubAccountStatus
}

export interface PartnerContact {
  contactName: string
  phone: string
  contactAddress: string
  postcode: string
  email: string
  defalut: number
}

export interface PartnerBank {
  relatedBankId?: number
  relatedBankName: string
  relatedBankAccount: string
  /** 1 marks the default. The server reads one of these spellings and writes the other. */
  defaultAccount: number
  defalutAccount: number
  status: BankStatus
  type?: number
}

export interface Partner {
  relatedId: number
  relatedNo: string
  relatedName: string
  relatedType: PartnerKind
  location: string
  phone: string
  nsrsbh: string
  bankName: string
  bankAccount: string
  /** The person in charge. */
  fzr?: number
  realName: string
  /** The data group. */
  did?: number
  checkStatus: ReviewStatus
  rcSub: SubAccount[]
  rcContact: PartnerContact[]
  rcCoco: { cocompanyName: string; content: string }[]
  rcUsedList: { oldName: string; startTime: string; endTime: string }[]
  rcservice: { kfId?: number; realName: string; content: string; status?: number }[]
  fjList: Attachment[]
}

/** A partner as pickers return it, with its default sub-account and contact. */
export interface PartnerChoice {
  relatedId: number
  relatedName: string
  /** Missing if the partner was created in the picker. */
  relatedType?: PartnerKind
  subId?: number
  subName?: string
  contactName?: string
  contactPhone?: string
}

/** Response to saving a partner. */
export interface SavedPartner {
  relatedId: number
  relatedName?: string
  rc?: unknown
  rcSub?: SubAccount[]
}

/** The product fields that documents and lists show. */
export interface NamedProduct {
  serviceId: number
  serviceNo: string
  serviceName: string
  specification: string
  serviceUnit: string
}

/** "电机（1.5kW）" */
export const productName = ({ serviceName, specification }: { serviceName?: string; specification?: string }) =>
  `${serviceName || '--'}（${specification || '无规格'}）`

export interface Product extends NamedProduct {
  typeId?: number
  typeName?: string
  /** Empty for both kinds of contract, 1 sales, 2 purchase. */
  docType: '' | 1 | 2
  /** The inventory subject. */
  stock: number
  price: number
  cost: number
  /** A fraction: 0.13 is 13%. */
  taxRatio: number
  serviceValuation: string
  imgUrl: string
  attaName?: string
  fjList: Attachment[]
  memo: string
  /** 1: stock is tracked by attributes such as the batch. */
  openAttri: number
  checkStatus?: ReviewStatus
  /** Stock on hand in the requested warehouse and project. */
  whStock?: number
  /** Available stock there. */
  inTransit?: number
}

/** Default price in a document: for purchases the purchase price if there is one, otherwise the sales price. */
export const usualPrice = ({ price, cost }: Pick<Product, 'price'> & Partial<Product>, buying: boolean) =>
  (buying && Number(cost) ? Number(cost) : price)

export interface ProductCategory {
  typeId: number
  typeName: string
  pid?: number
  typeDescription?: string
  haveChild: boolean
}

/** A category as pickers return it. */
export type Category = Pick<ProductCategory, 'typeId' | 'typeName'>

export interface SettlementTerm {
  settlementId: number
  termName: string
  /** A fraction of the contract's amount. */
  ratio: number
  note: string
  docType: '' | 0 | 1 | 2
}

export interface TaxRate {
  id: number
  groupCode: string
  /** The rate as text, "13%" or "0". */
  codeKey: string
  description: string
  /** 0 valid. */
  status: number
  /** 0 marks the default. */
  defaultFlag: number
}

export interface Warehouse {
  id: number
  name: string
  address: string
  manager: string
  mobile: string
  isDefault: number
}

/** Values of `docTypeId`: kinds of documents that have their own types. */
export enum TypeGroup {
  PURCHASE_CONTRACTS = 2,
  STOCK_IN = 4,
  STOCK_OUT = 5,
  EXPENSES = 6,
  PURCHASES = 7,
}

/** A type of expense, purchase contract or stock movement. */
export interface DocumentType {
  typeId: number
  typeName: string
  nickname: string
  categoryId?: number
  categoryName: string
  /** Icon and colour of the category, then of the type itself. */
  codeKey: string
  codeValue: string
  codeKeyType: string
  codeValueType: string
}

export interface PaymentMethod {
  paymentId: number
  paymentMethod: string
}
