/** Balances of the company's accounts, with the money received and paid in a period. */
import type { AccountFlow } from '../../src/reports/records'
import { PAYMENT, RECEIPT, type EntryKind } from '../../src/funds/records'
import { between, cents, entries, inflow, moneyInto, outflow, post, sum, type Company } from '../core'
import { accounts, held } from '../funds'
import { flow } from '../journal'
import { moneyRows } from '../journal/journal'
import { unclaimedEntries } from '../settlement'

const [AGREES, DIFFERS] = [1, 2]

/** Transfers count as money received: above 0 on one account and below 0 on the other, so that they add up to 0. */
function accountFlows(company: Company, from: string, to: string): AccountFlow[] {
  const first = accounts.of(company)[0]?.bankId
  const rows = moneyRows(company).filter(({ sfTime }) => between(sfTime, from, to))
  const all = entries(company, [...inflow, ...outflow], { to })
  const unclaimed = unclaimedEntries(company)
  return accounts.of(company).map(({ bankId, accountName, openingBank, bankAccount, initAmount }) => {
    const own = all.filter(({ accountId = first }) => accountId === bankId)
    const moved = (type: EntryKind) =>
      sum(rows.filter((row) => row.accountId === bankId && row.sfType === type), ({ sfAcount }) => sfAcount)
    const transferred = own.filter(({ kind, date }) => kind === 'transferred' && between(date, from, to))
    const amount = cents(initAmount + sum(own, moneyInto))
    return {
      bankName: accountName, openingBank, bankId: bankAccount,
      receivAmount: cents(moved(RECEIPT) + sum(transferred, (entry) => entry.amount)), payAmount: moved(PAYMENT),
      amount, companyBalance: amount,
      // The bank reports money that is not in the journal yet.
      isDiff: unclaimed.some(({ companyBankid }) => companyBankid === bankId) ? DIFFERS : AGREES,
    }
  })
}

post('/api/sys/getFinancial', ['index:board:fund:view', 'fs:summary:view'], ({ company, body }) => {
  const [from, to] = [String(body.sDate ?? ''), String(body.eDate ?? '')]
  const { inAmount: lr, outAmount: lc } = flow(company, from, to)
  return { balance: held(company, to), lr, lc, ...(body.getFinancialDetails && { details: accountFlows(company, from, to) }) }
})
