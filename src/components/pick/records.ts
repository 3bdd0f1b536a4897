/** What every list of people shows of a person. */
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
  /** "-2" asks for documents without a project. */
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

/** A business partner as picker lists give one. */
export interface PartnerRow {
  relatedId: number
  relatedName: string
  contactName?: string
  contactPhone?: string
  subId?: number | string
  subName?: string
}

/** The two kinds of parties, in every field that tells one from the other. */
export enum PartyKind {
  EMPLOYEE = 1,
  PARTNER = 2,
}
export const { EMPLOYEE, PARTNER } = PartyKind

/** Who pays or is paid. */
export type Party =
  | { kind: typeof EMPLOYEE; id: number; name: string; record: Employee }
  | { kind: typeof PARTNER; id: number; name: string; record: PartnerRow }

/** The account of a payee as documents keep it. */
export interface PayeeAccount {
  relatedBankId: number | string
  relatedBankName: string
  relatedBankAccount: string
}

/** Of an account of the company. */
export enum AccountStatus {
  IN_USE = 0,
  DISABLED = 1,
}
export const { IN_USE, DISABLED } = AccountStatus

/** An account of the company itself. */
export interface CompanyBank {
  bankId: number
  accountName: string
  openingBank: string
  bankAccount: string
  /** The balance as the user may see it. */
  amount: string
  note?: string
  status?: AccountStatus
}
