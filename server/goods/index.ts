/** Goods in the warehouses: stock on hand, stock documents, and open quantities of contracts. */
import './demo'
import './pickers'

export * from './attributes'
export * from './documents'
export * from './materials'
export * from './moves'
export * from './ordered'
export * from './prices'
export {
  averagePrice, freeLots, isAt, keyOf, lotsAt, lotsOfLine, movements, onHand, quantityOf, stockOf, stockValue, TRANSFER, type Lot,
} from './stock'
