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

/** The account that a document names; refuses if it is missing or disabled. */
export function accountOf(company: Company, bankId: unknown) {
  const account = accounts.find(company, bankId) ?? refuse('请选择银行账户')
  if (account.status === DISABLED) refuse(`银行账户“${account.accountName}”已失效`)
  return account
}

/** The total balance of all accounts, now or at the end of a day or month. */
export function held(company: Company, to?: string) {
  const opening = sum(accounts.of(company), ({ initAmount }) => initAmount)
  return cents(opening + booked(company, inflow, { to }) - booked(company, outflow, { to }))
}

/** The current balance of an account. Ledger entries without an account belong to the first one. */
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
/** The roles that see balances. All others can only choose accounts. */
const SEE_BALANCES = ['cjgly', 'cwry']

post('/api/sys/selectSBS', ({ company, user, body, can }) => {
  const seen = (account: Row) => ({
    ...shown(company)(account), ...(!SEE_BALANCES.includes(user.roleCode) && { amount: null }),
    // Users who can edit accounts need the opening balance, since the form sends it back.
    ...(!can(SETTINGS) && { initAmount: null }),
  })
  if (body.bankId) return seen(accounts.get(company, body.bankId))
  const rows = search(accounts.of(company), body.keyword, 'accountName', 'openingBank', 'bankAccount')
  return page(rows.filter(({ status }) => matches(body.status, status)), body, seen)
})

/** The fields of an account from its form. Ignores the balance, which may have changed since the form was loaded. */
function typed(company: Company, body: Body, account?: Row) {
  const accountName = textOf(body.accountName)
  const openingBank = textOf(body.openingBank)
  if (!accountName || !openingBank || !body.acId) refuse('请填写完整！')
  // The journal finds accounts by name, so names must be unique.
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

/** The balance of the paying account, for the transfer form. Its request calls this account `inId`. */
post('/api/fs/transferamount', ({ company, user, body }) => {
  if (!SEE_BALANCES.includes(user.roleCode)) refuse('您无此权限')
  return balance(company, accounts.get(company, body.inId))
})
