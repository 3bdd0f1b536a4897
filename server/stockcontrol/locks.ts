import type { LockableProduct, LockableWarehouse } from '../../src/stockcontrol/records'
import { page, post, refuse, reply, table, type Company } from '../core'
import { lotsAt, onHand } from '../goods'
import { products, shownProduct, warehouses } from '../masterdata'

/** Locks goods for a stock count, so that they cannot be moved: one product, or the whole warehouse without a `serviceId`. */
const locks = table<{ lockId: number; whId: number; serviceId?: number }, 'lockId'>('lockId')

const locksOf = (company: Company, whId: number) => locks.of(company).filter((lock) => lock.whId === whId)

/** Without a `serviceId`, returns true only if the whole warehouse is locked. */
export const isLocked = (company: Company, whId: number, serviceId?: number) =>
  locksOf(company, whId).some((lock) => !lock.serviceId || lock.serviceId === serviceId)

/** The products in a warehouse. Includes locked products without stock, so that they can be unlocked. */
function goodsIn(company: Company, whId: number) {
  const inStock = lotsAt(company, { whId }).filter(({ quantity }) => quantity)
  const ids = new Set([...inStock, ...locksOf(company, whId)].map(({ serviceId }) => serviceId))
  return [...ids].flatMap((serviceId) => products.find(company, serviceId) ?? [])
}

export const LOCK = 'wh:inventoryCheck:lock'

post('/api/wareHouse/lockWarehouse/list', LOCK, ({ company, body }) =>
  page(warehouses.of(company), { page: body.page, rows: body.row }, ({ id, name }): LockableWarehouse =>
    ({ id, name, lockedStatus: Number(isLocked(company, id)) })))

/** Locks a warehouse, or unlocks all that is locked there. */
post('/api/wareHouse/lockWarehouse/add', LOCK, ({ company, body }) => {
  const { id: whId } = warehouses.get(company, body.lockWarehouseId)
  const locked = isLocked(company, whId)
  for (const lock of locksOf(company, whId)) locks.remove(company, lock)
  if (!locked) locks.add(company, { whId })
  return reply('操作成功')
})

post('/api/wareHouse/lockWarehouse/listLockServices', LOCK, ({ company, body }) => {
  const { id: whId } = warehouses.get(company, body.lockWarehouseId)
  return goodsIn(company, whId).map(({ serviceId, serviceNo, serviceName, specification }): LockableProduct =>
    ({ serviceId, serviceNo, serviceName, specification, lockedStatus: Number(isLocked(company, whId, serviceId)) }))
})

post('/api/wareHouse/lockWarehouse/addLockServices', LOCK, ({ company, body }) => {
  const { id: whId, name } = warehouses.get(company, body.warehouseId)
  if (isLocked(company, whId)) refuse(`${name}已整体锁定，请先解锁仓库`)
  const chosen: number[] = (body.lockServiceIds ?? []).map((id: unknown) => products.get(company, id).serviceId)
  for (const lock of locksOf(company, whId)) if (chosen.includes(lock.serviceId!)) locks.remove(company, lock)
  if (String(body.locked) === '1') for (const serviceId of new Set(chosen)) locks.add(company, { whId, serviceId })
  return reply('操作成功')
})

/** The locked products of a warehouse, which are the lines of a new stock count. */
post('/api/wareHouse/lockWarehouse/getLockServicesByWareHouse', ['wh:inventoryCheck:add', LOCK], ({ company, body }) => {
  const { id: whId } = warehouses.get(company, body.lockWarehouseId)
  return goodsIn(company, whId)
    .filter(({ serviceId }) => isLocked(company, whId, serviceId))
    .map(({ serviceId }) => ({ ...shownProduct(company, serviceId), quantity: onHand(company, { serviceId, whId }) }))
})
