import { moneyFormat } from '@/shell/format'
import type { Need } from '@/shell/rightsTable'
import { can } from '@/shell/session'

/** Returns a function that formats amounts or prices, or masks them as "***" if the user lacks the permission. */
export function moneyMask(permission: Need, format = moneyFormat) {
  const may = can(permission)
  return (amount: unknown) => (may ? format(amount) : '***')
}
