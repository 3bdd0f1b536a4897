import { moneyFormat } from '@/shell/format'
import { can } from '@/shell/session'

/** Amount texts for those who hold the permission, "***" for everybody else. */
export function moneyMask(permission: string) {
  const may = can(permission)
  return (amount: unknown) => (may ? moneyFormat(amount) : '***')
}
