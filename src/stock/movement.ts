import { OTHER, OUT, PURCHASE, SALE, stockTypes, type StockMovement } from './records'

/** What a movement is called in the reports, which know no more kinds than these. */
export function kindOf({ direction, type }: Pick<StockMovement, 'direction' | 'type'>) {
  if (direction === OUT && !type) return '库存调拨'
  return [PURCHASE, SALE, OTHER].includes(type) ? stockTypes[direction][type] : ''
}
