import { DISABLED, IN_USE } from '../../src/components/pick/records'
import type { CompanyAccount } from '../../src/funds/records'
import {
  booked, cents, deletable, entries, inflow, matches, moneyInto, outflow, page, post, refuse, refuseIfUsed, search, sum, table,
  textOf, type Body, type Company,
} from '../core'
import { dataGroups } from '../masterdata'
import { subjects } from './subjects'

type Row = Omit<CompanyAccount, 'amount' | 'code' | 'acname' | 'didName'>

export const accounts = table<Row, 'bankId'>('bankId')

/** The account on which a document moves money. */
export function accountOf(company: Company, bankId: unknown) {
  const account = accounts.find(company, bankId) ?? refuse('请选择银行账户')
  if (account.status === DISABLED) refuse(`银行账户“${account.accountName}”已失效`)
  return account
}

/** What all accounts together hold, at the end of a day or month if one is given. */
export function held(company: Company, to?: string) {
  const opening = sum(accounts.of(company), ({ initAmount }) => initAmount)
  return cents(opening + booked(company, inflow, { to }) - booked(company, outflow, { to }))
}

/** What one holds now. Money booked without an account moved on the first one. */
function balance(company: Company, { bankId, initAmount }: Row) {
  const first = accounts.of(company)[0].bankId
  const moved = entries(company, [...inflow, ...outflow]).filter(({ accountId = first }) => accountId === bankId)
  return cents(initAmount + sum(moved, moneyInto))
}

const shown = (company: Company) => (account: Row): CompanyAccount => {
  const subject = subjects.find(company, account.acId)
  return {
    ...account,
    amount: balance(company, account),
    code: subject?.code ?? '',
    acname: subject?.name ?? '',
    didName: dataGroups.find(company, account.did)?.name ?? '不限',
  }
}

const SETTINGS = 'setting:fin:bank:menu'
/** Others choose an account without knowing what is on it. */
const SEE_BALANCES = ['cjgly', 'cwry']

post('/api/sys/selectSBS', ({ company, user, body, can }) => {
  const seen = (account: Row) => ({
    ...shown(company)(account), ...(!SEE_BALANCES.includes(user.roleCode) && { amount: null }),
    // Whoever keeps the accounts sends the opening balance back.
    ...(!can(SETTINGS) && { initAmount: null }),
  })
  if (body.bankId) return seen(accounts.get(company, body.bankId))
  const rows = search(accounts.of(company), body.keyword, 'accountName', 'openingBank', 'bankAccount')
  return page(rows.filter(({ status }) => matches(body.status, status)), body, seen)
})

/** The balance that the editor sends back is none of its fields: money may have moved since. */
function typed(company: Company, body: Body, account?: Row) {
  const accountName = textOf(body.accountName)
  const openingBank = textOf(body.openingBank)
  if (!accountName || !openingBank || !body.acId) refuse('请填写完整！')
  // The journal finds an account by its name.
  if (accounts.of(company).some((one) => one !== account && one.accountName === accountName)) refuse('已有同名的银行账户')
  return {
    accountName, openingBank,
    bankAccount: textOf(body.bankAccount),
    initAmount: cents(Number(body.initAmount) || 0),
    note: textOf(body.note),
    acId: subjects.get(company, body.acId).id,
    did: dataGroups.find(company, body.did)?.id ?? ('' as const),
    status: Number(body.status) === DISABLED ? DISABLED : IN_USE,
  }
}

post('/api/sys/sysBankService', SETTINGS, ({ company, body }) => accounts.add(company, typed(company, body)).bankId)

post('/api/sys/updateSBS', SETTINGS, ({ company, body }) => {
  const account = accounts.get(company, body.bankId)
  Object.assign(account, typed(company, body, account))
})

deletable('sys_bank', SETTINGS, ({ company }, id) => {
  const account = accounts.get(company, id)
  refuseIfUsed(company, account, account.bankId)
  accounts.remove(company, account)
})

/** What the form of a transfer shows of the account that pays; its request calls it `inId`. */
post('/api/fs/transferamount', ({ company, user, body }) => {
  if (!SEE_BALANCES.includes(user.roleCode)) refuse('您无此权限')
  return balance(company, accounts.get(company, body.inId))
})
