import { moneyFormat } from '@/shell/format'
import type { Need } from '@/shell/rightsTable'
import { can } from '@/shell/session'

/** Texts of amounts, or of prices, for those who hold the permission, "***" for everybody else. */
export function moneyMask(permission: Need, format = moneyFormat) {
  const may = can(permission)
  return (amount: unknown) => (may ? format(amount) : '***')
}
