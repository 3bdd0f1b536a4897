import { chosen, pages, type Source } from '@/components/list/pagedList'
import { call, type PageList } from '@/shell/http'
import type { LockableProduct, LockableWarehouse, StockCheck, StockCheckLine, StockCheckRow } from './records'

const quiet = { quiet: true }

/** Paths of the operations for locks and for stock counts. */
export const LOCKS = '/api/wareHouse/lockWarehouse'
export const CHECKS = '/api/wareHouse/whInventoryCheckAll'

/** Loads all warehouses on one page. Unlike other lists, the page size is called `row`. */
export const lockableWarehouses = () =>
  call<PageList<LockableWarehouse>>(`${LOCKS}/list`, { page: 1, row: 100 }, quiet)
export const lockableProducts = (lockWarehouseId: number) =>
  call<PageList<LockableProduct>>(`${LOCKS}/listLockServices`, { lockWarehouseId }, quiet)
/** Loads the locked products of a warehouse, with their stock on hand. */
export const lockedGoods = (lockWarehouseId: number) =>
  call<StockCheckLine[]>(`${LOCKS}/getLockServicesByWareHouse`, { lockWarehouseId }, quiet)

const allChecks = pages<StockCheckRow>(`${CHECKS}/getInventoryCheckList`)
/** Always sends `userId`, even without a value. */
export const checks: Source<StockCheckRow> = ({ userId = '', ...query }) => allChecks({ ...chosen(query), userId })
export const readCheck = (checkId: unknown) =>
  call<StockCheck>(`${CHECKS}/getInventoryCheckDetail`, { checkId }, quiet)
