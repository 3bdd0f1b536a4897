/*
 * Maps the names of the funds routes to titles and components that are imported on demand.
 */
import type { RouteTable } from '@/shell/routeTable'

/**
 * Two names open TransferEditor.vue, so a change to it affects both. A name and its path can
 * differ in more than the parameter: `bankStatements` has the path '/bankstatements/:id' in lower
 * case.
 */
export const routes = {
  shbusinessAllocationeet: { path: '/businessAllocation', title: '资金调拨', screen: () => import('./TransferEditor.vue') },
  accountingPeriod: { title: '结账', screen: () => import('./Periods.vue') },
  bankAccount: { title: '银行账户', screen: () => import('./Accounts.vue') },
  bankAccountEdit: {
    path: '/bankAccountEdit/:id', title: '新建银行账户', screen: () => import('./AccountEditor.vue'),
  },
  banks: { title: '银行列表', screen: () => import('./Banks.vue') },
  bankStatements: { path: '/bankstatements/:id', title: '银行对账单-资金流水', screen: () => import('./Statement.vue') },
  businessaccounts: { title: '企业日记账-资金流水', screen: () => import('./Journal.vue') },
  businessAllocation: { title: '资金调拨', screen: () => import('./TransferEditor.vue') },
  voucher: { title: '凭证列表', screen: () => import('./Vouchers.vue') },
  voucherList: { path: '/voucherList/:id', title: '查看其他支出单', screen: () => import('./VoucherDetail.vue') },
} satisfies RouteTable
