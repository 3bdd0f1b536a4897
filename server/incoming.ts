/** Incoming invoices: the pool of imported ones to choose from, and those stored with a record. */
import type { IncomeInvoice, InvoiceApplyOption, PoolInvoice } from '../src/kits/incoming/records'
import { NONE, ORDINARY, QUOTA, SPECIAL, TRANSPORT } from '../src/kits/incoming/records'
import type { InvoiceRow } from '../src/kits/contract/records'
import { SUPPLIER } from '../src/masterdata/records'
import type { IncomeInvoiceRow } from '../src/sales/records'
import {
  at, attachments, book, cents, dayOf, daysAfter, daysAgo, demoData, employees, many, matches, now, page, pick, post,
  refuse, sameId, table, taxIn, textOf, timeOf, today, unbook, vary, type Attachment, type Call, type Company, type Who,
} from './core'
import { partners, savePartner } from './masterdata'
import { contracts, PURCHASES, purchasesFor, readsContract, type Contract } from './sales'

interface StoredInvoice extends IncomeInvoice {
  invoiceId: number
  invoiceMoney: number
  fjList: Attachment[]
  contractId?: number
  projectId?: number
}

interface Pooled extends Omit<IncomeInvoice, 'qbxBillId'> {
  qbxBillId: number
  invoiceSource: number
  /** True if the invoice has several tax rates. It cannot be selected then. */
  selectFlag: boolean
}

const invoices = table<StoredInvoice, 'invoiceId'>('invoiceId')
const pool = table<Pooled, 'qbxBillId'>('qbxBillId')

export const invoiceOf = (company: Company, invoiceId: unknown) => invoices.find(company, invoiceId)

/** The fields that the app gets. */
export const shownInvoice = ({ contractId: _contract, projectId: _project, ...invoice }: StoredInvoice) => invoice

/** The stored copy of an invoice from the pool. While it exists, no other record can select this invoice. */
const storedFrom = (company: Company, qbxBillId: unknown) =>
  invoices.of(company).find((one) => sameId(qbxBillId, one.qbxBillId))

function bookInvoice(company: Company, invoice: StoredInvoice) {
  const { invoiceId, invoiceMoney, invoiceDate: date = now(), tax, relatedId, contractId, projectId } = invoice
  book(company, {
    kind: 'invoiceIn', amount: invoiceMoney, tax: Number(tax) || 0, partnerId: Number(relatedId) || undefined,
    contractId, projectId, documentId: invoiceId, date,
  })
}

const REGISTERED = 5
/** Codes of the invoice types in contracts: 普票, 专票. */
const kindCodes: Record<number, number> = { [ORDINARY]: 4, [SPECIAL]: 5 }

/** Incoming invoices of a purchase contract, in the format in which sales contracts list their own invoices. */
export const invoicesFor = (company: Company, contractId: number): InvoiceRow[] =>
  invoices.of(company).filter((one) => one.contractId === contractId).map((one) => {
    const { invoiceId, invoiceMoney, invoiceType, invoceNumber: invoiceNumber = '', invoiceDate = '' } = one
    return {
      invoiceId, invoiceNo: '', relatedName: one.relatedName ?? one.orelatedName ?? '', createTime: invoiceDate, invoiceDate,
      claimer: '', invoiceMoney, status: REGISTERED, invoiceType: kindCodes[Number(invoiceType)] ?? 0, invoiceNumber,
      expressCompany: '', expressNo: '',
    }
  })

/** Returns the partner for the seller of an invoice. Creates one if needed, or returns undefined if `option` wants none. */
export function sellerOf(who: Who, name: string, option: Partial<InvoiceApplyOption> = {}) {
  const { company } = who
  if (Number(option.relatedCompanyHandle) === 2) return undefined
  if (Number(option.relatedCompanyHandle) === 3) return partners.get(company, option.relatedCompanyId)
  return partners.of(company).find(({ relatedName }) => relatedName === name) ??
    partners.get(company, savePartner(who, { relatedName: name, relatedType: SUPPLIER }).relatedId)
}

