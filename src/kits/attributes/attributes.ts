import { sum } from '@/components/decimal'
import { pages } from '@/components/list/pagedList'
import { pickFrom } from '@/components/pick/pick'
import { openCover } from '@/shell/covers'
import { call, listOf, type Envelope } from '@/shell/http'
import { lazy } from '@/shell/lazy'
import { toast } from '@/shell/notice'
import type { Direction } from '../goods/records'
import { VALID_UNTIL, type AttributeField, type AttributeRecord, type LineOwner, type StockLot } from './records'

const AttributeEditor = lazy(() => import('./AttributeEditor.vue'))
const LotPicker = lazy(() => import('./LotPicker.vue'))

/** Identifies a contract line. `inventoryId` is the id of the contract. */
export interface OfContract {
  detailId: number
  inventoryId: number
  type?: LineOwner
}

export interface AttributeQuestion {
  serviceId: number
  /** The row to edit; without it a new one is created. */
  record?: Partial<AttributeRecord>
  /** The other rows of the line: the editor refuses a combination of values that one of them has. */
  others?: AttributeRecord[]
  /** Hides batches, dates, serial numbers and texts; only fields whose value is chosen from a list are shown. */
  chosenOnly?: boolean
  /** Allows empty values. */
  optional?: boolean
  /** Disables the quantity field. */
  fixedQuantity?: boolean
  readonly?: boolean
  /** Adds a tab with the quantities of this contract line. */
  contract?: OfContract
}

/** Opens the editor for one attribute row of a document line. */
export const editAttributes = (question: AttributeQuestion) =>
  openCover(AttributeEditor, question, '选择属性')

export interface LotQuestion {
  serviceId: number
  whId: number
  /** Offers only the stock of this project. */
  projectId?: number | string
  /** Adds a tab with the quantities of this contract line. */
  contract?: OfContract
}

/** Lets the user choose lots to take out of a warehouse. Expects the line's current attribute rows, and returns the new ones. */
export const pickLots = (question: LotQuestion, held: AttributeRecord[]) =>
  openCover(LotPicker, { ...question, held }, '选择属性')

type Place = Pick<LotQuestion, 'serviceId' | 'whId' | 'projectId'>

/** Loads the lots of a product in a warehouse. The quantities that several projects have of the same lot are added up. */
export async function readLots(place: Place): Promise<Envelope<AttributeRecord[]>> {
  const answer = await call('/api/attri/outWhAttributeDetail', place, { quiet: true })
  const lots = new Map<string, AttributeRecord>()
  for (const stored of listOf<StockLot>(answer.data).filter(({ exist }) => exist)) {
    const lot = { ...stored, ...named(readFields(stored.list)) }
    lots.set(lot.code, { ...lot, quantity: sum([lot.quantity, lots.get(lot.code)?.quantity]) })
  }
  return { ...answer, data: [...lots.values()] }
}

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

/** Adds a text with all values, which identifies their combination: "B2401,2027-01-05". Missing values leave an empty place. */
export const named = (list: AttributeField[]) => {
  const code = list.map(({ value }) => value).join(',')
  return { list, code, attriBuild: code }
}

/** Stored fields with their value in `valueName` and `value`, as editors and lists expect it. */
export const readFields = (fields: unknown) =>
  listOf<AttributeField>(fields).map((field) => {
    const value = field.fieldType === VALID_UNTIL ? field.validTime : field.valueName
    return { ...field, valueName: value, value }
  })

/** Copies attribute rows for another document, without the ids of the stored values. */
export const asNew = (records: AttributeRecord[]): AttributeRecord[] =>
  records.map(({ quantity, list, code, attriBuild }) =>
    ({ quantity, list: list.map(({ id: _stored, ...field }) => field), code, attriBuild }))

/** Query for the stored attribute rows of a document line. `inventoryId` is the id of the document. */
export interface StoredLine {
  serviceId: number
  detailId: number
  inventoryId?: number | string
  direction: Direction
  type?: LineOwner
}

/** Loads the stored attribute rows of a document line. The caller checks the status and shows the message of a failure. */
export async function readAttributes(line: StoredLine): Promise<Envelope<AttributeRecord[]>> {
  const answer = await call('/api/attri/selectByWhDetail', line, { quiet: true })
  const rows = listOf<AttributeRecord & { listForm?: unknown }>(answer.data)
  return { ...answer, data: rows.map((row) => ({ ...row, ...named(readFields(row.listForm)) })) }
}

/** Like `readAttributes`, but shows a failure as a toast and returns undefined. */
export async function storedAttributes(line: StoredLine) {
  const answer = await readAttributes(line)
  if (answer.status === 200) return answer.data
  return void toast(answer.message)
}
