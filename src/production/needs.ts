import { difference } from '@/components/decimal'
import type { SellsOrderDetail } from '@/kits/contract/records'

/** A line of a sales contract with what production has done for it. Any of the figures may be missing. */
export interface Need extends SellsOrderDetail {
  detailId: number
  serviceUnit?: string
  /** Still to be made, as the server works it out. */
  processQuantity?: number | null
  /** Being made on all orders, and on those of the project. */
  processInQuantity?: number | null
  inProQuantity?: number | null
  /** Finished for the project; in stock for it, and altogether. */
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

/** What is still to be made is what is needed, less what is being made, less what is there: the user says what counts. */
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
  const [need, making, there] = chosen.map(({ of }) => Number((of && line[of]) || 0))
  return difference(need, making, there)
}

/** What a ticked line proposes. */
export function proposed({ setQuantity }: Need, left: number) {
  return setQuantity === undefined || setQuantity === null ? Math.max(left, 0) : Number(setQuantity) || 0
}
