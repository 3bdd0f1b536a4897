import type { Component } from 'vue'
import type { Num } from '@/components/decimal'
import { editedIn } from '@/components/document/conflicts'
import type { Rows } from '@/components/document/rows'
import type { ProductFilter } from '@/masterdata/pick'
import type { Right } from '@/shell/rightsTable'
import type { OfContract } from '../attributes/attributes'
import type { AttributeRecord } from '../attributes/records'

/**
 * A line of goods as forms hold it. Where a document calls its figures by other names, it translates them as it loads and as it
 * is sent, the sign of what goes back included. Whatever else a line carries stays with it.
 */
export interface GoodsLine {
  /** Of a stored line. */
  id?: number
  serviceId: number
  serviceNo?: string
  serviceName: string
  specification?: string
  serviceUnit?: string
  /** 1: its quantity is the sum of its attribute rows. */
  openAttri?: number | string
  quantity: Num
  price?: Num
  /** To the cent. */
  amount?: Num
  attributeList?: AttributeRecord[] | null
  /** On hand where the product was chosen. */
  whStock?: Num
  /** What the server gave with the average price. */
  avgPriceToken?: string
}

export const editedGoods = editedIn<GoodsLine>(['serviceId', 'quantity'], {}, 'id')

/** What a document decides about its lines of goods. All but the first two can be left out. */
export interface GoodsSettings<Line extends GoodsLine = GoodsLine> {
  /** What the lines are called, as in "入库明细"; the link beneath them adds one. */
  title: string
  /** What the quantity is called. Price and amount show only where they have a name, too. */
  quantity: string
  price?: string
  amount?: string

  /** Which products can be chosen. Without it all lines come from elsewhere: none is added, and none changes its product. */
  products?: ProductFilter
  /** What the product of a line is called that is only shown. */
  product?: string
  /** Why no line can be added yet. */
  notYet?: string | false
  /** A line can be changed, but not taken out. */
  kept?: boolean
  /** The lines are those of another document, and are only shown. */
  fixed?: boolean

  /** Where the goods lie. Another warehouse drops the lots that were chosen in the former one. */
  whId?: number | ''
  projectId?: number | string

  /** What a new line costs: the average in stock, or else the price of the product. */
  average?: boolean
  /**
   * The price can be typed; where it is 'required', the one before comes back when its field is left without any. Whoever may
   * not see it sends an empty one with a new line.
   */
  priceTyped?: boolean | 'required'
  /** The amount can be typed as well: the quantity then follows from it. */
  amountTyped?: boolean
  /** The permission to see prices and amounts; without it they show as "***" and cannot be typed. */
  money?: Right

  /**
   * Where the rows of products with attributes come from: they are typed, or are lots in stock. Without it such products are
   * lines like any other.
   */
  attributes?: 'typed' | 'lots'
  /** Beside the rows, shows what this line of a contract ordered. */
  contract?: (line: Line) => OfContract | undefined

  /**
   * The most that a line can hold. A greater quantity is corrected when its field is left. Where rows add up to more, the name
   * of the product and `tooMuch` tell it.
   */
  most?: (line: Line) => number | undefined
  tooMuch?: string
  /** A typed 0 becomes 1 when its field is left. Without this no line is saved with it. */
  atLeastOne?: boolean
  /** 0 is a quantity, too, as where goods are counted. */
  zero?: boolean
  /** What is wrong with a line, before anything else is looked at. With it 保存 can always be tapped. */
  fault?: (line: Line) => string | undefined | false
  /** What the user is told of a line that is saved as it is. */
  told?: (line: Line) => string | undefined | false

  /**
   * What is on hand, in these `fields` of the lines. It is read for a chosen product, and for all lines whenever what it depends
   * `on` changes; `atOnce` also when the document opens, whose stored lines do not tell it. Nothing where it could not be had.
   * Its keys are numbers, as which the ids of products compare.
   */
  stock?: {
    on: unknown
    fields: readonly (keyof Line)[]
    atOnce?: boolean
    read: (serviceIds: number[]) => Promise<Map<number, Partial<Line>> | undefined>
  }

  /** Writes into a line what follows from its figures whenever they change: a remainder, a difference. */
  follow?: (line: Line) => void

  /** Further figures in the editor of a line. */
  figures?: (line: Line) => Rows
  /** What a card shows in place of unit, quantity, price and amount. */
  card?: (line: Line) => Rows
  /** What stands in the editor in place of quantity, price and amount. It changes the line, which is its model. */
  cells?: Component
  /** The sums under the lines: 数量合计 and 金额合计 unless given. */
  totals?: { quantity?: string; amount?: string }
}
