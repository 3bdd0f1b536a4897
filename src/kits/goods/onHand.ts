import { askQuietly, listOf } from '@/shell/http'

interface OnHand {
  serviceId: number | string
  inStock: number
  outStock: number
}

/** Loads the stock on hand in a receiving and a sending warehouse, by product. "-1" as project: the whole warehouse. */
export async function onBothSides(
  serviceIdList: number[], places: { inWh: unknown; outWh: unknown; inProject?: unknown; outProject?: unknown },
) {
  const answer = await askQuietly('/api/wareHouse/whInventoryTransferDetail/getInOutStock', { serviceIdList, ...places })
  return answer
    ? new Map(listOf<OnHand>(answer).map(({ serviceId, inStock, outStock }) => [Number(serviceId), { inStock, outStock }]))
    : undefined
}
