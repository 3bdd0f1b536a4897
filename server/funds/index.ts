/** The books of a company: its periods, its own accounts with their balances, the banks. */
import './banks'
import './demo'

export { accountOf, accounts, held } from './accounts'
export { closeAllBut, dayToMove, isClosed, refuseClosed } from './periods'
export { subjects } from './subjects'
