import type { Employee } from '@/components/pick/records'
import type { MenuLocation } from '@/components/menu/permitted'
import type { Need } from '@/shell/rightsTable'

/** A role of the company. */
export interface Role {
  id: number
  code: string
  name: string
}

/** A role held by an employee for a time; an open end is empty. */
export interface RoleAssignment {
  id: number | ''
  rid: number
  roleName?: string
  startTime: string
  endTime: string
}

export interface SysUser {
  id: number
  realName: string
  imgUrl?: string
  mobile?: string
  email?: string
  openingBank?: string
  bankAccount?: string
  /** Whom the employee reports to. */
  leader?: string
  /** Industry of the new-matter menu. */
  matterChoose?: string
  /** The current one first. */
  jsList?: RoleAssignment[]
  bmList?: { deptName: string }[]
}

/** An employee in the lists that give out roles. */
export interface RoleHolder extends Employee {
  roleCode: string
  /** The name, where the signed-in user's own record has the code. */
  roleName: string
  imgURL?: string
}

export interface InvoiceStaff {
  /** Of the entry, not of the employee. */
  id: number
  userId: number
  realName: string
  userName: string
  mobile: string
  imgUrl?: string
  appRoleId: string
  appRoleName?: string
}

/** A company with books of its own. */
export interface Org {
  orgId: number
  orgAbbrName: string
  orgName: string
  taxCode: string
  bankName: string
  bankAccount: string
  contact: string
  phone: string
  address: string
  /** Code and name of the industry. */
  business: string
  codeValue: string
  startPeriod: string
  /** Of the host's organisation that the staff come from. */
  corpId?: string
  allSize?: number
  createTime?: string
  /** 0 is valid. */
  status: number
  /** -1 at the top, else the company it was set up under. */
  pid: number
}

/** The option with its switch among the stock settings. */
export const STOCK_MODULE = 100

export interface CustomOption {
  id: number
  type: number
  /** 0 is on, 1 is off. */
  action: number
  name: string
  description: string
}

export interface IndustryOption {
  codeKey: string
  codeName: string
  codeValue: string
}

export interface MatterEntry {
  matterName: string
  matterDescription?: string
  matterNum?: number | string | null
  mobileIcon?: string
  color?: string
  authority: Need
  mobilePathJsonObject?: MenuLocation
}

export interface MatterGroup {
  typeName: string
  type: string
  chooseList: MatterEntry[]
}

/** A row of the approval inbox. */
export interface BillAllRow {
  billId: number
  billType: number
  billNo: string
  typeName: string
  receiver: string
  createTime: string
  ownerName: string
  amount: number | string | null
  billStatus: number
  /** The step that waits for the user. */
  wfvtId: number
}

export interface SysMessage {
  msgId: number
  msgType: number
  title: string
  markdown: string
  createTime: string
  /** What a business message is about: the code of its kind and the document's id. */
  source?: number
  targetId?: number
}

export interface SalarySlip {
  trueSalary: number | string
  templateDetailVOList: { fieldName: string; amount: number | string }[]
}
