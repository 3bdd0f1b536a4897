/** Kinds of attribute fields. What the first four hold is chosen; the others are dates and texts. */
export enum FieldType {
  LIST = 0,
  EMPLOYEE = 1,
  PARTNER = 2,
  PRODUCT = 3,
  BATCH = 10,
  PRODUCED = 11,
  VALID_UNTIL = 12,
  SERIAL = 13,
}
export const { LIST, EMPLOYEE, PARTNER, PRODUCT, BATCH, PRODUCED, VALID_UNTIL, SERIAL } = FieldType

export interface AttributeField {
  fieldId: number
  fieldName: string
  fieldType: FieldType
  placeholder?: string
  length?: number
  valueName?: string | null
  valueId?: number | string | null
  /** The stored value of this field on a saved line. */
  id?: number
  value?: string | null
  /** Where the server keeps the date of a validity. */
  validTime?: string | null
}

/** Whose line it is, where the attributes of a line are looked for with another document. */
export enum LineOwner {
  OF_TRANSFER = 9,
  OF_SALES = 92,
  OF_PRODUCTION = 93,
  OF_PURCHASE = 95,
}
export const { OF_TRANSFER, OF_SALES, OF_PRODUCTION, OF_PURCHASE } = LineOwner

/** One combination of attribute values, and how much of a line has it. */
export interface AttributeRecord {
  quantity: number | string
  list: AttributeField[]
  /** The values in one text; some documents know it by the second name. */
  code: string
  attriBuild?: string
}

/** Goods of one kind in a warehouse that share their batch, dates or serial number. */
export interface StockLot {
  list: AttributeField[]
  quantity: number
  exist: boolean
}
