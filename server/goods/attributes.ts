import { BATCH, LIST, VALID_UNTIL, type AttributeField as Field, type FieldType } from '../../src/kits/attributes/records'
import { newId, post, sameId, search, table, type Company } from '../core'
import { products } from '../masterdata'

type AttributeField = Required<Pick<Field, 'fieldId' | 'fieldName' | 'fieldType' | 'placeholder' | 'length'>>

export interface AttributeValue {
  /** Identifies the value on this line. Lines with the same value share its `valueId`. */
  id: number
  fieldId: number
  fieldName: string
  fieldType: FieldType
  valueId: number
  valueName: string
  /** The expiry date, only in fields of type `VALID_UNTIL`. */
  validTime?: string
}

/** One combination of attribute values and its quantity, as sent by the app. A line can have several. */
export interface AttributeRow {
  quantity: number | string
  list?: { fieldId: number; valueId?: number | string; valueName?: string; value?: string }[]
}

export interface Combination {
  quantity: number
  listForm: AttributeValue[]
}

export const attributeFields = table<AttributeField, 'fieldId'>('fieldId')
export const attributeValues = table<{ valueId: number; fieldId: number; attriValue: string }, 'valueId'>('valueId')
const lines = table<Combination & { rowId: number; detailId: number }, 'rowId'>('rowId')

/** A combination as text: "B2401,2027-01-05". */
export const attriBuild = (values: AttributeValue[]) => values.map(({ valueName }) => valueName).join(',')

export function fieldsOf(company: Company, serviceId: unknown) {
  const fieldIds = products.find(company, serviceId)?.fieldIds ?? []
  return fieldIds.map((id) => attributeFields.get(company, id))
}

const valueFor = (company: Company, fieldId: number, attriValue: string) =>
  attributeValues.of(company).find((one) => one.fieldId === fieldId && one.attriValue === attriValue) ??
  attributeValues.add(company, { fieldId, attriValue })

/** Converts the attribute rows sent by the app, and stores attribute values that are new. */
export function combinations(company: Company, serviceId: unknown, rows: AttributeRow[] = []): Combination[] {
  const fields = fieldsOf(company, serviceId)
  return rows.map(({ quantity, list = [] }) => ({
    quantity: Number(quantity) || 0,
    listForm: fields.flatMap(({ fieldId, fieldName, fieldType }) => {
      const given = list.find((value) => sameId(fieldId, value.fieldId))
      if (!given) return []
      const valueName = String(given.valueName || given.value || '')
      const chosen = fieldType > LIST && fieldType < BATCH && Number(given.valueId)
      const valueId = valueName ? chosen || valueFor(company, fieldId, valueName).valueId : 0
      const validTime = fieldType === VALID_UNTIL ? valueName : undefined
      return [{ id: newId(), fieldId, fieldName, fieldType, valueId, valueName, validTime }]
    }),
  }))
}

/** Replaces the stored combinations of a document line. */
export function storeAttributes(company: Company, line: { serviceId: number; detailId: number }, rows?: AttributeRow[]) {
  for (const former of attributesOf(company, line.detailId)) lines.remove(company, former)
  const next = combinations(company, line.serviceId, rows)
  return next.map((one) => lines.add(company, { ...one, detailId: line.detailId }))
}

export const attributesOf = (company: Company, detailId: unknown) =>
  lines.of(company).filter((row) => sameId(detailId, row.detailId))

/** The attributes of a line as input for movements and follow-up documents; undefined if it has none. */
export function attributeRows(company: Company, detailId: number): AttributeRow[] | undefined {
  const rows = attributesOf(company, detailId).map(({ quantity, listForm: list }) => ({ quantity, list }))
  return rows.length ? rows : undefined
}

post('/api/attri/getAttributeService', ({ company, body }) => ({
  pageInfo: fieldsOf(company, body.serviceId).map((field) => ({
    ...field,
    // For the expiry date, this request returns the product's shelf life in days.
    valueName: field.fieldType === VALID_UNTIL ? String(products.find(company, body.serviceId)?.shelfLife ?? '') : '',
    valueId: '',
  })),
}))

post('/api/attri/selectByListValue', ({ company, body }) => {
  const { fieldId } = attributeFields.get(company, body.fieldId)
  return { pageInfo: search(attributeValues.of(company).filter((one) => one.fieldId === fieldId), body.keyword, 'attriValue') }
})

type Find = (company: Company, documentId: unknown, detailId: number) => number | undefined
const finders: Find[] = []
/** Registers a lookup for documents that the app queries by contract line; it returns the id of the document's own line. */
export const registerLineLookup = (find: Find) => void finders.push(find)

post('/api/attri/selectByWhDetail', ({ company, body }) => ({
  pageInfo: attributesOf(
    company, finders.map((find) => find(company, body.inventoryId, Number(body.detailId))).find(Boolean) ?? body.detailId,
  ).map((row) => ({ ...row, attriBuild: attriBuild(row.listForm) })),
}))

/** Changes the attributes of all combinations that contain one of the value `ids`. Returns their old and new values. */
export function correctRows(company: Company, serviceId: number, ids: number[], list: AttributeRow['list']) {
  const rows = lines.of(company).filter(({ listForm }) => listForm.some(({ id }) => ids.includes(id)))
  return rows.map(({ rowId }) => {
    const row = lines.get(company, rowId)
    const before = row.listForm
    const [{ listForm }] = combinations(company, serviceId, [{ quantity: row.quantity, list }])
    // Keep values that the editor does not send, and the order of the fields.
    row.listForm = before.map((value) => {
      const next = listForm.find(({ fieldId }) => fieldId === value.fieldId)
      return next ? { ...next, id: value.id } : value
    })
    return { detailId: row.detailId, quantity: row.quantity, before, after: row.listForm }
  })
}
