/** Received, delivered and signed amounts by employee, partner and department. */
import { employee, entries, post, sum, timeOf, type Kind, type Right } from '../core'
import { chosenOf, grouped, headOf, ranked, type GroupedBy } from './groups'

/**
 * Codes of `getType`; chosenOf refuses a code such as 4.
 */
const groups: Record<string, GroupedBy> = { 1: 'employee', 2: 'partner', 3: 'department' }

function achievement(path: string, needs: Right, kind: Kind) {
  post(`/api/sys/${path}`, needs, ({ company, body }) => {
    const by = chosenOf(groups, body.getType)
    const booked = entries(company, kind, { from: timeOf(body.sDate), to: timeOf(body.eDate) })
    const rows = grouped(company, by, booked, (entry) => entry).map((group) => ({
      ...headOf(by, group), receivAmount: sum(group.rows, ({ amount }) => amount),
      ...(by === 'employee' && { deptName: employee(company, group.rowId)?.deptName }),
    }))
    // Groups whose entries cancel out to 0 are dropped first. The shares are taken from the
    // remaining groups before the keyword applies, so the ratios of a filtered list can add up to
    // less than 1.
    const list = ranked(rows.filter(({ receivAmount }) => receivAmount), ({ receivAmount }) => receivAmount, body.keyword)
    // The sum is taken from the filtered list, so with a keyword it covers the matching rows and
    // not the whole period.
    return { data: { list }, sumAmount: sum(list, ({ receivAmount }) => receivAmount) }
  })
}

achievement('getReceivAchievement', 'rpt:achieve:refund:menu', 'received')
achievement('getChargeAchievement', 'rpt:achieve:omexe:menu', 'delivered')
achievement('getSellsOrderAchievement', 'rpt:achieve:exedetail:menu', 'saleSigned')