function checked(who: Who, given: IncomeInvoice, former?: StoredInvoice, option?: Partial<InvoiceApplyOption>) {
  const { company } = who
  const common = { content: textOf(given.content), fjList: attachments(company, given.fjList, former?.fjList) }
  if (given.qbxBillId) {
    const pooled = pool.get(company, given.qbxBillId)
    const taken = storedFrom(company, pooled.qbxBillId)
    if (taken && taken !== former) refuse(`发票 ${pooled.invoceNumber} 已登记在其他单据上`)
    if (pooled.selectFlag) refuse(`发票 ${pooled.invoceNumber} 明细存在多税率不可选择`)
    if (taken) return common
    const { selectFlag: _flag, invoiceSource: _source, ...invoice } = pooled
    const seller = sellerOf(who, pooled.orelatedName!, option)
    return {
      ...invoice, ...common, invoiceMoney: Number(invoice.invoiceMoney), relatedId: seller?.relatedId,
      relatedName: seller?.relatedName,
    }
  }
  const invoiceMoney = cents(Number(given.invoiceMoney) || 0)
  if (invoiceMoney <= 0) refuse('请填写发票金额')
  if (!textOf(given.invoceNumber)) refuse('请填写发票号码')
  const seller = partners.find(company, given.relatedId)
  return {
    ...common, invoiceMoney, invoiceType: Number(given.invoiceType), invoiceDate: timeOf(given.invoiceDate) || now(),
    invoiceCode: textOf(given.invoiceCode), invoceNumber: textOf(given.invoceNumber),
    rate: given.rate ?? '', tax: given.tax ?? '',
    relatedId: seller?.relatedId, relatedName: seller?.relatedName ?? textOf(given.relatedName),
  }
}

interface Place {
  /** Id of the record's previous invoice. */
  former?: number
  option?: Partial<InvoiceApplyOption>
  contractId?: number
  projectId?: number
}

/** For comparisons: the app returns a tax of "9.20" as 9.2. */
const textOfInvoice = (invoice: object) =>
  JSON.stringify(invoice, (key, value: unknown) => (['rate', 'tax'].includes(key) ? Number(value) : value))

/** Stores the invoice of a record in place of the previous one. Returns its id, or undefined if the record has none. */
export function keepInvoice(who: Who, given: Partial<IncomeInvoice> | undefined, { former, option, ...purpose }: Place = {}) {
  const { company } = who
  const before = invoices.find(company, former)
  if (!given || !Object.keys(given).length || Number(given.invoiceType) === NONE) {
    if (before) dropInvoice(company, before.invoiceId)
    return undefined
  }
  // Update the previous invoice only if both were entered by hand or are the same invoice of the pool.
  const kept = before && (before.qbxBillId ?? 0) === (Number(given.qbxBillId) || 0) ? invoices.get(company, former) : undefined
  if (before && !kept) dropInvoice(company, before.invoiceId)
  const fields = { ...checked(who, given as IncomeInvoice, kept, option), ...purpose }
  // An unchanged invoice stays booked in its month, which may be closed.
  if (kept && textOfInvoice({ ...kept, ...fields }) === textOfInvoice(kept)) return kept.invoiceId
  if (kept) unbook(company, kept.invoiceId)
  const stored = kept ? Object.assign(kept, fields) : invoices.add(company, fields as StoredInvoice)
  bookInvoice(company, stored)
  return stored.invoiceId
}

export function dropInvoice(company: Company, invoiceId: unknown) {
  const invoice = invoices.find(company, invoiceId)
  if (!invoice) return
  unbook(company, invoice.invoiceId)
  invoices.remove(company, invoice)
}

type MaySee = (call: Call, invoiceId: number) => boolean | undefined
const accessChecks: MaySee[] = []
/** Registers the access check of an area that stores invoices. It must return undefined for invoices of other areas. */
export const registerInvoiceAccess = (maySee: MaySee) => void accessChecks.push(maySee)

post('/api/tm/getIincome', (call) => {
  const invoice = invoices.get(call.company, call.body.invoiceId)
  if (accessChecks.some((maySee) => maySee(call, invoice.invoiceId) === false)) refuse('您无此权限')
  return shownInvoice(invoice)
})

const offered = ({ selectFlag, invoiceSource: _source, ...jxfp }: Pooled): PoolInvoice => ({
  value: jxfp.qbxBillId, selectFlag, jxfp,
})

