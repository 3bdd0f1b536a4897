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
export const EMPLOYEE = 1 as const
export const PARTNER = 2 as const
export type PartyKind = typeof EMPLOYEE | typeof PARTNER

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

/** What an account of the company that is out of use has as its `status`. */
export const DISABLED = 1

/** An account of the company itself. */
export interface CompanyBank {
  bankId: number
  accountName: string
  openingBank: string
  bankAccount: string
  /** The balance as the user may see it. */
  amount: string
  note?: string
  status?: number
}
