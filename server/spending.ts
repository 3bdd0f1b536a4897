/** Spending records. They become lines of the expense report, settlement or other document that claims them. */
import type { PartyKind } from '../src/components/pick/records'
import type { SpendingRecord } from '../src/kits/spending/records'
import { PENDING, recordStatuses, type CLAIMED, type CLAIMING } from '../src/kits/spending/records'
import { NONE, type InvoiceApplyOption, type PoolInvoice } from '../src/kits/incoming/records'
import { TypeGroup } from '../src/masterdata/records'
import { OPEN } from '../src/projects/records'
import {
  at, attachments, between, bookedBy, cents, dayOf, daysAgo, demoData, employee, employees, entries, leads, many, matches,
  matchesOwnerFilter, maySee, nameOf, newestFirst, nextNumber, now, numberOf, page, perform, pick, post, projectOf, refuse,
  sameId, search, table, takeParts, textOf, timeOf, vary, withRole, type Body, type Call, type Company, type Who,
} from './core'
import { departments } from './core/people'
import { onRemove } from './core/store'
import { dropInvoice, invoiceOf, keepInvoice, registerInvoiceAccess, sellerOf } from './incoming'
import { documentTypes, EMPLOYEE, PARTNER, partners, products } from './masterdata'
import { checkBudget, keepToBudget, projects } from './projects'
import { contracts, readsContract, RUNNING } from './sales'

type Row = Omit<SpendingRecord,
  'typeName' | 'deptName' | 'projectName' | 'serviceName' | 'zt' | 'realName' | 'reciver' | 'relatedName' | 'invoiceType'>

const records = table<Row, 'recordId'>('recordId')

const [BY_HAND, IMPORTED] = [1, 2]

export function shownRecord(company: Company) {
  return (row: Row): SpendingRecord => {
    const partner = row.skrType === PARTNER ? partners.find(company, row.skrId)?.relatedName : undefined
    return {
      ...row,
      typeName: documentTypes.find(company, row.expensesType)?.typeName ?? '',
      deptName: departments.find(company, row.deptId)?.deptName ?? '',
      projectName: projects.find(company, row.projectId)?.projectName ?? '',
      serviceName: products.find(company, row.serviceId)?.serviceName ?? '',
      zt: recordStatuses[row.status].status,
      realName: nameOf(row.userId),
      reciver: partner ?? nameOf(row.skrId),
      relatedName: partner ?? '',
      invoiceType: invoiceOf(company, row.invoiceId)?.invoiceType ?? NONE,
    }
  }
}

interface Holder {
  erId?: number
  /** Payee of lines without their own payee. */
  skrId?: number
  skrType?: PartyKind
  subId?: number | string
  /** The contract that the document settles. */
  contractId?: number
  /** Whether sellers of invoices from the pool become new partners, belong to an existing one, or neither. */
  invoiceApplyOption?: Partial<InvoiceApplyOption>
}

type CostListener = (company: Company, orderId: number, change: number, day: string) => boolean
const costListeners: CostListener[] = []
/**
 * Registers a callback for changed costs of production or assembly orders. It returns true if the order is of its kind, and may
 * refuse the change.
 */
export const onCost = (listener: CostListener) => void costListeners.push(listener)

function changeOrderCost(company: Company, processId: number | undefined, change: number, day: string) {
  if (!processId || !change) return
  const found = costListeners.map((listener) => listener(company, processId, change, day))
  if (!found.includes(true)) refuse('加工单不存在')
}

