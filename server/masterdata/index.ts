/** Partners, products, stock and the lists that every document chooses from. */
import './demo'

export * from './attributes'
export * from './lookups'
export * from './parties'
export * from './partners'
export * from './products'
export * from './stock'
