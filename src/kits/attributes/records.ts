/** Kinds of attribute fields. What the first four hold is chosen; the others are dates and texts. */
export const LIST = 0
export const EMPLOYEE = 1
export const PARTNER = 2
export const PRODUCT = 3
export const BATCH = 10
export const PRODUCED = 11
export const VALID_UNTIL = 12
export const SERIAL = 13

export interface AttributeField {
  fieldId: number
  fieldName: string
  fieldType: number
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
