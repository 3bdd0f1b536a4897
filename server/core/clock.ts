import dayjs from 'dayjs'

/** How records write a time. */
export const DATE_TIME = 'YYYY-MM-DD HH:mm:ss'

let moment: string | undefined

/** The time as every record keeps it. Such texts compare in their own order. */
export const now = () => moment ?? dayjs().format(DATE_TIME)
/** A time as it was sent, in the way of records; an empty text where it is none. */
export function timeOf(value: unknown) {
  const time = dayjs(String(value ?? '').trim() || null)
  return time.isValid() ? time.format(DATE_TIME) : ''
}
export const dayOf = (time: string) => time.slice(0, 10)
export const today = () => dayOf(now())
export const period = (time = now()) => dayjs(time).format('YYYY年MM月')
export const isPeriod = (text: unknown) => /^\d{4}年(0[1-9]|1[0-2])月$/.test(String(text))

/** Does something at another time: demo data comes about through the same code as any other, only earlier. */
export function at<T>(time: string, run: () => T): T {
  const before = moment
  moment = time
  try {
    return run()
  } finally {
    moment = before
  }
}

/** What follows at that other time happens an hour later. */
export function anHourLater() {
  moment &&= hoursAfter(moment, 1)
}

const notAfterNow = (time: string) => {
  const present = dayjs().format(DATE_TIME)
  return time < present ? time : present
}

/** A time in the office hours of that day; never one to come. */
export function daysAgo(days: number) {
  return notAfterNow(dayjs().subtract(days, 'day').startOf('day').add(540 + ((days * 37) % 480), 'minute').format(DATE_TIME))
}

export const hoursAfter = (time: string, hours: number) => notAfterNow(dayjs(time).add(hours, 'hour').format(DATE_TIME))
export const daysAfter = (time: string, days: number) => dayjs(time).add(days, 'day').format(DATE_TIME)
