/** Goods in the warehouses: what lies there, the documents that move it, and what contracts still await. */
import './demo'
import './pickers'

export * from './attributes'
export * from './documents'
export * from './ledger'
export * from './materials'
export * from './ordered'
export * from './prices'
