import dayjs from 'dayjs'
import {
  book, cents, daysAgo, demoData, entries, inflow, newCompany, outflow, page, period, post, refuse, same, search, stockOn, table,
  type Company,
} from './core'

/** An account of the company itself. */
interface BankAccount {
  bankId: number
  accountName: string
  openingBank: string
  bankAccount: string
  initAmount: number
  note: string
  /** 0 in use, 1 disabled. */
  status: number
}

interface AccountingPeriod {
  periodId: number
  period: string
  /** 0 open, 1 closed. */
  status: number
}

export const accounts = table<BankAccount>('bankId')
export const periods = table<AccountingPeriod>('periodId')

/** The account on which a document moves money. */
export const accountOf = (company: Company, bankId: unknown) => accounts.find(company, bankId) ?? refuse('请选择银行账户')

/** What an account holds by the ledger. Money booked without an account moved on the first one. */
export function balance(company: Company, { bankId }: BankAccount) {
  const first = accounts.of(company)[0]?.bankId
  return cents(
    entries(company, [...inflow, ...outflow])
      .filter(({ accountId = first }) => accountId === bankId)
      .reduce((total, { kind, amount }) => total + (inflow.includes(kind) ? amount : -amount), 0),
  )
}

post('/api/sys/selectSBS', ({ company, body }) => {
  const shown = (account: BankAccount) => ({ ...account, amount: balance(company, account) })
  if (body.bankId) return shown(accounts.get(company, body.bankId))
  const rows = search(accounts.of(company), body.keyword, 'accountName', 'openingBank', 'bankAccount')
  return page(rows.filter((account) => same(body.status, account.status)), body, shown)
})

/** The open periods, the latest last. */
post('/api/sys/getacccoutp', ({ company }) => periods.of(company).filter(({ status }) => status === 0))

newCompany((company) => {
  const start = dayjs(company.startPeriod.replace('年', '-').replace('月', '-01'))
  const months = Math.max(dayjs().startOf('month').diff(start, 'month'), 0)
  for (let month = 0; month <= months; month++) {
    periods.add(company, { period: period(start.add(month, 'month').format('YYYY-MM-DD')), status: 0 })
  }
})

demoData((company) => {
  for (const closed of periods.of(company).slice(0, -6)) closed.status = 1
  const scale = stockOn(company) ? 1 : 0.7
  const rows: [name: string, bank: string, number: string, opening: number][] = [
    ['基本户', company.bankName, company.bankAccount, 2_200_000],
    ['一般户', '招商银行杭州分行营业部', '571909238810668', 540_000],
    ['备用金', '现金', '', 20_000],
    ['外币账户（美元货款及海外项目保证金专用）', '中国银行浙江省分行', '350675012847', 100_000],
  ]
  for (const [accountName, openingBank, bankAccount, opening] of rows) {
    const initAmount = opening * scale
    const { bankId } = accounts.add(company, { accountName, openingBank, bankAccount, initAmount, note: '', status: 0 })
    book(company, { kind: 'moneyIn', amount: initAmount, accountId: bankId, type: '期初余额', date: daysAgo(385) })
  }
})
