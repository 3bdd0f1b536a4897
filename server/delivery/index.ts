/** What is handed over to customers and what comes back, by documents and, for services, month by month. */
import './save'
import './states'
import './views'
import './demo'

export { deliverSettled, takeBackSettled } from './bySettlement'
export { serviceToReport } from './months'
