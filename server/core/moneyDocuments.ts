import type { PartyKind } from '../../src/components/pick/records'
import type { Debt } from './debts'
import type { Call } from './operations'
import type { Company } from './people'
import { refuse } from './refusal'

/** A receipt or payment as shown in the journal, which takes account and amount from the ledger. */
export interface MoneyDocument {
  documentNo: string
  /** Day of the money transfer. */
  date: string
  /** Purpose of the money: 销售回款, 费用报销 … */
  category: string
  partyType: PartyKind
  partyId: number
  partyName: string
  /** The settled documents, if one payment settles several. */
  debts?: Pick<Debt, 'documentId' | 'title' | 'category' | 'partyType' | 'partyId'>[]
  referNo?: string
  note: string
  creatorId: number
}

interface Source {
  kind: 'receipt' | 'payment'
  find(company: Company, id: unknown): MoneyDocument | undefined
  /** Reopens the documents that this one settled and reverses its ledger entries. */
  cancel(call: Call, id: unknown): void
}

const sources: Source[] = []

/** Registers a type of receipts or payments at server start. Their ledger entries must refer to them as `documentId`. */
export const registerMoneyDocuments = (source: Source) => void sources.push(source)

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
