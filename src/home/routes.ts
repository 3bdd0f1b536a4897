import type { RouteTable, Screens } from '@/shell/routeTable'

export const homeRoutes = {
  Home: { path: '/home', title: 'Quorvel', showNavBar: true },
  newHome: { path: '/Home/newHome', title: 'Quorvel', ignoreAuth: true },
  application: { title: 'Quorvel', showNavBar: true },
  myApplication: { title: '我的应用' },
  sheet: { title: 'Quorvel', showNavBar: true },
} satisfies RouteTable

export const homeScreens: Screens<typeof homeRoutes> = {
  Home: () => import('./Home.vue'),
  newHome: () => import('./visitor/NewHome.vue'),
  application: () => import('./Application.vue'),
  myApplication: () => import('./MyApplication.vue'),
  sheet: () => import('./Sheet.vue'),
}
