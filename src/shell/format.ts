import dayjs from 'dayjs'

/** Exactly: 1.005 gives 100.5. */
function timesHundred(number: number) {
  const [digits, exponent = '0'] = String(number).split('e')
  return Number(`${digits}e${Number(exponent) + 2}`)
}

/** Missing values, the text "null" and anything that is no number count as 0. */
export function amountOf(value: unknown) {
  const number = value === '' || value === null || value === undefined ? 0 : Number(value)
  return Number.isFinite(number) ? number : 0
}

/** Half away from zero, as amounts are rounded everywhere: 1.005 gives 1.01. */
export function centsOf(value: unknown) {
  const number = amountOf(value)
  return (Math.sign(number) * Math.round(timesHundred(Math.abs(number)))) / 100
}

const grouped = (number: number) => {
  const text = number.toFixed(2).replace(/\B(?=(\d{3})+(?!\d))/g, ',')
  return text === '-0.00' ? '0.00' : text
}

/** Texts in one line, without those that are missing. */
export const joined = (...texts: unknown[]) => texts.filter(Boolean).join(' ')

/** 4567.891 gives 4,567.89. */
export function moneyFormat(value: unknown) {
  return grouped(amountOf(value))
}

/** Unit prices keep all their decimals; of 15 digits, more of which a number does not hold exactly. */
export function priceText(value: unknown) {
  const number = amountOf(value) || 0
  const places = 15 - Math.trunc(Math.abs(number)).toString().length
  return number.toFixed(Math.min(8, Math.max(2, places)))
    .replace(/(\.\d\d\d*?)0+$/, '$1')
    .replace(/\B(?=(\d{3})+\.)/g, ',')
}

/** From 9999 up in units of ten thousand: 25000 gives 2.50万. */
export function moneyFormatNice(value: unknown) {
  const number = amountOf(value)
  return Math.abs(number) < 9999 ? grouped(number) : `${grouped(number / 10000)}万`
}

/** A fraction as percent: 0.125 gives 12.50%. What is no number stays as it is. */
export function ratioFormat(value: unknown) {
  if (value === '' || value === null || value === undefined || Number.isNaN(Number(value))) return value
  return `${timesHundred(Number(value)).toFixed(2)}%`
}

export const DAY = 'YYYY-MM-DD'
export const DATE_TIME = 'YYYY-MM-DD HH:mm:ss'

const dateOf = (value: unknown) =>
  typeof value === 'string' || typeof value === 'number' || value instanceof Date ? dayjs(value) : undefined

/** A date by pattern. A missing one shows nothing; a text that is no date stays as it is. */
export function dateFormat(value: unknown, pattern = DAY): string {
  if (value === null || value === undefined || value === '') return ''
  const date = dateOf(value)
  return date?.isValid() ? date.format(pattern) : String(value)
}

/** The present moment, as documents are sent with it. */
export const timeNow = () => dateFormat(new Date(), DATE_TIME)

/** 2022-07-15 gives 2022年07月. */
export function period(value: unknown) {
  return dateFormat(value, 'YYYY年MM月')
}

/** The texts "YYYY年MM月" of accounting periods, read as the first day of that month. */
export function periodStart(text: string) {
  const [, year, month] = /^(\d{4})年(\d{1,2})月$/.exec(text) ?? []
  return year ? dayjs(new Date(Number(year), Number(month) - 1, 1)) : undefined
}

/** How a record came about. */
export function sourceText(value: unknown) {
  return value === 1 ? '人工' : value === 2 ? '导入' : value
}
