/*
 * Records what has been settled on the payment terms of a contract and books it as receivable. A
 * term can be settled in several parts, so `settlementsOf` returns a list for each term.
 */
import { book, cents, daysAfter, nextNumber, now, table, type Company } from '../../core'
import type { Contract, Term } from '../records'

/** What has been settled with the customer on a term of the contract. */
interface Settlement {
  receivableId: number
  receivableNo: string
  sellsOrderId: number
  settlementId: number
  amount: number
  time: string
}

const settlements = table<Settlement>('receivableId')

export const settlementsOf = (company: Company, settlementId: number) =>
  settlements.of(company).filter((one) => one.settlementId === settlementId)

const DAYS_TO_PAY = 30

/**
 * Settles the whole term unless a smaller amount is given. The row is added before the booking,
 * which refers to its `receivableId`.
 */
export function settle(company: Company, contract: Contract, term: Term, amount = term.amount) {
  const { sellsOrderId, relatedId, suserId, projectId } = contract
  const settlement = settlements.add(company, {
    receivableNo: nextNumber(company, 'YSJS'), sellsOrderId, settlementId: term.settlementId, amount: cents(amount), time: now(),
  })
  // The due date counts from the day of settling, not from the planned date of the term.
  book(company, {
    kind: 'receivable', amount, dueDate: daysAfter(now(), DAYS_TO_PAY), partnerId: relatedId, employeeId: suserId, projectId,
    contractId: sellsOrderId, documentId: settlement.receivableId,
  })
  return settlement
}