/** Returns only a list, without paging data. After the last page, the list is empty. */
post('/api/sys/app/getAppQbxInvoiceList', ({ company, body }) => {
  const free = pool.of(company).filter(({ qbxBillId, invoiceSource }) =>
    matches(body.invoiceSource, invoiceSource) && !storedFrom(company, qbxBillId))
  const { list, pageNum, pages } = page(free, body, offered)
  return pageNum > pages ? [] : list
})

const CHECKED = 6

/** Supplier invoices for the purchase contracts of a sales contract. */
post('/api/tm/listInvoiceForSaleOrder', readsContract, ({ company, body }) => {
  const purchases = purchasesFor(company, contracts.get(company, body.sellsOrderId)).map(({ sellsOrderId }) => sellsOrderId)
  return invoices.of(company).filter(({ contractId }) => purchases.includes(contractId ?? 0)).map((one): IncomeInvoiceRow => ({
    invoiceNo: one.invoceNumber!, orelatedName: one.orelatedName || one.relatedName!, invoiceMoney: one.invoiceMoney,
    rate: Number(one.rate), invoiceDate: one.invoiceDate!, status: CHECKED,
  }))
})

const digits = (index: number) => vary(index, 10_000_000, 99_999_999)
const numberOf = (index: number) => `24${digits(index)}${digits(index + 3)}`

/** Demo data: the supplier's invoice arrives ten days after signing, or at once for contracts signed today. */
function billedBySupplier(company: Company, contract: Contract, index: number) {
  const { sellsOrderId, relatedId, projectId, amount, devo, userId, signTime } = contract
  const rate = devo[0]?.taxRate ?? 0.13
  const billed = daysAfter(signTime, dayOf(signTime) === today() ? 0 : 10)
  if (billed > now()) return
  const user = employees(company).find(({ id }) => id === userId)!
  const invoice = {
    invoiceType: SPECIAL, relatedId, invoiceDate: billed, invoceNumber: numberOf(index), invoiceMoney: amount, rate,
    tax: taxIn(amount, rate),
  }
  at(billed, () => keepInvoice({ company, user }, invoice, { contractId: sellsOrderId, projectId }))
}

const kinds: [source: 1 | 2, type: number, name: string, rate: number, sellers: string][] = [
  [1, SPECIAL, '增值税专用发票', 0.13, '苏州恒利办公用品有限公司 无锡金恒物流设备有限公司 杭州澜电电气成套有限公司'],
  [1, ORDINARY, '增值税电子普通发票', 0.06, '南京钟秀宾馆有限责任公司 上海悦程会展服务有限公司 苏州迅驰快递有限公司 宁波江厦餐饮管理有限公司'],
  [2, TRANSPORT, '铁路电子客票', 0.09, '江南铁路客运有限公司'],
  [2, TRANSPORT, '出租车发票', 0, '苏州平江出租汽车有限公司 上海浦联出租汽车有限公司'],
  [2, QUOTA, '定额发票', 0, '苏州恒泊停车场管理有限公司'],
]

demoData((company) => {
  const purchases = contracts.of(company).filter(({ docType, signed }) => docType === PURCHASES && signed > 0)
  purchases.forEach((contract, index) => billedBySupplier(company, contract, index))
  const staff = employees(company)
  many(72, (i) => {
    const [invoiceSource, invoiceType, qbxInvoiceTypeName, rate, sellers] = kinds[i % kinds.length]
    const invoiceMoney = cents(vary(i, 1_200, invoiceType === SPECIAL ? 860_000 : 96_000) / 100)
    pool.add(company, {
      invoiceSource, invoiceType, qbxInvoiceTypeName, rate, invoiceMoney, tax: taxIn(invoiceMoney, rate),
      selectFlag: invoiceType === SPECIAL && i % 4 === 3, orelatedName: pick(sellers.split(' '), i), invoiceDate: daysAgo(2 + i),
      invoiceCode: `0${vary(i, 31_001_900, 33_002_499)}111`, invoceNumber: numberOf(i + 500), claimer: pick(staff, i).realName,
      remark: i % 6 ? '' : '项目现场使用，请与出差申请一并报销',
    })
  })
})
