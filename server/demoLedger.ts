import { book, daysAgo, demoData, many, stockOn, vary, type Company } from './core'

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

function production(company: Company) {
  many(60, (i) => {
    const ago = i * 6 + vary(i, 0, 5)
    const step = steps(company, ago)
    step(2, 'productionIn', vary(i, 9_000, 64_000))
    step(20, 'productionOut', vary(i, 9_000, 64_000))
  })
}

demoData((company) => {
  if (stockOn(company)) production(company)
})
