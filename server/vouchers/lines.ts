import { receiptTypes } from '../../src/kits/money/records'
import { cents, type Company, type Entry, type Kind } from '../core'
import { FOUND, LOST } from '../core/ledger'
import { accounts, subjects } from '../funds'

export interface Line {
  /** The code of the accounting subject. */
  code: string
  debitAmount: number
  creditAmount: number
  /** The ledger entry, for its partner, employee, contract, project and bank account. */
  about: Partial<Entry>
}

/** Placeholder for the subject of the bank account on which the money moved. */
const BANK = 'bank'

/** The subjects to debit and to credit for each kind of ledger entry. Negative amounts swap them. */
const sides: Partial<Record<Kind, [debit: string, credit: string]>> = {
  receivable: ['1122', '2203'],
  delivered: ['2203', '5001'],
  received: [BANK, '1122'],
  payable: ['1402', '2202'],
  paid: ['2202', BANK],
  expense: ['5602', '2241'],
  reimbursed: ['2241', BANK],
  lent: ['1221', BANK],
  repaid: [BANK, '1221'],
  writtenOff: ['2241', '1221'],
  moneyIn: [BANK, '5301'],
  moneyOut: ['5602', BANK],
  stockIn: ['1405', '1402'],
  stockOut: ['1406', '1405'],
  invoiceOut: ['2203', '2221'],
}

/** The kinds of ledger entries that get vouchers. Transfers have no `sides`, since each of their two entries is one line. */
export const bookedKinds = [...(Object.keys(sides) as Kind[]), 'transferred' as const]

/** The subjects for the cost of goods. The stock itself is booked by another entry, and subject 1406 or 1402 balances the two. */
const goods: Record<string, [debit: string, credit: string]> = {
  销售成本: ['5401', '1406'], [LOST]: ['5602', '1406'], [FOUND]: ['5602', '1402'],
}
/** The types of received money that is not written off yet. */
const NOT_WRITTEN_OFF = ['预收款项', ...Object.values(receiptTypes)]

function sidesOf({ kind, type = '' }: Entry) {
  if (kind === 'expense' && goods[type]) return goods[type]
  if (kind === 'moneyIn' && NOT_WRITTEN_OFF.includes(type)) return [BANK, '2203']
  return sides[kind] ?? []
}

const whom = ['partnerId', 'employeeId', 'contractId', 'projectId', 'accountId'] as const

/** Merges credit lines that have the same subject, partner, employee, contract, project and bank account. */
function merged(lines: Line[]) {
  const kept: Line[] = []
  for (const line of lines) {
    const known = kept.find(({ code, creditAmount, about }) =>
      creditAmount && line.creditAmount && code === line.code && whom.every((key) => about[key] === line.about[key]))
    if (known) known.creditAmount = cents(known.creditAmount + line.creditAmount)
    else kept.push(line)
  }
  return kept
}

export const linesFor = (company: Company, booked: Entry[]) => merged(booked.flatMap((entry) => bothSides(company, entry)))

function bothSides(company: Company, entry: Entry): Line[] {
  const amount = entry.kind === 'invoiceOut' ? (entry.tax ?? 0) : entry.amount
  if (!amount) return []
  const account = accounts.find(company, entry.accountId)
  const line = (code: string, debit: boolean): Line => ({
    code: code === BANK ? (subjects.find(company, account?.acId)?.code ?? '') : code,
    debitAmount: debit ? Math.abs(amount) : 0,
    creditAmount: debit ? 0 : Math.abs(amount),
    about: entry,
  })
  if (entry.kind === 'transferred') return [line(BANK, amount > 0)]
  const [debit, credit] = sidesOf(entry)
  const both = amount > 0 ? [line(debit, true), line(credit, false)] : [line(credit, true), line(debit, false)]
  // Writing off an advance moves no money: its two entries balance without their lines for a bank account.
  return account ? both : both.filter(({ code }) => code)
}
