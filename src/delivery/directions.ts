import { IN, OUT } from '@/kits/goods/records'
import type { DocKindName } from '@/shell/docKinds'
import type { RouteName } from '@/shell/routeTable'

/** Differences between deliveries and returns. */
export interface Direction {
  returns: boolean
  doc: DocKindName
  route: RouteName
  /** Title of the screen for a new document. */
  title: string
  date: string
  section: string
  /** Labels for the quantity and amount of a line, and for the remainder after it. */
  figures: readonly [quantity: string, amount: string]
  left: readonly [quantity: string, amount: string]
  totals: { quantity: string; amount: string }
  tooMuch: string
  /** For loading the approvers: the request field with the warehouse, and the code of the movement. */
  place: 'outBound' | 'inBound'
  whType: number
  /** Direction in which the goods move. */
  moves: typeof IN | typeof OUT
}

export const delivering: Direction = {
  returns: false,
  doc: 'delivery',
  route: 'deliverEdit',
  title: '新建合同交付',
  date: '交付日期',
  section: '交付信息',
  figures: ['应交付量', '应交付金额'],
  left: ['待交付量', '待交付金额'],
  totals: { quantity: '交付数量', amount: '交付总额' },
  tooMuch: '已超过应出库数量',
  place: 'outBound',
  whType: 11,
  moves: OUT,
}

export const returning: Direction = {
  returns: true,
  doc: 'reverseDelivery',
  route: 'reverseDeliverEdit',
  title: '合同逆交付',
  date: '逆交付日期',
  section: '逆交付信息',
  figures: ['待逆交付量', '待逆交付金额'],
  left: ['可逆交付量', '可逆交付金额'],
  totals: { quantity: '待逆交付数量', amount: '交付总额' },
  tooMuch: '已超过应入库数量',
  place: 'inBound',
  whType: 12,
  moves: IN,
}
