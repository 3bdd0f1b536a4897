import { accountRoutes, accountScreens } from './account/routes'
import { homeRoutes, homeScreens } from './home/routes'
import { componentsRoutes, componentsScreens } from './components/routes'
import { masterdataRoutes, masterdataScreens } from './masterdata/routes'
import { salesRoutes, salesScreens } from './sales/routes'
import { settlementRoutes, settlementScreens } from './settlement/routes'
import { purchaseRoutes, purchaseScreens } from './purchase/routes'
import { expenseRoutes, expenseScreens } from './expense/routes'
import { paymentsRoutes, paymentsScreens } from './payments/routes'
import { spendingRoutes, spendingScreens } from './spending/routes'
import { invoiceRoutes, invoiceScreens } from './invoice/routes'
import { fundsRoutes, fundsScreens } from './funds/routes'
import { reportsRoutes, reportsScreens } from './reports/routes'
import { deliveryRoutes, deliveryScreens } from './delivery/routes'
import { stockRoutes, stockScreens } from './stock/routes'
import { stockcontrolRoutes, stockcontrolScreens } from './stockcontrol/routes'
import { productionRoutes, productionScreens } from './production/routes'
import { bomRoutes, bomScreens } from './bom/routes'
import { projectsRoutes, projectsScreens } from './projects/routes'
import type { Panels } from './shell/panels'
import type { RouteTable, Screens } from './shell/routeTable'

/** The one place that knows every area. */
const tables = {
  ...accountRoutes,
  ...homeRoutes,
  ...componentsRoutes,
  ...masterdataRoutes,
  ...salesRoutes,
  ...settlementRoutes,
  ...purchaseRoutes,
  ...expenseRoutes,
  ...paymentsRoutes,
  ...spendingRoutes,
  ...invoiceRoutes,
  ...fundsRoutes,
  ...reportsRoutes,
  ...deliveryRoutes,
  ...stockRoutes,
  ...stockcontrolRoutes,
  ...productionRoutes,
  ...bomRoutes,
  ...projectsRoutes,
}

type AllRoutes = typeof tables

declare module './shell/routeTable' {
  interface RouteNames extends AllRoutes {}
}

export const routes: RouteTable = tables

export const screens: Screens<AllRoutes> = {
  ...accountScreens,
  ...homeScreens,
  ...componentsScreens,
  ...masterdataScreens,
  ...salesScreens,
  ...settlementScreens,
  ...purchaseScreens,
  ...expenseScreens,
  ...paymentsScreens,
  ...spendingScreens,
  ...invoiceScreens,
  ...fundsScreens,
  ...reportsScreens,
  ...deliveryScreens,
  ...stockScreens,
  ...stockcontrolScreens,
  ...productionScreens,
  ...bomScreens,
  ...projectsScreens,
}

/** Panels that other areas and the shared layers show by name. */
export const panels: Panels = {
  NewerGuideList: () => import('./home/NewerGuideList.vue'),
  selectSupplier: () => import('./masterdata/PartnerPicker.vue'),
  selectProServerList: () => import('./masterdata/ProductPicker.vue'),
  selectWarehouse: () => import('./masterdata/WarehousePicker.vue'),
  setCompanyUser: () => import('./masterdata/SetCompanyUser.vue'),
  salesDetails: () => import('./sales/OrderInfo.vue'),
}
