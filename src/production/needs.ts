import { difference } from '@/components/decimal'
import type { SellsOrderDetail } from '@/kits/contract/records'

/** A sales contract line with its production figures, any of which may be missing. */
export interface Need extends SellsOrderDetail {
  detailId: number
  serviceUnit?: string
  /** Quantity still to be made, calculated by the server. */
  processQuantity?: number | null
  /** In production: for all orders, and for those of the project. */
  processInQuantity?: number | null
  inProQuantity?: number | null
  /** Finished for the project, in stock for the project, and in stock in total. */
  compQuantity?: number | null
  proInvenQuantity?: number | null
  totalInvenQuantity?: number | null
  setQuantity?: number | string | null
}

interface Term {
  text: string
  of?: keyof Need
}

const NOTHING: Term = { text: '0' }

/** Quantity to make = demand - in production - available. The user chooses which figure to use for each of these terms. */
export const terms: readonly Term[][] = [
  [NOTHING, { text: '需求量', of: 'quantity' }],
  [NOTHING, { text: '总生产中量', of: 'processInQuantity' }, { text: '项目生产中量', of: 'inProQuantity' }],
  [
    NOTHING, { text: '已完工量', of: 'compQuantity' }, { text: '项目库存量', of: 'proInvenQuantity' },
    { text: '总库存量', of: 'totalInvenQuantity' },
  ],
]
export const usualTerms = [terms[0][1], terms[1][2], terms[2][1]]

export function toMake(line: Need, chosen: readonly Term[]) {
  const [demand, inProduction, available] = chosen.map(({ of }) => Number((of && line[of]) || 0))
  return difference(demand, inProduction, available)
}

/** Default quantity of a ticked line: the preset quantity, or else the quantity to make. */
export function proposed({ setQuantity }: Need, left: number) {
  return setQuantity === undefined || setQuantity === null ? Math.max(left, 0) : Number(setQuantity) || 0
}
