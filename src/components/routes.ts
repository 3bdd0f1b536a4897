/*
 * Declares one route with its title and a screen imported on demand.
 */
import type { RouteTable } from '@/shell/routeTable'

export const routes = {
  customerAndUser: { title: '客户列表', screen: () => import('./pick/CustomerAndUser.vue') },
} satisfies RouteTable
