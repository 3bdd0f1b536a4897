/*
 * Maps route names to screens and one panel, each with a loader. The `import()` calls sit inside
 * functions, so a screen's code is loaded only when its loader is called.
 */
import type { PanelTable, RouteTable } from '@/shell/routeTable'

/**
 * The keys are the route names, so renaming one breaks navigation that uses it. Two entries share
 * the title 选择产品服务 but open different screens. `satisfies` checks the entries and still keeps the
 * exact keys in the type.
 */
export const routes = {
  productServerList: { title: '选择产品服务', screen: () => import('./ChooseSaleProduct.vue') },
  preductServerList: { title: '选择产品服务', screen: () => import('./ChooseProduct.vue') },
  FilterMod: { path: '/filterMod', screen: () => import('./OptionFilter.vue') },
  rateEdit: { title: '税率', screen: () => import('./TaxRates.vue') },
  warehouse: { title: '仓库', screen: () => import('./Warehouses.vue') },
  setCompany: { title: '往来单位列表', screen: () => import('./Partners.vue') },
  relatedInfo: { title: '往来单位详情', screen: () => import('./PartnerDetail.vue') },
  setCompanyAdd: { title: '新建往来单位', screen: () => import('./PartnerEditor.vue') },
  setProductServerAdd: { title: '新建产品服务', screen: () => import('./ProductEditor.vue') },
  setProduct: { title: '产品服务列表', screen: () => import('./Products.vue') },
  setSettlementCondition: { title: '收付款计划', screen: () => import('./Terms.vue') },
  setSettlementConAdd: { title: '新增结算条件', screen: () => import('./TermEditor.vue') },
} satisfies RouteTable

export const panels = {
  setCompanyUser: { title: '新增往来单位', screen: () => import('./NewPayee.vue') },
} satisfies PanelTable
