/** Money that somebody claims: expense reports, purchase settlements, the company's other expenses, and their refunds. */
import './batch'
import './demo'
import './lists'
import './money'
import './refunds'
import './states'

export { reports } from './records'
