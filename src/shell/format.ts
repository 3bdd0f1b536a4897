import dayjs from 'dayjs'

/** Multiplies by 100 without a rounding error: 1.005 gives 100.5. */
function timesHundred(number: number) {
  const [digits, exponent = '0'] = String(number).split('e')
  return Number(`${digits}e${Number(exponent) + 2}`)
}

/** Missing values and texts that are not numbers count as 0. */
export function amountOf(value: unknown) {
  const number = value === '' || value === null || value === undefined ? 0 : Number(value)
  return Number.isFinite(number) ? number : 0
}

/** Rounds an amount to cents, half away from zero: 1.005 gives 1.01. */
export function centsOf(value: unknown) {
  const number = amountOf(value)
  return (Math.sign(number) * Math.round(timesHundred(Math.abs(number)))) / 100
}

const grouped = (number: number) => {
  const text = number.toFixed(2).replace(/\B(?=(\d{3})+(?!\d))/g, ',')
  return text === '-0.00' ? '0.00' : text
}

/** Joins the texts with spaces and skips empty ones. */
export const joined = (...texts: unknown[]) => texts.filter(Boolean).join(' ')

/** 4567.891 gives 4,567.89. */
export function moneyFormat(value: unknown) {
  return grouped(amountOf(value))
}

/** Shows a unit price with 2 to 8 decimals, within the 15 digits that a number holds exactly. */
export function priceText(value: unknown) {
  const number = amountOf(value) || 0
  const places = 15 - Math.trunc(Math.abs(number)).toString().length
  return number.toFixed(Math.min(8, Math.max(2, places)))
    .replace(/(\.\d\d\d*?)0+$/, '$1')
    .replace(/\B(?=(\d{3})+\.)/g, ',')
}

/** Shows amounts from 9999 up in units of ten thousand: 25000 gives 2.50万. */
export function moneyFormatNice(value: unknown) {
  const number = amountOf(value)
  return Math.abs(number) < 9999 ? grouped(number) : `${grouped(number / 10000)}万`
}

/** Shows a fraction as a percentage: 0.125 gives 12.50%. Values that are not numbers are returned unchanged. */
export function ratioFormat(value: unknown) {
  if (value === '' || value === null || value === undefined || Number.isNaN(Number(value))) return value
  return `${timesHundred(Number(value)).toFixed(2)}%`
}

export const DAY = 'YYYY-MM-DD'
export const DATE_TIME = 'YYYY-MM-DD HH:mm:ss'

const dateOf = (value: unknown) =>
  typeof value === 'string' || typeof value === 'number' || value instanceof Date ? dayjs(value) : undefined

/** Formats a date. Missing values give an empty text, and texts that are not dates are returned unchanged. */
export function dateFormat(value: unknown, pattern = DAY): string {
  if (value === null || value === undefined || value === '') return ''
  const date = dateOf(value)
  return date?.isValid() ? date.format(pattern) : String(value)
}

/** The current time in the format that documents use. */
export const timeNow = () => dateFormat(new Date(), DATE_TIME)

/** 2022-07-15 gives 2022年07月. */
export function period(value: unknown) {
  return dateFormat(value, 'YYYY年MM月')
}

/** Parses an accounting period, such as 2022年07月, to the first day of that month. */
export function periodStart(text: string) {
  const [, year, month] = /^(\d{4})年(\d{1,2})月$/.exec(text) ?? []
  return year ? dayjs(new Date(Number(year), Number(month) - 1, 1)) : undefined
}

/** How a record was created: by hand or by an import. */
export function sourceText(value: unknown) {
  return value === 1 ? '人工' : value === 2 ? '导入' : value
}
