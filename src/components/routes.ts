import type { RouteTable, Screens } from '@/shell/routeTable'

export const componentsRoutes = {
  customerAndUser: { title: '客户列表' },
} satisfies RouteTable

export const componentsScreens: Screens<typeof componentsRoutes> = {
  customerAndUser: () => import('./pick/CustomerAndUser.vue'),
}
