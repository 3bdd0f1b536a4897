/** Deliveries to customers and their returns, and monthly reports of services. */
import './save'
import './states'
import './views'
import './demo'

export { deliverSettled, takeBackSettled } from './bySettlement'
export { serviceToReport } from './months'
