import type { PartyKind } from '../../src/components/pick/records'
import {
  OTHER, PURCHASE, REIMBURSEMENT, type ExpenseReport, type ReportCategory, type ReportKind,
} from '../../src/expense/records'
import type { SpendingRecord } from '../../src/kits/spending/records'
import { newCompany, page, post, table, type Attachment, type Company, type Right } from '../core'

/** A stored report or refund. Its lines are spending records, which are stored separately. */
export type Report = Pick<ExpenseReport,
  | 'erId' | 'erNo' | 'erType' | 'status' | 'erSubject' | 'userId' | 'deptId' | 'createrId' | 'createTime'
  | 'expectedPaymentTime' | 'payeeId' | 'subId' | 'relatedBankId' | 'relatedBankName' | 'relatedBankAccount' | 'paymentId'
  | 'projectId' | 'explanation' | 'note' | 'amount' | 'source' | 'sellOrderId' | 'writeOffAmount'> & {
  payeeType: PartyKind
  fjList: Attachment[]
  erCategory: ReportCategory
  /** The amounts that it settles on plan terms of the contract. */
  settlements: { settlementId: number; amount: number }[]
  /** Of a refund: the refunded report. */
  referErId?: number
  /** Copied lines, only of refunds and cancelled reports: these do not hold the spending records themselves. */
  lines?: SpendingRecord[]
}

export const reports = table<Report, 'erId'>('erId')

/** The types of other expenses. */
export const otherKinds = table<{ typeId: number; typeName: string }, 'typeId'>('typeId')

newCompany((company) => {
  const names = '税费缴纳 工资代发 社保公积金 房租物业 水电通讯 利息手续费 保险费 捐赠赞助 备用金补充 其他'
  for (const typeName of names.split(' ')) otherKinds.add(company, { typeName })
})

type Rights = Record<'add' | 'view' | 'cancel' | 'hold', Right>

/** The permissions for each kind of report. Adding a purchase settlement without a contract needs a separate one. */
export function rightsOf({ erType, sellOrderId }: { erType: ReportKind; sellOrderId?: unknown }): Rights {
  if (erType === REIMBURSEMENT) return { add: 'er:es:add', view: 'er:es:view', cancel: 'er:es:cancel', hold: 'es:purchase:tmp' }
  if (erType > PURCHASE) return { add: 'es:other:add', view: 'es:other:view', cancel: 'es:other:cancel', hold: 'es:other:tmp' }
  const add = sellOrderId ? 'es:purchase:new' : 'es:purchase:outnew'
  return { add, view: 'es:purchase:view', cancel: 'es:purchase:cancel', hold: 'es:purchase:tmp' }
}

export function typeName(company: Company, erType: ReportKind) {
  if (erType === REIMBURSEMENT) return '费用报销'
  if (erType === PURCHASE) return '采购'
  return otherKinds.find(company, erType)?.typeName ?? '其他支出'
}

post('/api/es/getDocumentType', ({ company, body }) => {
  const own = [REIMBURSEMENT, PURCHASE].map((typeId) => ({ docType: typeId, typeId, typeName: typeName(company, typeId) }))
  return page([...own, ...otherKinds.of(company).map((kind) => ({ docType: OTHER, ...kind }))], body)
})
