import type { PartyKind } from '../../src/components/pick/records'
import type { Debt } from './debts'
import type { Call } from './operations'
import type { Company } from './people'
import { refuse } from './refusal'

/** What the company's journal shows of a receipt or a payment. Date, account and amount it takes from the ledger. */
export interface MoneyDocument {
  documentNo: string
  /** The day on which the money came or went. */
  date: string
  /** What the money was for, in a few words: 销售回款, 费用报销 … */
  category: string
  partyType: PartyKind
  partyId: number
  partyName: string
  /** What it was for, where one payment was for several documents. */
  debts?: Pick<Debt, 'documentId' | 'title' | 'category' | 'partyType' | 'partyId'>[]
  referNo?: string
  note: string
  /** Who has entered it. */
  creatorId: number
}

interface Source {
  kind: 'receipt' | 'payment'
  find(company: Company, id: unknown): MoneyDocument | undefined
  /** Takes the document back: what it settled is open again, and the ledger has it once more with a minus. */
  cancel(call: Call, id: unknown): void
}

const sources: Source[] = []

/**
 * The areas of receipts and payments enter them here once, when the server starts. What such a document books names it as
 * `documentId`.
 */
export const movesMoney = (source: Source) => void sources.push(source)

export function moneyDocument(company: Company, id: unknown) {
  for (const { kind, find } of sources) {
    const found = find(company, id)
    if (found) return { ...found, kind }
  }
  return undefined
}

export function cancelMoney(call: Call, kind: Source['kind'], id: unknown) {
  const source = sources.find((one) => one.kind === kind && one.find(call.company, id))
  if (!source) refuse(kind === 'receipt' ? '该收款不存在或已被取消' : '该付款不存在或已被取消')
  source.cancel(call, id)
}
