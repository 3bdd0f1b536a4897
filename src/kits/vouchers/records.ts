import type { Statuses } from '@/shell/status'

/** One line of a voucher: an amount debited or credited to a ledger account, with the department, partner etc. it refers to. */
export interface VoucherLine {
  code: string
  codeDescription: string
  debitAmount: number
  creditAmount: number
  deptName: string
  userName: string
  relatedName: string
  /** The kind of contract. */
  typeName: string
  serviceName: string
  /** The expense type. */
  etypeName: string
  sellsOrderNo: string
  projectName: string
  bankAccount: string
}

export interface VoucherRow {
  voucherId: number
  voucherNo: string
  /** "2025年07月" */
  preiod: string
  abstarct: string
  /** Kind (see `documentKinds`) and number of the document that it was created from. */
  billType: number
  billNo: string
  eventsId: number
  status: VoucherStatus
  ownerName: string
  createTime: string
  jfAmount: number
  dfAmount: number
}

export interface Voucher extends VoucherRow {
  debitAmount: number
  creditAmount: number
  ajdList: VoucherLine[]
}

export enum VoucherStatus {
  TO_POST = 0,
  POSTED = 1,
  TO_SUBMIT = 2,
}
export const { TO_POST, POSTED, TO_SUBMIT } = VoucherStatus

export const voucherStatuses: Statuses<VoucherStatus> = {
  [TO_POST]: { status: '待过账', meaning: 'waiting' },
  [POSTED]: { status: '已过账', meaning: 'done' },
  [TO_SUBMIT]: { status: '待提交', meaning: 'waiting' },
}

/** `billType` of vouchers that an accountant has entered by hand. */
export const BY_HAND = 10

export const documentKinds: Record<number, string> = {
  1: '应收结算单—应收单',
  2: '应收结算单—退款单',
  3: '合同交付',
  4: '开票申请',
  5: '收款',
  6: '支出报销单',
  7: '预支申请/其他单',
  8: '付款',
  9: '资金调拨单',
  [BY_HAND]: '转账',
  11: '支出结转',
  12: '支出退款',
  16: '销售退货',
  17: '销售出库',
  18: '其他入库',
  19: '其他出库',
  20: '采购入库',
  21: '采购退货',
  22: '库存调拨',
  23: '生产加工单',
  24: '生产领料',
  25: '生产退料',
  26: '返工出库',
  27: '完工入库',
  36: '组装拆卸单',
  37: '库存成本调减',
  38: '库存成本调增',
}

export const voucherEvents: Record<number, string> = {
  1: '保存',
  2: '提交',
  3: '审批通过',
  4: '收入确认',
  5: '开票登记',
  6: '标识客户',
  7: '核销',
  8: '取消核销',
  9: '取消',
  10: '分摊',
  11: '过账',
  12: '取消分摊',
  13: '退款',
  14: '完工',
}
