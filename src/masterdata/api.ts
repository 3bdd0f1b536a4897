/*
 * Wraps the endpoints for partners, products, settlement terms, tax rates, warehouses and document
 * types in typed functions. Lists mostly go through `pages`, single records through `call`, and
 * changes through `sendDocument`. Partners, products, tax rates and warehouses have one save
 * function each for new and existing records: an id in the body selects the address for updating,
 * and without one the record is created.
 */
import { sendDocument } from '@/components/document/send'
import { pages, type Query } from '@/components/list/pagedList'
import { trailCode } from '@/shell/docKinds'
import { ask, askQuietly, askRows, call } from '@/shell/http'
import type {
  DocumentType, Partner, PartnerBank, PartnerChoice, Product, ProductCategory, ReviewStatus, SavedPartner, SettlementTerm,
  TaxRate, Warehouse,
} from './records'

const quiet = { quiet: true }

export const partnerRows = pages<Partner>('/api/sys/rc')
export const partnerChoices = pages<PartnerChoice>('/api/public/selectRelated')
export const readPartner = (relatedId: unknown) => call<Partner>('/api/sys/rcbyId', { relatedId }, quiet)
/** All bank accounts of a partner, including invalid ones. */
export const partnerBanks = (relatedId: unknown) =>
  call<PartnerBank[]>('/api/sysRelatedBank/list', { type: 2, relatedId }, quiet)
/**
 * A missing, null or 0 id counts as a new partner: `{ relatedId: 12 }` gives the `cgrc` address,
 * `{}` gives `addrc`.
 */
export const partnerPath = (partner?: { relatedId?: number | null }) => (partner?.relatedId ? '/api/sys/cgrc' : '/api/sys/addrc')
export const savePartner = <Body extends { relatedName: string; relatedId?: number | null }>(body: Body) =>
  sendDocument<SavedPartner>(partnerPath(body), body)
/** Operation log of a partner. */
export const partnerTrail = (docId: unknown) => call('/api/public/orderRecords', { docType: trailCode('partner'), docId }, quiet)
/** Status 0 reviews a partner, 1 revokes the review. */
export const reviewPartner = (id: unknown, checkNo: string, checkStatus: ReviewStatus) =>
  sendDocument('/api/sys/checkSysRelated', { id, checkNo, checkStatus })
export const bankNames = pages<{ id: number; codeValue: string }>('/api/public/bankName')
/** Groups of partners (1), company accounts (2) or products (3). */
export const dataGroups = (type: 1 | 2 | 3) => ask('/api/sys/getDataGroupList', { status: 0, type })

export const productRows = pages<Product>('/api/sys/getServiceList')
/** Products with their stock in a warehouse and project. */
export const productChoices = pages<Product>('/api/sys/getsysService')
export const saleProductChoices = pages<Product>('/api/om/selectProductService')
export const readProduct = (serviceId: unknown) => call<Product>('/api/sys/getOneService', { serviceId }, quiet)
/**
 * Works like `partnerPath`: without a `serviceId`, or with 0, the product is a new one.
 */
export const productPath = (product?: { serviceId?: number }) =>
  product?.serviceId ? '/api/sys/updatesysService' : '/api/sys/sysService'
export const saveProduct = <Body extends { serviceName: string; serviceId?: number }>(body: Body) =>
  sendDocument<Product>(productPath(body), body)
export const categoryRows = pages<ProductCategory>('/api/sys/selectSServiceType')
/**
 * Uses the same address as `categoryRows`, narrowed by `pid`, but returns the whole answer with
 * its status instead of a paged list.
 */
export const subCategories = (pid: number) => call('/api/sys/selectSServiceType', { pid })
/**
 * `status` comes after the spread, so a new category is sent with 0 even if the body has another
 * value.
 */
export const addCategory = (body: object) => sendDocument<number>('/api/sys/sysServiceType', { ...body, status: 0 })

export const settlementTerms = pages<SettlementTerm>('/api/sys/selectSettlementService')
/** Settlement terms for sales (1) or purchase contracts (2). */
export const termChoices = (docType: 1 | 2) => (query: Query) =>
  pages<SettlementTerm>('/api/om/optionOfSettlement')({ status: 0, docType, ...query })
export const addTerm = (body: object) => sendDocument<number>('/api/sys/settlementService', body)

/**
 * Reading sends both fields; saving a rate sends only the `groupCode`.
 */
const taxRateGroup = { groupCode: 'tax_rate', orgId: '-1' }
/**
 * `taxRates()` sends no status and so does not filter by it; `taxRates({ status: 0 })` does.
 * Unlike the other lists, the query is applied here already.
 */
export const taxRates = (only: { status?: 0 } = {}) =>
  pages<TaxRate>('/api/sys/getListByGroupCode')({ ...taxRateGroup, ...only })
/**
 * `groupCode` comes last, so a rate cannot be saved under another group, whatever the passed
 * object contains.
 */
export const saveTaxRate = (rate: Partial<TaxRate>) =>
  sendDocument(rate.id ? '/api/sys/updateConfigCode' : '/api/sys/createConfigCode', {
    ...rate, groupCode: taxRateGroup.groupCode,
  })
export const deleteTaxRate = (id: number) => sendDocument('/api/sys/delConfigCode', { id })

const allWarehouses = pages<Warehouse>('/api/wareHouse/sysWarehouse/list')
/**
 * Only the keyword is passed on; other fields of the query are dropped. An empty keyword becomes
 * undefined, so that it is not sent as a search for an empty text.
 */
export const warehouses = ({ keyword }: Query) => allWarehouses({ keyword: keyword || undefined })
/**
 * The id selects the last part of the address: `{ id: 4 }` goes to `update`, a body without id to
 * `add`.
 */
export const saveWarehouse = (body: Partial<Warehouse> & { isDefaultName?: string }) =>
  sendDocument(`/api/wareHouse/sysWarehouse/${body.id ? 'update' : 'add'}`, body)
export const defaultWarehouse = () => askQuietly<Warehouse>('/api/wareHouse/sysWarehouse/getDefaultWareHouse')

/**
 * Shared by the paged list and by `typesInUse`. The latter spreads its query after `status: 0`, so
 * a status given by the caller replaces the 0.
 */
const TYPES = '/api/sys/selectECType'
export const documentTypes = pages<DocumentType>(TYPES)
/** Valid document types, for forms. If the request fails, the user sees an error and the result is undefined. */
export const typesInUse = (query: object) => askRows<DocumentType>(TYPES, { status: 0, ...query }, quiet)
