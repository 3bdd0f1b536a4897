import type { RouteTable, Screens } from '@/shell/routeTable'

export const masterdataRoutes = {
  productServerList: { title: '选择产品服务' },
  preductServerList: { title: '选择产品服务' },
  FilterMod: { path: '/filterMod' },
  rateEdit: { title: '税率' },
  warehouse: { title: '仓库' },
  setCompany: { title: '往来单位列表' },
  setCompanyAdd: { title: '新建往来单位' },
  setProductServerAdd: { title: '新建产品服务' },
  setProduct: { title: '产品服务列表' },
  setSettlementCondition: { title: '收付款计划' },
  setSettlementConAdd: { title: '新增结算条件' },
} satisfies RouteTable

export const masterdataScreens: Screens<typeof masterdataRoutes> = {}
