/*
 * Has contract goods produced and tells how much is still to come. `produce` adds orders in
 * production, `beingMade` adds up their open quantities for a product, and the route lists the
 * orders of a project.
 */
import { nextNumber, now, page, post, sum, table, type Company } from '../../core'
import { products } from '../../masterdata'
import type { Contract } from '../records'

interface WorkOrder {
  processId: number
  processNo: string
  projectId: number
  serviceId: number
  processTime: string
  processSummary: string
  plannedQuantity: number
  actualQuantity?: number
  status: number
}

const workOrders = table<WorkOrder>('processId')

const IN_PRODUCTION = 1

/** Has the goods of a contract made for its project. */
export function produce(company: Company, { projectId, devo, sellsOrderAbstract }: Contract) {
  // The contract must have at least one line, as the first one gives product and quantity.
  const [{ serviceId, quantity }] = devo
  // Orders are listed by project, so a contract without one gets no order.
  if (!projectId) return
  workOrders.add(company, {
    processNo: nextNumber(company, 'SCJG'), projectId, serviceId, processTime: now(), processSummary: sellsOrderAbstract,
    plannedQuantity: quantity, status: IN_PRODUCTION,
  })
}

/** How much of a product will come out of production. */
export const beingMade = (company: Company, serviceId: number) =>
  sum(workOrders.of(company).filter((order) => order.serviceId === serviceId && order.status === IN_PRODUCTION),
    ({ plannedQuantity, actualQuantity = 0 }) => plannedQuantity - actualQuantity)

post('/api/sys/whManufactureAll/list', ({ company, body }) =>
  page(workOrders.of(company).filter(({ projectId }) => projectId === Number(body.projectId)), body, (order) => {
    const { serviceNo, serviceName, specification } = products.get(company, order.serviceId)
    return { ...order, serviceNo, serviceName, specification }
  }),
)
