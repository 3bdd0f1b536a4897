/** Partners, products and the lists that every document chooses from. */
import './demo'

export * from './lookups'
export * from './parties'
export * from './partners'
export * from './products'
