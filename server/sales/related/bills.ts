/*
 * Keeps bills of materials and tells what a product is made of, with the stock of each part.
 * `partsOf` joins the bill with the product data and the stock, and the route returns that list.
 * The demo data fills the table from a short text, turning product numbers into ids.
 */
import { demoData, post, refuse, table, type Company } from '../../core'
import { onHand } from '../../goods'
import { products } from '../../masterdata'

interface Bill {
  billId: number
  serviceId: number
  /** How much of each part goes into one piece. */
  parts: { serviceId: number; dosage: number }[]
}

const bills = table<Bill>('billId')

/** What a product is made of. */
export function partsOf(company: Company, serviceId: unknown) {
  // Without a bill, or with an id that is not a number, the result is an empty list, which the
  // route turns into a refusal.
  const bill = bills.of(company).find((one) => one.serviceId === Number(serviceId))
  return (bill?.parts ?? []).map((part) => {
    const { fieldIds: _fields, ...product } = products.get(company, part.serviceId)
    const quantity = onHand(company, { serviceId: part.serviceId })
    return { ...product, ...part, whStock: quantity, inTransit: quantity }
  })
}

const NONE = 999

post('/api/whMaterialsAll/one', ({ company, body }) => {
  const detailVOList = partsOf(company, body.serviceId)
  if (!detailVOList.length) refuse(NONE, '该产品没有物料清单')
  return { serviceId: Number(body.serviceId), detailVOList }
})

const made = `
CP-1002 DQ-5001:4 DQ-5003:1 JX-6002:4 YL-4002:3
CP-2001 YL-4002:6 DQ-5001:1 JX-6004:24
CP-2003 YL-4004:4 JX-6005:2 DQ-5004:2`

demoData((company) => {
  const idOf = (number: string) => products.of(company).find(({ serviceNo }) => serviceNo === number)?.serviceId
  for (const line of made.trim().split('\n')) {
    // `CP-1002 DQ-5001:4` gives the product CP-1002 and one part, DQ-5001 with a dosage of 4.
    const [product, ...parts] = line.split(' ')
    const serviceId = idOf(product)
    // A bill is left out if its product is not in the company's master data.
    if (!serviceId) continue
    bills.add(company, {
      serviceId,
      parts: parts.map((part) => ({ serviceId: idOf(part.split(':')[0])!, dosage: Number(part.split(':')[1]) })),
    })
  }
})
