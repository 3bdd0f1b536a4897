/*
 * Maps the names of the budget and project screens to their components, titles and, for some,
 * lists of other route names in `backPaths`. Each component sits behind a dynamic import, so its
 * code is requested when `screen` is called and not when the table is loaded.
 */
import type { RouteTable } from '@/shell/routeTable'

/**
 * `satisfies` checks the entries against `RouteTable` but keeps the exact keys in the type.
 */
export const routes = {
  budget: {
    screen: () => import('./Budgets.vue'),
    title: '预算管理',
    backPaths: [
      'Home', 'budgetAdd', 'budgetInfo', 'application', 'help', 'purchaseOrderEdit', 'purchaseNewOrder',
      'purchaseEditOrder',
    ],
  },
  budgetAdd: {
    screen: () => import('./BudgetEditor.vue'),
    title: '新建预算项目',
    backPaths: [
      'Home', 'budgetAdd', 'budgetInfo', 'application', 'help', 'purchaseOrderEdit', 'purchaseNewOrder',
      'budget', 'myMatter',
    ],
  },
  projectHouse: {
    screen: () => import('./Projects.vue'),
    title: '项目',
    backPaths: [
      'Home', 'help', 'projectHouse', 'application', 'projectGroup', 'projectTeam', 'projectSetting',
    ],
  },
  project: { screen: () => import('./ChooseProject.vue'), title: '项目列表' },
  projectGroup: { screen: () => import('./LinkGroup.vue'), title: '关联项目组' },
  budgetInfo: {
    // The path contains the id, so navigation here must supply one.
    screen: () => import('./BudgetDetail.vue'),
    path: '/budgetInfo/:id', title: '查看项目预算', ignoreTitle: true,
    backPaths: [
      'budget', 'Home', 'help', 'budgetAdd', 'billDocument',
    ],
  },
  projectTeam: { screen: () => import('./Group.vue'), path: '/projectTeam/:id', title: '项目组' },
  projectSetting: { screen: () => import('./Project.vue'), path: '/projectSetting/:id', title: '项目' },
} satisfies RouteTable
