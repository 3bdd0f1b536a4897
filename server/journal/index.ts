/** The money of the company: its journal, transfers between its accounts, and what the banks report. */
import './journal'
import './statements'
import './transfers'

export { flow } from './journal'
