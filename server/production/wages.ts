/*
 * Adds up approved wages for a report. The requested type picks an entry of dimensions, which
 * tells how to derive a group id from a booking and a name from that id. The handler filters the
 * bookings, groups them by that id, or by procedure once the request names a group, and turns each
 * group into a row with its share of the filtered total.
 */
import { BOOKED, BY_TIME } from '../../src/production/records'
import { between, byKey, cents, matches, page, post, refuse, sum, type Company } from '../core'
import { departments } from '../core/people'
import { partyName, products } from '../masterdata'
import { projects } from '../projects'
import { bookings, orders, type Booking } from './records'

interface Dimension {
  /** The request parameter that selects one group, to list the procedures in it. */
  key: string
  idOf: (company: Company, booking: Booking) => number | undefined
  /**
   * The booking is passed as well because partyName needs its principalType; the id alone could
   * belong to an employee or a partner.
   */
  nameOf: (company: Company, id: number, booking: Booking) => string | undefined
}

const dimensions: Record<number, Dimension> = {
  1: {
    key: 'principal', idOf: (_, { principalId }) => principalId,
    nameOf: (company, id, { principalType }) => partyName(company, principalType, id),
  },
  2: { key: 'deptId', idOf: (_, { deptId }) => deptId, nameOf: (company, id) => departments.find(company, id)?.deptName },
  3: {
    key: 'projectId', idOf: (company, { processId }) => orders.find(company, processId)?.projectId,
    nameOf: (company, id) => projects.find(company, id)?.projectName,
  },
  4: {
    key: 'serviceId', idOf: (company, { processId }) => orders.find(company, processId)?.serviceId,
    nameOf: (company, id) => products.find(company, id)?.serviceName,
  },
}

/** Approved wages in a time range by group or, within one group, by procedure. The highest come first. */
post('/api/work/getWorkOrderTotalMobile', 'rpt:wh:timePieceCounting:menu', ({ company, body }) => {
  const { key, idOf, nameOf } = dimensions[Number(body.type)] ?? refuse('没有这种汇总方式')
  const within = body[key] !== undefined
  // A booking without an id counts as 0, the same value that its row reports as hsId.
  const counted = bookings.of(company).filter((booking) =>
    booking.status === BOOKED && between(booking.createTime, body.startTime, body.endTime) &&
    (!within || (matches(body[key], idOf(company, booking) ?? 0) && matches(body.principalType, booking.principalType))))
  const all = sum(counted, ({ salary }) => salary)

  const groups = byKey(counted, (booking) => {
    // An employee and a partner may have the same id.
    const kind = key === 'principal' ? booking.principalType : ''
    return within ? String(booking.proceId) : `${kind} ${idOf(company, booking) ?? 0}`
  })
  const rows = [...groups.values()].map((own) => {
    const [first] = own
    const id = idOf(company, first) ?? 0
    const salary = sum(own, (booking) => booking.salary)
    // If a group earned 300, of which 120 was billed by time, jsSalary is 120 and jjSalary the
    // remaining 180. With a filtered total of 1,200, rateText is 25%. A total of 0 gives 0%
    // instead of a division by zero.
    const jsSalary = sum(own.filter(({ billingType }) => billingType === BY_TIME), (booking) => booking.salary)
    return {
      hsId: id, hsName: nameOf(company, id, first) || '未指定', ...(key === 'principal' && { rowsType: first.principalType }),
      ...(within && { proceId: first.proceId, proceName: first.proceName }),
      jsSalary, jjSalary: cents(salary - jsSalary), salary, rateText: `${all ? cents((salary / all) * 100) : 0}%`,
    }
  })
  return page(rows.sort((a, b) => b.salary - a.salary), body).list
})
