/** Receivable settlements, pre-receipts, receipts and bank entries. */
import './collections'
import './claims'
import './demo'
import './save'
import './terms'
import './views'

export { unclaimedEntries } from './claims'
export { customerLeft, paidAhead, salesTo, settledOn, takeBackInvoiceable } from './invoiceable'
export { receipts, receiptShares } from './receipts'