/** Creates or updates a record and its invoice from form data. An update keeps fields that are in no form. */
function save(who: Who, body: Body, former?: Row, holder: Holder = {}) {
  const { company, user } = who
  const type = documentTypes.find(company, body.expensesType) ?? refuse('请选择支出类型')
  const payee = Number(body.skrId) ? body : { skrId: user.id, skrType: EMPLOYEE, ...holder }
  const skrType = Number(payee.skrType) === PARTNER ? PARTNER : EMPLOYEE
  const skrId = Number(payee.skrId)
  if (!(skrType === PARTNER ? partners.find(company, skrId) : employee(company, skrId))) refuse('收款人不存在')
  const processId = former?.processId ?? (Number(body.processId) || undefined)
  const amount = cents(Number(body.amount) || 0)
  const expensesDate = timeOf(body.expensesDate) || now()
  if (amount !== former?.amount || dayOf(expensesDate) !== dayOf(former.expensesDate)) {
    if (former) changeOrderCost(company, processId, -former.amount, former.expensesDate)
    changeOrderCost(company, processId, amount, expensesDate)
  }
  // Default to the project of the production or assembly order.
  const projectId = projects.find(company, body.projectId)?.projectId ?? (processId && projectOf(company, processId))
  // For lines that the user has not opened, the app sends only the id of the stored invoice.
  const untouched = !Object.keys(body.jxfp ?? {}).length && !!former?.invoiceId && sameId(body.invoiceId, former.invoiceId)
  const fields = {
    amount,
    price: body.price,
    quantity: body.quantity,
    expensesType: type.typeId,
    expensesDate,
    deptId: departments.find(company, body.deptId)?.deptId,
    projectId,
    serviceId: products.find(company, body.serviceId)?.serviceId,
    skrType,
    skrId,
    subId: payee.subId || undefined,
    content: String(body.content ?? ''),
    fjList: attachments(company, body.fjList ?? body.attachments, former?.fjList),
    invoiceId: untouched ? former.invoiceId : keepInvoice(who, body.jxfp, {
      former: former?.invoiceId, option: holder.invoiceApplyOption, contractId: holder.contractId, projectId,
    }),
    ...(holder.erId && { erId: holder.erId }),
  }
  const row = former ? Object.assign(former, fields) : records.add(company, {
    ...fields, recordNo: nextNumber(company, 'ZCJL'), status: PENDING, userId: user.id, source: BY_HAND, createTime: now(),
    inventoryId: 0, processId,
    sellsOrderId: contracts.find(company, body.sellsOrderId)?.sellsOrderId,
    detailId: holder.contractId && (Number(body.detailId) || undefined),
  })
  holdSurcharge(company, row)
  return row
}

/** All records, with or without a document. */
export const spendingRecords = (company: Company) => records.of(company)

/** Records of a production or assembly order. */
export const spentOnOrder = (company: Company, processId: number) =>
  records.of(company).filter((row) => row.processId === processId)

/** Lines of a document, in the order in which the records were created. */
export const linesOf = (company: Company, erId: number) => records.of(company).filter((row) => row.erId === erId)

/** Replaces the lines of a document: takes over existing records, creates new ones, and releases those no longer included. */
export function keepLines(who: Who, holder: Holder & { erId: number }, lines: Body[]) {
  const { company } = who
  const kept = lines.map((line) => {
    if (!line.recordId) return save(who, line, undefined, holder)
    if (!records.find(company, line.recordId)) refuse(`支出记录 ${textOf(line.recordNo)} 已被删除，请移除后重试`)
    const row = records.get(company, line.recordId)
    if (row.erId && row.erId !== holder.erId) refuse(`支出记录 ${row.recordNo} 已在其他单据上`)
    // Records of other users may only be claimed for their original payee.
    const payees = [holder, Number(line.skrId) ? line : holder]
    const others = payees.some(({ skrId, skrType }) => !sameId(skrId, row.skrId) || !sameId(skrType, row.skrType))
    if (row.userId !== who.user.id && others) refuse(`支出记录 ${row.recordNo} 属于其他收款人`)
    return save(who, line, row, holder)
  })
  if (new Set(kept).size < kept.length) refuse('同一支出记录只能添加一次')
  for (const row of linesOf(company, holder.erId)) if (!kept.includes(row)) release(company, row)
  return kept
}

/** Sets the status of a document's lines: CLAIMING from submission, CLAIMED when paid, PENDING if withdrawn or rejected. */
export function moveLines(company: Company, erId: number, status: typeof PENDING | typeof CLAIMING | typeof CLAIMED) {
  for (const { recordId } of linesOf(company, erId)) {
    const row = records.get(company, recordId)
    row.status = status
    holdSurcharge(company, row)
  }
}

function remove(company: Company, row: Row) {
  changeOrderCost(company, row.processId, -row.amount, row.expensesDate)
  dropInvoice(company, row.invoiceId)
  records.remove(company, row)
}

/** Detaches a record from its document. Lines for a contract line (`detailId`) are deleted, since they cannot exist alone. */
function release(company: Company, { recordId, detailId }: Row) {
  if (detailId) return remove(company, records.get(company, recordId))
  const row = Object.assign(records.get(company, recordId), { erId: undefined, status: PENDING })
  holdSurcharge(company, row)
}

