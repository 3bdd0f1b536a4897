/*
 * Declares the screens and the panel of Home, each loaded by `import()` when it is first needed.
 */
import type { PanelTable, RouteTable } from '@/shell/routeTable'

/**
 * `satisfies` checks the entries but keeps their exact names in the type, which `RouteTable` as an
 * annotation would lose.
 */
export const routes = {
  Home: { path: '/home', title: 'Quorvel', showNavBar: true, screen: () => import('./Home.vue'), bare: true },
  newHome: { path: '/Home/newHome', title: 'Quorvel', ignoreAuth: true, screen: () => import('./visitor/NewHome.vue') },
  application: { title: 'Quorvel', showNavBar: true, screen: () => import('./Application.vue'), bare: true },
  myApplication: { title: '我的应用', screen: () => import('./MyApplications.vue') },
  sheet: { title: 'Quorvel', showNavBar: true, screen: () => import('./Reports.vue'), bare: true },
} satisfies RouteTable

export const panels = {
  NewerGuideList: { screen: () => import('./ListGuide.vue') },
} satisfies PanelTable
