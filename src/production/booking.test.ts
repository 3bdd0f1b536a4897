/*
 * Checks how job booking forms are built, validated and priced. `form` has `bookingOf` build one
 * from a piecework step, then fills in the user's entries for `bookingFault` and `wageOf`. The
 * last test gives `bookingOf` a stored booking instead.
 */
import { expect, test } from 'vitest'
import { bookingFault, bookingOf, hoursOf, wageOf, type BookingForm } from './booking'
import { BY_PIECE, BY_TIME, type JobBooking } from './records'

const step = { pmanId: 1, proceId: 2, principalType: 1, principal: '3', principalName: '袁志强', billingType: BY_PIECE, price: 3.5 }
const times = (from: string, to: string) => ({ startTime: `2026-03-02 ${from}:00`, endTime: `2026-03-02 ${to}:00` })
/**
 * `line` changes the step before `bookingOf` derives the form from it, `fields` the finished form.
 * A new booking has a blank quantity, which `bookingFault` would reject, hence the 12.
 */
const form = (fields: Partial<BookingForm> = {}, line: object = {}) =>
  ({ ...bookingOf({ ...step, ...line }), quantity: '12', ...fields })

/**
 * The first fault found is returned, so each form passes the checks that come before the one it
 * tests.
 */
const cases: [string, BookingForm, string | false][] = [
  ['piecework needs no times', form(), false],
  ['hourly work needs both times', form({ startTime: '2026-03-02 08:00:00' }, { billingType: BY_TIME }), '请选择起止时间'],
  ['the end must be after the start', form(times('10:00', '09:00')), '请选择正确的起止时间'],
  ['the start and the end must differ', form(times('10:00', '10:00')), '请选择正确的起止时间'],
  ...['', '0', '01', '1.5', '-2'].map((quantity) =>
    [`"${quantity}" is not a valid quantity`, form({ quantity }), '请填写完成数量'] as typeof cases[0]),
  ['the hours can have one decimal only', form({ userTime: '1.25' }), '用时应为整数或1位小数'],
  ['with several persons responsible, one must be chosen', form({}, { principal: '3,5' }), '请选择负责人'],
]
test.each(cases)('checking a job booking: %s', (_, booking, fault) => {
  expect(bookingFault(booking, true)).toBe(fault)
})

test('a draft needs no person responsible', () => {
  expect(bookingFault(form({}, { principal: '3,5' }), false)).toBe(false)
})

test('wages are exact, and hours are rounded down to one decimal', () => {
  expect(wageOf(form())).toBe(42)
  expect(wageOf(form({ quantity: 3 }, { price: 0.1 }))).toBe(0.3)
  // 119 minutes / 6 is 19.83, floored to 19 tenths of an hour.
  const hours = hoursOf(times('08:00', '09:59'))
  expect([hours, hoursOf(times('09:00', '09:00'))]).toEqual([1.9, undefined])
  expect(wageOf(form({ userTime: hours }, { billingType: BY_TIME, price: 20 }))).toBe(38)
})

test('a stored booking opens unchanged, with its billing type', () => {
  // `orderId` marks the booking as stored, so its quantity and hours are kept; `billType`
  // overrides the step's `billingType`.
  const stored: Partial<JobBooking> = {
    ...step, principal: 3, orderId: 9, quantity: 7, userTime: 2.5, billType: BY_TIME, remark: '返修',
  }
  expect(bookingOf(stored)).toMatchObject({
    orderId: 9, quantity: 7, userTime: 2.5, remark: '返修', principal: 3, responsible: '袁志强', step: { billingType: BY_TIME },
  })
})
