import { listOf, askQuietly } from '@/shell/http'

interface OnHand {
  serviceId: number | string
  inStock: number
  outStock: number
}

/** On hand where goods arrive and where they leave; "-1" asks for a whole warehouse in place of a project. */
export async function onBothSides(
  serviceIdList: number[], places: { inWh: unknown; outWh: unknown; inProject?: unknown; outProject?: unknown },
) {
  const answer = await askQuietly('/api/wareHouse/whInventoryTransferDetail/getInOutStock', { serviceIdList, ...places })
  return answer
    ? new Map(listOf<OnHand>(answer).map(({ serviceId, inStock, outStock }) => [Number(serviceId), { inStock, outStock }]))
    : undefined
}