/** Releases the lines of a cancelled document. For deleted documents this happens automatically. */
export const freeLines = (company: Company, erId: number) => linesOf(company, erId).forEach((row) => release(company, row))
onRemove(freeLines)

/** Spending on a contract is an open surcharge of the contract until an expense report with the record is booked. */
function holdSurcharge(company: Company, { recordId, sellsOrderId, erId, amount }: Row) {
  if (!sellsOrderId) return
  const open = erId && bookedBy(company, erId).length ? 0 : amount
  takeParts(company, recordId, 'surcharge', [{ fromId: sellsOrderId, amount: open, whole: Infinity }])
}

/** Returns a record to change. Refuses if the user did not create it, or if it is in a submitted document. */
function recordToChange({ company, user, body }: Call) {
  const row = records.get(company, body.recordId)
  if (row.userId !== user.id) refuse('仅单据创建人可操作')
  if (row.status !== PENDING) refuse(`支出记录 ${row.recordNo} 已在报销，不能修改`)
  return row
}

/** Permissions to add costs to production and assembly orders, which are also stored as records. */
const MAY_ADD_TO_ORDERS = ['wh:product:cost', 'wh:assembler:cost'] as const
const MAY_ADD = ['er:er:add', ...MAY_ADD_TO_ORDERS] as const

post('/api/es/addExpenditureRecord', MAY_ADD, (call) => {
  const { body } = call
  if (Number(body.processId) && !MAY_ADD_TO_ORDERS.some(call.can)) refuse('您无此权限')
  if (!(cents(Number(body.amount) || 0) > 0)) refuse('请填写支出金额')
  const former = body.recordId ? recordToChange(call) : undefined
  if (former?.erId) refuse(`支出记录 ${former.recordNo} 已在单据上，请在该单据中修改`)
  const row = save(call, body, former)
  checkBudget(call, row.recordId)
  return row.recordId
})

const deletionListeners: ((company: Company, erId: number) => void)[] = []
/** Registers a callback for documents of which a line was deleted. */
export const onLineDeleted = (listener: typeof deletionListeners[number]) => void deletionListeners.push(listener)

post('/api/es/deleteExpenditureRecord', MAY_ADD, (call) => {
  // The app also sends this request when the user removes an unsaved line from a form.
  if (!call.body.recordId) return
  const row = recordToChange(call)
  remove(call.company, row)
  if (row.erId) for (const listener of deletionListeners) listener(call.company, row.erId)
})

/** True for a record's creator, the creator's superior, the payee, users who may pay, and users who may see its document. */
const concerned = (call: Call) => ({ userId, skrType, skrId, erId }: Row) => {
  const { company, user, can } = call
  return can('fs:pay:add') || userId === user.id || (skrType === EMPLOYEE && skrId === user.id) || leads(company, user, userId) ||
    (!!erId && maySee(call, erId))
}

/** Users who may see a contract may also see the records of spending on it, since the contract lists them. */
const seesRecord = (call: Call, row: Row) => concerned(call)(row) || (!!row.sellsOrderId && maySee(call, row.sellsOrderId))

// Anyone may see invoices of records without a document, since these can be imported into any document for their payee.
registerInvoiceAccess((call, invoiceId) => {
  const row = records.of(call.company).find((one) => one.invoiceId === invoiceId)
  return row && (!row.erId || seesRecord(call, row))
})

post('/api/es/ExpenditureRecordOne', (call) => {
  const row = records.get(call.company, call.body.recordId)
  if (!seesRecord(call, row)) refuse('您无此权限')
  return shownRecord(call.company)(row)
})

/** Filter for the import into a document: records of a payee that are not yet in a document. */
const ofPayee = ({ skrId, skrType, subId }: Body) => (row: Row) =>
  !row.erId && sameId(skrId, row.skrId) && matches(skrType, row.skrType) && matches(subId, row.subId ?? subId)

