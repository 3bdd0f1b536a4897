/** Contracts with customers and suppliers, and what hangs on those with customers. */
import './lists'
import './related/money'
import './related/workOrders'
import './states'
import './demo'

export { purchasesFor } from './progress'
export * from './records'
export { deliver, deliverUpTo, deliversWith } from './related/deliveries'
export { listed } from './views'
