import dayjs from 'dayjs'
import {
  book, bookMoney, daysAgo, debtChanged, debts, demoData, employees, many, stockOn, take, vary, type Company,
} from './core'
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

/** The profit that the budgets of the projects expect, whatever becomes of their contracts. */
function plan(company: Company) {
  for (const { docType, signed, amount, projectId, suserId, relatedId, signTime } of contracts.of(company)) {
    if (docType !== 1 || signed <= 0 || !projectId) continue
    book(company, {
      kind: 'budgeted', amount: amount * 0.4, employeeId: suserId, partnerId: relatedId, projectId, date: signTime,
    })
  }
}

/** Pays what was claimed and settled, all but the latest. */
function pay(company: Company) {
  for (const [index, debt] of debts(company, 'report').entries()) {
    const ago = dayjs().diff(dayjs(debt.date).startOf('day'), 'day')
    if (ago < 10 || (ago < 120 && index % 7 === 0)) continue
    const { entryId } = bookMoney(company, debt, debt.amount, { date: daysAgo(ago - 8) })
    take(company, entryId, 'pay', [{ fromId: debt.documentId, amount: debt.amount, whole: debt.amount }])
    debtChanged(company, 'report', debt.documentId, employees(company)[0])
  }
}

function staff(company: Company) {
  const people = employees(company)
  many(12, (month) => {
    const wages = steps(company, month * 30 + 4, { type: '工资' })
    wages(0, 'expense', people.length * 8_600)
    wages(0, 'moneyOut', people.length * 8_600)
    for (const [index, { id: employeeId }] of people.entries()) {
      const seed = month * people.length + index
      if (seed % 6) continue
      const step = steps(company, month && month * 30 + vary(seed, 0, 14), { employeeId })
      step(0, 'lent', 3_000)
      step(24, 'repaid', 3_000)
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
  plan(company)
  pay(company)
  staff(company)
  if (stockOn(company)) goods(company)
})
