/** Types of attribute fields. Values of the first four types are chosen from a list; the others are texts and dates. */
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
  /** Id of the stored value of this field, on a saved line. */
  id?: number
  value?: string | null
  /** The stored date of a VALID_UNTIL field: read this instead of `valueName`. */
  validTime?: string | null
}

/** Kind of document that a line belongs to, in queries for its attributes. Lines of stock documents have none. */
export enum LineOwner {
  OF_TRANSFER = 9,
  OF_SALES = 92,
  OF_PRODUCTION = 93,
  OF_PURCHASE = 95,
}
export const { OF_TRANSFER, OF_SALES, OF_PRODUCTION, OF_PURCHASE } = LineOwner

/** An attribute row: one combination of attribute values, and the quantity of a document line that has these values. */
export interface AttributeRecord {
  quantity: number | string
  list: AttributeField[]
  /** The values in one text. Some documents call it `attriBuild`. */
  code: string
  attriBuild?: string
}

/** A lot: the stock of one product that has the same attribute values. */
export interface StockLot {
  list: AttributeField[]
  quantity: number
  exist: boolean
}
