import { pages } from '@/components/list/pagedList'
import { pickFrom } from '@/components/pick/pick'
import { openCover } from '@/shell/covers'
import { ask, listOf } from '@/shell/http'
import { late } from '@/shell/late'
import { VALID_UNTIL, type AttributeField, type AttributeRecord } from './records'

const AttributeEditor = late(() => import('./AttributeEditor.vue'))

export interface AttributeQuestion {
  serviceId: number
  /** The combination to change; a new one without it. */
  record?: Partial<AttributeRecord>
  /** Only what is chosen: no batches, dates, serial numbers and texts. */
  chosenOnly?: boolean
  /** Values may be missing. */
  optional?: boolean
  /** The quantity belongs to the document and stays. */
  fixedQuantity?: boolean
  readonly?: boolean
  /** Also shows what a purchase contract ordered and what of it has come in. */
  contract?: { detailId: number; inventoryId: number; type?: number }
}

/** Fills the attributes of a product for one line of a document. */
export const editAttributes = (question: AttributeQuestion) =>
  openCover<AttributeRecord>(AttributeEditor, question, '选择属性')

interface ListValue {
  valueId: number
  attriValue: string
}

const values = pages<ListValue>('/api/attri/selectByListValue')

export const pickAttributeValue = ({ fieldId, fieldType }: Pick<AttributeField, 'fieldId' | 'fieldType'>) =>
  pickFrom<ListValue>('选择属性值', {
    source: values,
    query: { status: 0, fieldId, fieldType },
    placeholder: '属性值',
    match: ({ attriValue }, keyword) => attriValue.includes(keyword),
    item: ({ attriValue }) => ({ title: attriValue }),
  })

type StoredField = AttributeField & { validTime?: string }

interface StoredRecord {
  quantity: number
  listForm?: StoredField[] | null
}

/** The same attributes for another document: nothing in them points to a stored value. */
export const asNew = (records: AttributeRecord[]) =>
  records.map((record) => ({ ...record, list: record.list.map(({ id: _stored, ...field }) => field) }))

/** What is recorded for a line of a saved document; nothing when it could not be had. `direction` 1 came in, 2 goes out. */
export async function storedAttributes(line: {
  serviceId: number
  detailId: number
  inventoryId?: number | string
  direction: 1 | 2
  /** The kind of document, where the line is one of another document. */
  type?: number
}) {
  const answer = await ask('/api/attri/selectByWhDetail', line)
  if (!answer) return undefined
  return listOf<StoredRecord>(answer).map(({ quantity, listForm }): AttributeRecord => {
    const list = listOf<StoredField>(listForm).map((field) => {
      const value = field.fieldType === VALID_UNTIL ? field.validTime : field.valueName
      return { ...field, valueName: value, value }
    })
    return { quantity, list, code: list.map(({ value }) => value).join(',') }
  })
}
