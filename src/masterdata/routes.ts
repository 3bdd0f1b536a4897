import type { RouteTable, Screens } from '@/shell/routeTable'

export const masterdataRoutes = {
  productServerList: { title: '选择产品服务' },
  preductServerList: { title: '选择产品服务' },
  FilterMod: { path: '/filterMod' },
  rateEdit: { title: '税率' },
  warehouse: { title: '仓库' },
  setCompany: { title: '往来单位列表', details: ['relatedInfo', 'setCompanyAdd'] },
  relatedInfo: { title: '往来单位详情', details: ['setCompanyAdd'] },
  setCompanyAdd: { title: '新建往来单位', form: true },
  setProductServerAdd: { title: '新建产品服务', form: true },
  setProduct: { title: '产品服务列表', details: ['setProductServerAdd'] },
  setSettlementCondition: { title: '收付款计划', details: ['setSettlementConAdd'] },
  setSettlementConAdd: { title: '新增结算条件', form: true },
} satisfies RouteTable

export const masterdataScreens: Screens<typeof masterdataRoutes> = {
  productServerList: () => import('./ProductServerList.vue'),
  preductServerList: () => import('./PreductServerList.vue'),
  FilterMod: () => import('./FilterMod.vue'),
  rateEdit: () => import('./RateEdit.vue'),
  warehouse: () => import('./Warehouse.vue'),
  setCompany: () => import('./SetCompany.vue'),
  relatedInfo: () => import('./RelatedInfo.vue'),
  setCompanyAdd: () => import('./SetCompanyAdd.vue'),
  setProductServerAdd: () => import('./SetProductServerAdd.vue'),
  setProduct: () => import('./SetProduct.vue'),
  setSettlementCondition: () => import('./SetSettlementCondition.vue'),
  setSettlementConAdd: () => import('./SetSettlementConAdd.vue'),
}
