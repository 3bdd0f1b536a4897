import dayjs from 'dayjs'

/** Format of dates and times in records. */
export const DATE_TIME = 'YYYY-MM-DD HH:mm:ss'

let fixedTime: string | undefined

/** Current time in the format of records. These texts sort chronologically. */
export const now = () => fixedTime ?? dayjs().format(DATE_TIME)
/** Converts a date of a request to the format of records. Returns an empty text if it is missing or invalid. */
export function timeOf(value: unknown) {
  const time = dayjs(String(value ?? '').trim() || null)
  return time.isValid() ? time.format(DATE_TIME) : ''
}
export const dayOf = (time: string) => time.slice(0, 10)
export const today = () => dayOf(now())
export const period = (time = now()) => dayjs(time).format('YYYY年MM月')
export const isPeriod = (text: unknown) => /^\d{4}年(0[1-9]|1[0-2])月$/.test(String(text))

/** Runs a function with a fixed current time, so that the regular operations can create demo data in the past. */
export function at<T>(time: string, run: () => T): T {
  const before = fixedTime
  fixedTime = time
  try {
    return run()
  } finally {
    fixedTime = before
  }
}

/** Moves the fixed time of `at` forward by an hour. */
export function anHourLater() {
  fixedTime &&= hoursAfter(fixedTime, 1)
}

const notAfterNow = (time: string) => {
  const present = dayjs().format(DATE_TIME)
  return time < present ? time : present
}

/** A time within the office hours of that day, but never in the future. */
export function daysAgo(days: number) {
  return notAfterNow(dayjs().subtract(days, 'day').startOf('day').add(540 + ((days * 37) % 480), 'minute').format(DATE_TIME))
}

export const hoursAfter = (time: string, hours: number) => notAfterNow(dayjs(time).add(hours, 'hour').format(DATE_TIME))
export const daysAfter = (time: string, days: number) => dayjs(time).add(days, 'day').format(DATE_TIME)
