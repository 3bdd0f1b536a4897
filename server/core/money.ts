import Decimal from 'decimal.js'
import { cents, sum } from './lists'

/** The tax inside an amount that includes it: 113 at 0.13 holds 13. */
export const taxIn = (gross: number, rate: number) =>
  cents(new Decimal(gross).minus(cents(new Decimal(gross).div(new Decimal(1).plus(rate)))))

/** Shares an amount by ratios; the last part takes the cents that are left. */
export function shares(amount: number, ratios: number[]) {
  const whole = ratios.reduce((total, ratio) => total.plus(ratio), new Decimal(0))
  const parts = ratios.slice(0, -1).map((ratio) => cents(whole.isZero() ? 0 : new Decimal(amount).times(ratio).div(whole)))
  return ratios.length ? [...parts, cents(new Decimal(amount).minus(sum(parts, (part) => part)))] : []
}

/** Texts for messages and tables that the server words itself. */
export const moneyText = (amount: number) => amount.toFixed(2).replace(/\B(?=(\d{3})+(?!\d))/g, ',')
/** Unit prices keep all their decimals. */
export const priceText = (price: number) => new Decimal(price || 0).toFixed(Math.max(new Decimal(price || 0).dp(), 2))
  .replace(/\B(?=(\d{3})+\.)/g, ',')
export const percentText = (fraction: number) => `${new Decimal(fraction).times(100)}%`
