import { book, daysAgo, daysAfter, demoData, employees, many, newId, optionOn, pick, vary, withRole, type Company } from './core'
import { partners } from './masterdata'
import { projects } from './projects'

/*
 * A year of business for what no document books yet. An area whose own documents book a kind deletes the line here
 * that stands in for it.
 */

const YEAR = 365

type Entry = Parameters<typeof book>[1]

/** The steps of one matter, each so many days after its beginning; those still to come are left out. */
function steps(company: Company, begunAgo: number, common: Partial<Entry> = {}) {
  return (days: number, kind: Entry['kind'], amount: number, more: Partial<Entry> = {}) => {
    if (days <= begunAgo) book(company, { ...common, ...more, kind, amount, date: daysAgo(begunAgo - days) })
  }
}

/** Contracts over the whole year, and some that go through in one day, so that no month begins with empty figures. */
function contracts(count: number, make: (i: number, ago: number, days: (usual: number) => number) => void) {
  const apart = Math.floor(YEAR / count)
  many(count, (i) => make(i, YEAR - i * apart - vary(i, 0, apart - 1), (usual) => usual))
  many(7, (i) => make(count + i, 0, () => 0))
}

const vat = (amount: number) => (amount / 1.13) * 0.13
const [CUSTOMER, SUPPLIER] = [1, 3]

function sales(company: Company, scale: number) {
  const sellers = withRole(company, 'xsry')
  const customers = partners.of(company).filter(({ relatedType }) => relatedType !== SUPPLIER)
  const open = projects.of(company).slice(1)
  contracts(73, (i, ago, days) => {
    const amount = vary(i, 38_000, 460_000) * scale
    const { projectId } = pick(open, i * 3)
    const step = steps(company, ago, {
      contractId: newId(), employeeId: sellers[i % sellers.length].id, partnerId: pick(customers, i).relatedId, projectId,
    })
    step(0, 'saleSigned', amount)
    step(0, 'budgeted', amount * 0.4)
    step(days(6), 'delivered', amount)
    step(days(6), 'expense', amount * vary(i, 50, 68) / 100, { type: '销售成本' })
    step(days(9), 'receivable', amount, { dueDate: daysAfter(daysAgo(ago), 39) })
    step(days(11), 'invoiceOut', amount, { tax: vat(amount) })
    if (i % 9 || ago > 150) step(days(12 + vary(i, 0, 40)), 'received', amount)
  })
}

function purchases(company: Company, scale: number) {
  const buyers = withRole(company, 'cgry')
  const suppliers = partners.of(company).filter(({ relatedType }) => relatedType !== CUSTOMER)
  contracts(60, (i, ago, days) => {
    const amount = vary(i, 26_000, 310_000) * scale
    const step = steps(company, ago, {
      contractId: newId(), employeeId: buyers[i % buyers.length].id, partnerId: pick(suppliers, i).relatedId,
    })
    step(0, 'purchaseSigned', amount)
    step(days(8), 'payable', amount, { dueDate: daysAfter(daysAgo(ago), 38) })
    step(days(10), 'invoiceIn', amount, { tax: vat(amount) })
    if (i % 7 || ago > 120) step(days(14 + vary(i, 0, 30)), 'paid', amount)
  })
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
  const scale = company.business === 'manufacture' ? 1 : 0.7
  sales(company, scale)
  purchases(company, scale)
  staff(company)
  if (optionOn(company, 100)) goods(company)
})
