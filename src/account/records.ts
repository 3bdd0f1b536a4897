import type { Employee } from '@/components/pick/records'
import type { MenuLocation } from '@/components/menu/permitted'
import type { Need } from '@/shell/rightsTable'

export interface Role {
  id: number
  code: string
  name: string
}

/** A role that an employee has for a period. `endTime` is empty if there is no end. */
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
  /** Name of the superior. */
  leader?: string
  /** Industry that the menu 新建事项 is made for. */
  matterChoose?: string
  /** The current role comes first. */
  jsList?: RoleAssignment[]
  bmList?: { deptName: string }[]
}

/** An employee in the lists that assign roles. */
export interface RoleHolder extends Employee {
  roleCode: string
  /** Name of the role. In the session's user the field of this name has the role code. */
  roleName: string
  imgURL?: string
}

export interface InvoiceStaff {
  /** Id of this row, not of the employee. */
  id: number
  userId: number
  realName: string
  userName: string
  mobile: string
  imgUrl?: string
  appRoleId: string
  appRoleName?: string
}

/** A company with its own accounting. */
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
  /** Code of the industry. */
  business: string
  /** Name of the industry. */
  codeValue: string
  startPeriod: string
  /** DingTalk organisation that the staff are synchronised from. */
  corpId?: string
  allSize?: number
  createTime?: string
  /** 0 is valid. */
  status: number
  /** Id of the parent company, -1 for the top company. */
  pid: number
}

/** Option type of the stock module. Its switch is in the settings for stock, not in the list of options. */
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
  /** Id of the approval step that the user has to decide. */
  wfvtId: number
}

export interface SysMessage {
  msgId: number
  msgType: number
  title: string
  markdown: string
  createTime: string
  /** Document that a business message is about: the code of its type and its id. */
  source?: number
  targetId?: number
}

export interface SalarySlip {
  trueSalary: number | string
  templateDetailVOList: { fieldName: string; amount: number | string }[]
}