function searchRecords(call: Call) {
  const { company, body } = call
  const rows = records.of(company)
    .filter((row) =>
      !row.detailId && matches(body.status, row.status) && matches(body.projectId, row.projectId) &&
      matches(body.source, row.source) && between(row.expensesDate, body.sDate, body.eDate) &&
      matchesOwnerFilter(call, row.userId))
    .filter(body.skrId ? ofPayee(body) : concerned(call))
    .map(shownRecord(company))
    .filter(({ invoiceType, realName }) => matches(body.invoiceType, invoiceType) && matches(body.realName, realName))
  return newestFirst(search(rows, body.keyword, 'recordNo', 'reciver', 'typeName'), 'createTime')
}

post('/api/es/ExpenditureRecord', ['er:er:view', 'er:es:add'], (call) =>
  page(searchRecords(call), call.body, (row) => ({ ...row, billId: row.recordId })))
post('/api/es/leadInRecord', (call) => page(searchRecords(call), call.body))

const WITH_PROJECT = 1
const EXPENSE_REPORT = 1

/** Records of spending on a contract. With source 1 (sales contracts) also records of its project from booked reports. */
post('/api/es/listAdditionalRecord', readsContract, ({ company, body }) => {
  const { sellsOrderId, projectId } = contracts.get(company, body.sellsOrderId)
  const counted = new Set(entries(company, 'expense', {}, { projectId }).map(({ documentId }) => documentId))
  // Lines without a project belong to the project of their report.
  const onProject = ({ erId = 0, ...row }: Row) => counted.has(erId) && (row.projectId ?? projectOf(company, erId)) === projectId
  const withProject = Number(body.source) === WITH_PROJECT && !!projectId
  const rows = records.of(company)
    .filter((row) => row.sellsOrderId ? row.sellsOrderId === sellsOrderId : withProject && onProject(row))
  return page(rows, body, (row) => {
    const claimed = row.erId ? { erCategory: EXPENSE_REPORT, erNo: numberOf(company, row.erId) } : { erCategory: null }
    return { ...shownRecord(company)(row), ...claimed, direction: null }
  })
})

const [TO_SELLER, TO_PARTY] = ['2', '3']

/** Creates a record for each selected invoice of the pool, with the expense type and project chosen for it. */
post('/api/sys/app/createEsRecordList', 'er:er:add', (call) => {
  const { company, user, body } = call
  const rows = (body.esRecordList ?? []) as (PoolInvoice & Body)[]
  const option = (body.invoiceApplyOption ?? {}) as Partial<InvoiceApplyOption>
  if (!rows.length) refuse('至少要选择一条发票！')
  for (const { jxfp, expensesType, projectId } of rows) {
    const seller = String(option.payeeType) === TO_SELLER ? sellerOf(call, jxfp.orelatedName ?? '') : undefined
    const payee = seller
      ? { skrType: PARTNER, skrId: seller.relatedId }
      : String(option.payeeType) === TO_PARTY ? option : { skrType: EMPLOYEE, skrId: user.id }
    const row = save(call, { expensesType, projectId, jxfp, ...payee, deptId: user.deptId })
    const invoice = invoiceOf(company, row.invoiceId)!
    Object.assign(row, { amount: invoice.invoiceMoney, expensesDate: invoice.invoiceDate, source: IMPORTED })
    keepToBudget(company, row.recordId)
  }
})

const notes = ['客户现场调试往返', '项目组加班餐费', '样品寄送', '与客户洽谈二期合作', '投标文件打印装订', '设备搬运协助', '']

demoData((company) => {
  const types = documentTypes.of(company).filter(({ docTypeId }) => docTypeId === TypeGroup.EXPENSES)
  const open = projects.of(company).filter(({ status }) => status === OPEN)
  const staff = employees(company)
  many(48, (i) => at(daysAgo(48 - i), () => {
    const user = staff[i % staff.length]
    perform(company, user, '/api/es/addExpenditureRecord', {
      amount: vary(i, 1_800, 260_000) / 100, expensesType: pick(types, i).typeId, expensesDate: daysAgo(50 - i),
      deptId: user.deptId, projectId: i % 3 ? pick(open, i).projectId : undefined, content: pick(notes, i),
    })
  }))
  const [seller] = withRole(company, 'xsry')
  const contract = contracts.of(company).find(({ suserId, status }) => suserId === seller.id && status === RUNNING)
  if (contract) at(daysAgo(2), () => void perform(company, seller, '/api/es/addExpenditureRecord', {
    amount: 860, expensesType: types[0].typeId, sellsOrderId: contract.sellsOrderId, projectId: contract.projectId,
    content: '现场验收差旅',
  }))
})
