/** Reimbursements, purchase settlements and other expenses of the company, with their refunds. */
import './batch'
import './demo'
import './lists'
import './money'
import './refunds'
import './states'

export { reports } from './records'
