/** The money journal of the company, transfers between its accounts, and bank statements. */
import './journal'
import './statements'
import './transfers'

export { flow } from './journal'
