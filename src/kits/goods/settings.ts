import type { Component } from 'vue'
import type { Num } from '@/components/decimal'
import { editedIn } from '@/components/document/conflicts'
import type { Rows } from '@/components/document/rows'
import type { ProductFilter } from '@/masterdata/pick'
import type { Right } from '@/shell/rightsTable'
import type { OfContract } from '../attributes/attributes'
import type { AttributeRecord } from '../attributes/records'

/**
 * A line of goods in a form. Documents whose stored lines use other field names, or negative quantities for returns, convert them
 * when loading and sending. Further fields of a line are kept.
 */
export interface GoodsLine {
  /** Id of the stored line; new lines have none. */
  id?: number
  serviceId: number
  serviceNo?: string
  serviceName: string
  specification?: string
  serviceUnit?: string
  /** 1: the quantity is the sum of the attribute rows. */
  openAttri?: number | string
  quantity: Num
  price?: Num
  /** Rounded to the cent. */
  amount?: Num
  attributeList?: AttributeRecord[] | null
  /** Stock on hand in the warehouse and project of the document. */
  whStock?: Num
  /** Token for the average price, sent for users who may not see prices: the server reads the price from it. */
  avgPriceToken?: string
}

export const editedGoods = editedIn<GoodsLine>(['serviceId', 'quantity'], {}, 'id')

/** How a document configures its lines of goods. Only `title` and `quantity` are required. */
export interface GoodsSettings<Line extends GoodsLine = GoodsLine> {
  /** Heading of the lines, such as "入库明细". Also used by the link that adds a line. */
  title: string
  /** Label of the quantity. Price and amount are shown only if they have a label, too. */
  quantity: string
  price?: string
  amount?: string

  /** Filter of the product picker. Without it no line can be added, and existing lines keep their product. */
  products?: ProductFilter
  /** Shows the product read-only, with this label. */
  product?: string
  /** Prevents adding lines and shows this message instead, such as "请选择入库仓库". */
  addBlocked?: string | false
  /** Lines can be edited, but not removed. */
  notRemovable?: boolean
  /** Lines are read-only, since they belong to the document that created this one. */
  fixed?: boolean

  /** Warehouse of the goods. When it changes, the lots chosen in the previous one are removed. */
  whId?: number | ''
  /** Project whose stock is shown and used. */
  projectId?: number | string

  /** Default price of a new line: the average price in stock. Without this option, the price of the product. */
  average?: boolean
  /**
   * The price can be edited. With 'required', a field that is left empty or at 0 gets its previous price back. For users who may
   * not see prices, the price of a new line is sent empty.
   */
  priceTyped?: boolean | 'required'
  /** The amount can be edited, too; the quantity is then calculated from it. */
  amountTyped?: boolean
  /** Permission to see prices and amounts. Users without it see "***" and cannot edit them. */
  money?: Right

  /**
   * How the user enters attribute rows for products with attributes: by typing the values ('typed'), or by choosing lots in stock
   * ('lots'). Without this option these products have no attribute rows, and their quantity can be edited.
   */
  attributes?: 'typed' | 'lots'
  /** Adds a tab with the quantities of this contract line to the editor of the attribute rows. */
  contract?: (line: Line) => OfContract | undefined

  /**
   * Maximum quantity of a line. A greater number is lowered to it when the field is left. If the attribute rows exceed it, the
   * line cannot be saved, and a message shows the product name followed by `tooMuch`.
   */
  most?: (line: Line) => number | undefined
  tooMuch?: string
  /** Replaces a quantity of 0 by 1 when the field is left. Otherwise the 0 stays, and the line cannot be saved. */
  atLeastOne?: boolean
  /** Lines can be saved with a quantity of 0, as in stock counts. */
  allowZero?: boolean
  /** Validates a line before all other checks and returns an error message. With this option 保存 is always enabled. */
  fault?: (line: Line) => string | undefined | false
  /** Returns a notice to show when a line is saved. Saving continues. */
  notice?: (line: Line) => string | undefined | false

  /** Loads the stock on hand into the lines: for a newly chosen product, and for all lines whenever `on` changes. */
  stock?: {
    /** The values that the stock depends on, such as warehouse and project. */
    on: unknown
    /** The fields of a line that `read` fills. They are cleared if it fails. */
    fields: readonly (keyof Line)[]
    /** Also loads the stock when the document opens. Needed if the stored lines do not contain it. */
    onOpen?: boolean
    /** Returns the fields by product id, as a number; undefined if the request failed. */
    read: (serviceIds: number[]) => Promise<Map<number, Partial<Line>> | undefined>
  }

  /** Updates the calculated fields of a line, such as a remainder or a difference, whenever the line changes. */
  follow?: (line: Line) => void

  /** Additional read-only rows in the line editor. */
  figures?: (line: Line) => Rows
  /** Rows of a line's card in the list, in place of unit, quantity, price and amount. */
  card?: (line: Line) => Rows
  /** Component for the line editor in place of quantity, price and amount. Its `v-model` is the line. */
  cells?: Component
  /** Labels of the sums below the lines; 数量合计 and 金额合计 by default. A sum without a label is hidden. */
  totals?: { quantity?: string; amount?: string }
}
