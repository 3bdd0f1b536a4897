import type { Company } from '../core'
import { products } from '../masterdata'

/** What the line of a document shows of its product. */
export function faceOf(company: Company, serviceId: number) {
  const { serviceNo, serviceName, specification, serviceUnit, openAttri } = products.get(company, serviceId)
  return { serviceId, serviceNo, serviceName, specification, serviceUnit, openAttri }
}
