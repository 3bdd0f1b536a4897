import { moneyFormat } from '@/shell/format'
import { can } from '@/shell/session'

/** Texts of amounts, or of prices, for those who hold the permission, "***" for everybody else. */
export function moneyMask(permission: string, format = moneyFormat) {
  const may = can(permission)
  return (amount: unknown) => (may ? format(amount) : '***')
}
