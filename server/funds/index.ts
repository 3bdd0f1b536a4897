/** Accounting periods and subjects, the bank accounts of a company with their balances, and the names of banks. */
import './banks'
import './demo'

export { accountOf, accounts, held } from './accounts'
export { closeAllBut, dayToMove, isClosed, refuseClosed } from './periods'
export { subjects } from './subjects'
