import { chosen, pages, type Source } from '@/components/list/pagedList'
import { call, type PageList } from '@/shell/http'
import type { LockableProduct, LockableWarehouse, StockCheck, StockCheckLine, StockCheckRow } from './records'

const quiet = { quiet: true }

/** Where the operations of locks and of checks lie. */
export const LOCKS = '/api/wareHouse/lockWarehouse'
export const CHECKS = '/api/wareHouse/whInventoryCheckAll'

/** All warehouses on one page; the server knows its size by this name. */
export const lockableWarehouses = () =>
  call<PageList<LockableWarehouse>>(`${LOCKS}/list`, { page: 1, row: 100 }, quiet)
export const lockableProducts = (lockWarehouseId: number) =>
  call<PageList<LockableProduct>>(`${LOCKS}/listLockServices`, { lockWarehouseId }, quiet)
/** What is locked in a warehouse, with what the books say of it. */
export const lockedGoods = (lockWarehouseId: number) =>
  call<StockCheckLine[]>(`${LOCKS}/getLockServicesByWareHouse`, { lockWarehouseId }, quiet)

const allChecks = pages<StockCheckRow>(`${CHECKS}/getInventoryCheckList`)
/** Who counted is always named, if only by an empty text. */
export const checks: Source<StockCheckRow> = ({ userId = '', ...query }) => allChecks({ ...chosen(query), userId })
export const readCheck = (checkId: unknown) =>
  call<StockCheck>(`${CHECKS}/getInventoryCheckDetail`, { checkId }, quiet)
