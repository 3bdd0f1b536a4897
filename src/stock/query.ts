import { chosen, pages, type Source } from '@/components/list/pagedList'
import { pickEmployee, pickFrom } from '@/components/pick/pick'
import { pickAttributeValue } from '@/kits/attributes/attributes'
import {
  BATCH, EMPLOYEE, LIST, PARTNER, PRODUCT, SERIAL, type AttributeField,
} from '@/kits/attributes/records'
import { PATH } from '@/kits/goods/directionTable'
import { pickPartner, pickProduct } from '@/masterdata/pick'
import { askQuietly, call, listOf } from '@/shell/http'
import type { AttributeStock, ProductStock, ProductStockDetail, StockMovement, StockSummary } from './records'

/** Stock of all projects, and stock without a project. */
export const ANY_PROJECT = '-1'

const allProducts = pages<ProductStock>(`${PATH}/getInventory`)
export const productsInStock: Source<ProductStock> = ({ projectId, ...query }) =>
  allProducts({ ...chosen(query), projectId: projectId || ANY_PROJECT })

const FIELD = 'attribute '
/** Query key for the filter of a field. The request sends the chosen values of all fields as one list. */
const keyOfField = ({ fieldId }: AttributeField) => `${FIELD}${fieldId}`

const allCombinations = pages<AttributeStock>(`${PATH}/getSelectAttribuView`)
export const attributesInStock: Source<AttributeStock> = ({ keyword, whId, projectId, ...query }) => {
  const fields = Object.entries(query).filter(([key]) => key.startsWith(FIELD))
  const others = Object.fromEntries(Object.entries(chosen(query)).filter(([key]) => !key.startsWith(FIELD)))
  return allCombinations({
    ...others, keyword, whId, projectId: projectId || ANY_PROJECT,
    valueAttriList: fields.length ? fields.flatMap(([, ids]) => ids) : undefined,
  })
}

interface Place {
  id: unknown
  projectId?: unknown
  whId?: unknown
  /** Ids of attribute values, joined by commas: as text, the route parameter survives a reload. */
  valueList?: string
}

/** Loads the stock of a product by warehouse and project: with `valueList`, only stock with these attribute values. */
export const readStock = ({ id: serviceId, projectId, whId, valueList }: Place) =>
  valueList
    ? call<ProductStockDetail>(
      `${PATH}/getSelectAttribuViewInfo`,
      { serviceId, projectId, whId, valueList: valueList.split(',').map(Number) },
      { quiet: true },
    )
    : call<ProductStockDetail>(`${PATH}/getInventoryDetail`, { serviceId, projectId }, { quiet: true })

const allMovements = pages<StockMovement>(`${PATH}/inboundAndOutboundDetail`)
export const movementsOf: Source<StockMovement> = ({ projectId, ...query }) =>
  allMovements({ ...chosen(query), status: 1, projectId })

const wholeSummary = pages<StockSummary>(`${PATH}/inboundAndOutboundSummary`)
export const summaryOf: Source<StockSummary> = ({ projectId, ...query }) =>
  wholeSummary({ ...chosen(query), status: 1, export: false, projectId })

/** Loads the attribute fields that have a filter. */
export async function searchFields() {
  const fields = await askQuietly('/api/attri/selectByListField', { switchSearch: true })
  return listOf<AttributeField>(fields).filter(({ fieldType }) => pickers[fieldType])
}

interface Batch {
  /** Batch number, production date and expiry date. */
  list: AttributeField[]
  valueList: number[]
}

const batches = pages<Batch>('/api/attri/getSelectByBatch')

const pickBatch = () =>
  pickFrom<Batch>('选择批次码', {
    source: ({ keyword, ...query }) => batches({ ...query, keyword: keyword || undefined }),
    query: { status: 0, listCheck: false, excludeFinished: true, unBudgetRelated: false },
    size: 30,
    placeholder: '批次码名称',
    item: ({ list: [batch, made, valid] }) => ({
      title: batch?.valueName, lines: [['生产日期', made?.valueName], ['有效日期', valid?.validTime]],
    }),
  })

interface SerialNumber {
  attriValue: string
  valueId: number
}

const serialNumbers = pages<SerialNumber>('/api/attri/getSelectBySerial')

const pickSerial = () =>
  pickFrom<SerialNumber>('选择序列号', {
    source: ({ keyword }) => serialNumbers({ keyword: keyword || undefined }),
    whole: true,
    placeholder: '序列号',
    item: ({ attriValue }) => ({ title: attriValue }),
  })

interface Choice {
  name: string
  /** Ids of the values to search for. Those of a batch include its dates. */
  ids: number[]
}

/** Pickers by field type. Dates have separate filters, and texts have none. */
const pickers: Record<number, (field: AttributeField) => Promise<Choice | undefined>> = {
  async [LIST](field) {
    const value = await pickAttributeValue(field)
    return value && { name: value.attriValue, ids: [value.valueId] }
  },
  async [EMPLOYEE]() {
    const person = await pickEmployee()
    return person && { name: person.realName, ids: [person.userId] }
  },
  async [PARTNER]() {
    const partner = await pickPartner({ kind: 'supplier' })
    return partner && { name: partner.relatedName, ids: [partner.relatedId] }
  },
  async [PRODUCT]() {
    const product = await pickProduct()
    return product && { name: product.serviceName, ids: [product.serviceId] }
  },
  async [BATCH]() {
    const batch = await pickBatch()
    return batch && { name: String(batch.list[0]?.valueName ?? ''), ids: batch.valueList }
  },
  async [SERIAL]() {
    const serial = await pickSerial()
    return serial && { name: serial.attriValue, ids: [serial.valueId] }
  },
}

/** Props of the filter for a field. `none` is sent while no value is chosen. */
export function filterOf(field: AttributeField) {
  const key = keyOfField(field)
  async function pick() {
    const choice = await pickers[field.fieldType](field)
    return choice && { name: choice.name, keys: { [key]: choice.ids } }
  }
  return { label: field.fieldName, pick, none: { [key]: field.fieldType === BATCH ? [] : [''] } }
}
