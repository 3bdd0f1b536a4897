/** Reports. Nothing is stored here: every figure follows from the ledger and the documents. */
import './balances'

export { claimsOf, openAt, overdueAt, owedAt, type Side } from './owed'
