/** Fields that lists of people show. */
export interface Staff {
  realName?: string
  imgUrl?: string | null
  deptName?: string | null
  mobile?: string | null
}

export interface Employee extends Staff {
  /** The same number as `userId`; some requests send this one. */
  id: number
  userId: number
  realName: string
  roleId?: number
}

export interface Department {
  deptId: number
  deptName: string
  pid: number
  nextChild?: boolean
}

export interface Project {
  /** "-2" stands for documents without a project. */
  projectId: number | string
  projectName: string
  projectNo?: string
  realName?: string
  groupId?: number
  groupName?: string
}

export interface ProjectGroup {
  groupId: number | string
  groupName: string
  groupCode?: string
  createTime?: string
  realName?: string
}

/** A business partner in the lists of pickers. */
export interface PartnerRow {
  relatedId: number
  relatedName: string
  contactName?: string
  contactPhone?: string
  subId?: number | string
  subName?: string
}

/** The codes for the two kinds of parties, in all fields that distinguish them. */
export enum PartyKind {
  EMPLOYEE = 1,
  PARTNER = 2,
}
export const { EMPLOYEE, PARTNER } = PartyKind

/** A payer or payee. */
export type Party =
  | { kind: typeof EMPLOYEE; id: number; name: string; record: Employee }
  | { kind: typeof PARTNER; id: number; name: string; record: PartnerRow }

/** The bank account of a payee, as documents store it. */
export interface PayeeAccount {
  relatedBankId: number | string
  relatedBankName: string
  relatedBankAccount: string
}

/** The status of a company account. */
export enum AccountStatus {
  IN_USE = 0,
  DISABLED = 1,
}
export const { IN_USE, DISABLED } = AccountStatus

/** A bank account of the company. */
export interface CompanyBank {
  bankId: number
  accountName: string
  openingBank: string
  bankAccount: string
  /** The balance, masked if the user may not see it. */
  amount: string
  note?: string
  status?: AccountStatus
}
