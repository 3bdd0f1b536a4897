/** Partners, products and other lists that documents choose from. */
import './demo'

export * from './lookups'
export * from './parties'
export * from './partners'
export * from './products'
