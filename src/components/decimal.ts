import Decimal from 'decimal.js'

/** A number, or a text that holds one. An empty or missing value counts as 0. */
export type Num = number | string | null | undefined

/** Invalid values count as 0, so that one bad field does not turn a total into NaN. */
function exact(value: Num) {
  try {
    const number = new Decimal(value || 0)
    return number.isFinite() ? number : new Decimal(0)
  } catch {
    return new Decimal(0)
  }
}

export const sum = (values: Num[]) =>
  values.reduce<Decimal>((total, value) => total.plus(exact(value)), new Decimal(0)).toNumber()

export const difference = (from: Num, ...less: Num[]) => exact(from).minus(sum(less)).toNumber()

export const product = (...factors: Num[]) =>
  factors.reduce<Decimal>((total, factor) => total.times(exact(factor)), new Decimal(1)).toNumber()

/** Returns 0 if the divisor is 0, as in "0 of 0 settled". */
export const quotient = (a: Num, b: Num) => (exact(b).isZero() ? 0 : exact(a).div(exact(b)).toNumber())

/** Rounds half away from zero: 1.005 gives 1.01 and -1.005 gives -1.01. */
export const round = (value: Num, places = 2) => exact(value).toDecimalPlaces(places, Decimal.ROUND_HALF_UP).toNumber()

/** Truncates instead of rounding: 1.2345678 with 6 places gives 1.234567. */
export const cut = (value: Num, places: number) => exact(value).toDecimalPlaces(places, Decimal.ROUND_DOWN).toNumber()

/** Rounds to a text with all decimal places, as the server expects amounts and ratios: 300.3 gives "300.30". */
export const fixed = (value: Num, places = 2) => exact(value).toFixed(places, Decimal.ROUND_HALF_UP)

/** Splits an amount by ratios into parts of whole cents. The last part takes the remainder, so that the parts add up. */
export function share(amount: Num, ratios: Num[], places = 2) {
  const whole = sum(ratios)
  const parts = ratios.slice(0, -1).map((ratio) => round(quotient(product(amount, ratio), whole), places))
  return ratios.length ? [...parts, difference(amount, ...parts)] : []
}

/** A percentage as the server expects it: 33.33 gives "0.3333". */
export const toFraction = (percent: Num) => fixed(quotient(percent, 100), 4)

/** A percentage from the server: "0.3333" gives 33.33. */
export const toPercent = (fraction: Num) => round(product(fraction, 100))

/** Splits a gross amount into tax and net amount: 113 at 0.13 gives 13 and 100. */
export function taxSplit(gross: Num, rate: Num) {
  const untaxed = round(quotient(gross, sum([1, rate])))
  return { tax: round(difference(gross, untaxed)), untaxed }
}
