/** Reports. They store nothing: all figures are calculated from the ledger and the documents. */
import './analysis'
import './balances'
import './execution'
import './flows'
import './funds'
import './invoices'
import './performance'
import './profit'

export { monthOf } from './spans'
