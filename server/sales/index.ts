/** Contracts with customers and suppliers, and what hangs on those with customers. */
import './lists'
import './related/deliveries'
import './related/receipts'
import './related/workOrders'
import './states'
import './demo'

export * from './records'
