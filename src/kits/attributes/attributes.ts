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

/** The line of a purchase contract whose orders and receipts stand beside what is chosen. */
export interface OfContract {
  detailId: number
  inventoryId: number
  type?: LineOwner
}

export interface AttributeQuestion {
  serviceId: number
  /** The combination to change; a new one without it. */
  record?: Partial<AttributeRecord>
  /** The combinations that the line has besides: none stands there twice. */
  others?: AttributeRecord[]
  /** Only what is chosen: no batches, dates, serial numbers and texts. */
  chosenOnly?: boolean
  /** Values may be missing. */
  optional?: boolean
  /** The quantity belongs to the document and stays. */
  fixedQuantity?: boolean
  readonly?: boolean
  /** The goods belong to it: beside them stands how much of it has arrived. */
  contract?: OfContract
}

/** Fills the attributes of a product for one line of a document. */
export const editAttributes = (question: AttributeQuestion) =>
  openCover(AttributeEditor, question, '选择属性')

export interface LotQuestion {
  serviceId: number
  whId: number
  /** Only what is kept for this project can leave. */
  projectId?: number | string
  /** Also shows what a contract ordered and what of it has moved. */
  contract?: OfContract
}

/** Which lots of a product leave a warehouse: all that the line has afterwards, those that it `held` before among them. */
export const pickLots = (question: LotQuestion, held: AttributeRecord[]) =>
  openCover(LotPicker, { ...question, held }, '选择属性')

type Place = Pick<LotQuestion, 'serviceId' | 'whId' | 'projectId'>

/** The lots of a product in a warehouse. What is kept of one for several projects counts together. */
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

/** The text by which a combination is known: "B2401,2027-01-05". A missing value leaves its place empty. */
export const named = (list: AttributeField[]) => {
  const code = list.map(({ value }) => value).join(',')
  return { list, code, attriBuild: code }
}

/** The values of a stored combination as editors and lists know them. */
export const readFields = (fields: unknown) =>
  listOf<AttributeField>(fields).map((field) => {
    const value = field.fieldType === VALID_UNTIL ? field.validTime : field.valueName
    return { ...field, valueName: value, value }
  })

/** The same attributes for another document: nothing in them points to a stored value. */
export const asNew = (records: AttributeRecord[]): AttributeRecord[] =>
  records.map(({ quantity, list, code, attriBuild }) =>
    ({ quantity, list: list.map(({ id: _stored, ...field }) => field), code, attriBuild }))

/** How the server finds what it has recorded for the line of a document. */
export interface StoredLine {
  serviceId: number
  detailId: number
  inventoryId?: number | string
  direction: Direction
  type?: LineOwner
}

/** What is recorded for a line of a saved document. Where it could not be had, the answer says why. */
export async function readAttributes(line: StoredLine): Promise<Envelope<AttributeRecord[]>> {
  const answer = await call('/api/attri/selectByWhDetail', line, { quiet: true })
  const rows = listOf<AttributeRecord & { listForm?: unknown }>(answer.data)
  return { ...answer, data: rows.map((row) => ({ ...row, ...named(readFields(row.listForm)) })) }
}

/** The same where the user is told at once; nothing when it could not be had. */
export async function storedAttributes(line: StoredLine) {
  const answer = await readAttributes(line)
  if (answer.status === 200) return answer.data
  return void toast(answer.message)
}
