/** Reports. Nothing is stored here: every figure follows from the ledger and the documents. */
import './analysis'
import './balances'
import './execution'
import './flows'
import './funds'
import './invoices'
import './performance'
import './profit'

export { monthOf } from './spans'
