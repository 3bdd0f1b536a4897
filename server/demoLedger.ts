import dayjs from 'dayjs'
import { book, daysAgo, daysAfter, demoData, employees, many, stockOn, vary, type Company } from './core'
import { contracts } from './sales'

/*
 * A year of business for what no document books yet. An area whose own documents book a kind deletes the line here
 * that stands in for it.
 */

type Entry = Parameters<typeof book>[1]

/** The steps of one matter, each so many days after its beginning; those still to come are left out. */
function steps(company: Company, begunAgo: number, common: Partial<Entry> = {}) {
  return (days: number, kind: Entry['kind'], amount: number, more: Partial<Entry> = {}) => {
    if (days <= begunAgo) book(company, { ...common, ...more, kind, amount, date: daysAgo(begunAgo - days) })
  }
}

/** What the budgets of the projects expect, and what became of the purchases. */
function follow(company: Company) {
  for (const [i, contract] of contracts.of(company).filter(({ signed }) => signed > 0).entries()) {
    const { docType, amount, sellsOrderId, relatedId, suserId, projectId, signTime } = contract
    const ago = dayjs().diff(dayjs(signTime).startOf('day'), 'day')
    const step = steps(company, ago, { contractId: sellsOrderId, employeeId: suserId, partnerId: relatedId, projectId })
    if (docType === 1) {
      // A budget belongs to the project, whatever becomes of the contract.
      if (projectId) step(0, 'budgeted', amount * 0.4, { contractId: undefined })
      continue
    }
    // What was bought today goes through at once, so that no month begins with empty figures.
    const days = (usual: number) => (ago ? usual : 0)
    step(days(8), 'payable', amount, { dueDate: daysAfter(signTime, 38) })
    if (i % 7 || ago > 120) step(days(14 + vary(i, 0, 30)), 'paid', amount)
  }
}

const claimTypes = ['机票火车票', '业务招待费', '住宿费', '市内交通', '办公用品', '培训费', '快递费']

function staff(company: Company) {
  const people = employees(company)
  many(12, (month) => {
    const wages = steps(company, month * 30 + 4, { type: '工资' })
    wages(0, 'expense', people.length * 8_600)
    wages(0, 'moneyOut', people.length * 8_600)
    for (const [index, { id }] of people.entries()) {
      const seed = month * people.length + index
      const step = steps(company, month && month * 30 + vary(seed, 0, 14), { employeeId: id })
      many(3 + ((seed + 3) % 5), (i) => {
        const [type, amount] = [claimTypes[i], vary(seed + i * 5, 48, 2_600)]
        step(0, 'claimed', amount, { type })
        step(0, 'expense', amount, { type })
        step(8, 'reimbursed', amount, { type })
      })
      if (seed % 6 === 0) {
        step(0, 'lent', 3_000)
        step(24, 'repaid', 3_000)
      }
    }
  })
}

/** What came into the warehouses has gone out again, so that they hold what they held. */
function goods(company: Company) {
  many(60, (i) => {
    const ago = i * 6 + vary(i, 0, 5)
    const step = steps(company, ago)
    const stay = ago < 9 ? 0 : 9
    step(0, 'stockIn', vary(i, 26_000, 280_000))
    step(stay, 'stockOut', vary(i, 26_000, 280_000))
    step(2, 'productionIn', vary(i, 9_000, 64_000))
    step(20, 'productionOut', vary(i, 9_000, 64_000))
  })
}

demoData((company) => {
  follow(company)
  staff(company)
  if (stockOn(company)) goods(company)
})
