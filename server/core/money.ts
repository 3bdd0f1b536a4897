import Decimal from 'decimal.js'
import { cents, sum } from './lists'

/** Tax included in a gross amount: 13 for 113 at a rate of 0.13. */
export const taxIn = (gross: number, rate: number) =>
  cents(new Decimal(gross).minus(cents(new Decimal(gross).div(new Decimal(1).plus(rate)))))

/** Splits an amount by ratios. The last part includes the rounding difference. */
export function shares(amount: number, ratios: number[]) {
  const whole = ratios.reduce((total, ratio) => total.plus(ratio), new Decimal(0))
  const parts = ratios.slice(0, -1).map((ratio) => cents(whole.isZero() ? 0 : new Decimal(amount).times(ratio).div(whole)))
  return ratios.length ? [...parts, cents(new Decimal(amount).minus(sum(parts, (part) => part)))] : []
}

/** Formats an amount for messages and tables: 1,234.50. */
export const moneyText = (amount: number) => amount.toFixed(2).replace(/\B(?=(\d{3})+(?!\d))/g, ',')
/** Formats a unit price with all its decimals, at least two. */
export const priceText = (price: number) => new Decimal(price || 0).toFixed(Math.max(new Decimal(price || 0).dp(), 2))
  .replace(/\B(?=(\d{3})+\.)/g, ',')
export const percentText = (fraction: number) => `${new Decimal(fraction).times(100)}%`
