/** Sales and purchase contracts. */
import './lists'
import './purchases'
import './states'
import './demo'

export { contractKindOf } from './kinds'
export { linesToSettle, progressOf, purchasesFor, refuseOversettled, saleFigures } from './progress'
export * from './records'
export { moneyOn } from './money'
export { listed } from './views'
