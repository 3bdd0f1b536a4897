import { post, table, type Company } from '../core'
import { averagePrice } from './stock'

/** Prices by token. Users who may not see prices send the token back instead. */
const quotes = table<{ quoteId: number; serviceId: number; price: number }, 'quoteId'>('quoteId')

export function priceToken(company: Company, serviceId: number, price: number) {
  const known = quotes.of(company).find((one) => one.serviceId === serviceId && one.price === price)
  return String((known ?? quotes.add(company, { serviceId, price })).quoteId)
}

/** Returns the price for a token, or undefined if the token belongs to another product. */
export function priceBehind(company: Company, serviceId: number, token: unknown) {
  const quote = quotes.find(company, token)
  return quote?.serviceId === serviceId ? quote.price : undefined
}

post('/api/wareHouse/whInventoryAll/getCurrentAvgPrice', ({ company, body }) => {
  const serviceId = Number(body.serviceId)
  const avgPrice = averagePrice(company, serviceId)
  return { avgPrice, avgPriceToken: priceToken(company, serviceId, avgPrice) }
})
