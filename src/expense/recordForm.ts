/*
 * Converts spending records between the server's fields and the form data of the record editor. A
 * form starts from `blankRecord` or `nextRecord`, or a stored record goes through `openRecord` and
 * `recordOn`; `recordOnWire` turns either into the request. The price and quantity of a stored
 * record travel along in `pricing`, since the form data has no other place for them.
 */
import { editedFile, editedIn } from '@/components/document/conflicts'
import { newPayee, presetPayee, type Payee } from '@/components/document/payee'
import type { Attachment } from '@/components/files/attachment'
import { EMPLOYEE } from '@/components/pick/records'
import { readInvoice } from '@/kits/incoming/api'
import type { IncomeInvoice } from '@/kits/incoming/records'
import { editedInvoice, type InvoiceDraft } from '@/kits/incoming/rules'
import { PENDING, type SpendingRecord } from '@/kits/spending/records'
import { DATE_TIME, dateFormat, timeNow } from '@/shell/format'
import { recordOf, type Envelope } from '@/shell/http'
import { useSession } from '@/shell/session'
import { readRecord } from './api'

type Id = number | string

/** The form data of a spending record. */
interface RecordDraft {
  recordId?: Id
  expensesDate: string
  expensesType?: Id
  typeName?: string
  /**
   * An empty string until an amount is entered; a number when it comes from a stored record.
   */
  amount: number | string
  payee: Payee
  deptId?: Id
  deptName?: string
  projectId?: Id
  projectName?: string
  /** Spent on a contract or work order, which determines the project. */
  ofOrder?: boolean
  serviceId?: Id
  serviceName?: string
  content: string
  fjList: Attachment[]
  jxfp: InvoiceDraft
  /** The stored amount with its price and quantity, which are sent back only while the amount is unchanged. */
  pricing?: Pick<SpendingRecord, 'amount' | 'price' | 'quantity'>
}

/**
 * Names such as `deptName` and `projectName` are not listed, because `recordOnWire` sends only
 * their ids.
 */
export const editedRecord = editedIn<RecordDraft>(
  ['expensesDate', 'expensesType', 'amount', 'deptId', 'projectId', 'serviceId', 'content'],
  { payee: editedIn<Payee>(['kind', 'id', 'subId']), jxfp: editedInvoice, fjList: editedFile },
)

/**
 * The payee is the signed-in employee, in that employee's department. `nextRecord` overwrites some
 * of these fields, so its date, amount, files and invoice start afresh.
 */
export function blankRecord(): RecordDraft {
  const { id, realName, deptId, deptName } = useSession().currentUser
  return {
    expensesDate: timeNow(), amount: '', payee: newPayee({ kind: EMPLOYEE, id, name: realName }), deptId,
    deptName, content: '', fjList: [], jxfp: {},
  }
}

/** A new record with the payee, department, project and description of the previous one. */
export const nextRecord = ({ payee, deptId, deptName, projectId, projectName, content }: RecordDraft): RecordDraft =>
  ({ ...blankRecord(), payee, deptId, deptName, projectId, projectName, content })

interface Opened {
  record: SpendingRecord
  invoice?: IncomeInvoice
}

/** Loads a record and its invoice. The editor opens only if both requests succeed. */
export async function openRecord(id: Id): Promise<Envelope<Opened>> {
  const answer = await readRecord(id)
  const record = answer.status === 200 ? recordOf<SpendingRecord>(answer.data) : undefined
  // Covers both a failed request and a record without an invoice: `data` is undefined in the first
  // case and has just the record in the second.
  if (!record?.invoiceId) return { ...answer, data: record && { record } } as Envelope<Opened>
  const stored = await readInvoice(record.invoiceId)
  const invoice = stored.status === 200 ? recordOf<IncomeInvoice>(stored.data) : undefined
  // The envelope is now that of the invoice request. If it failed, `data` is undefined although
  // the record was loaded, so the caller gets the status of the request that failed.
  return { ...stored, data: invoice && { record, invoice } } as Envelope<Opened>
}

/**
 * Without an invoice, `jxfp` becomes an empty object, which `recordOnWire` sends as undefined.
 */
export function recordOn({ record, invoice = {} as IncomeInvoice }: Opened): Partial<RecordDraft> {
  const { recordId, expensesDate, expensesType, typeName, amount, deptId, deptName, projectId, projectName } = record
  const payee = newPayee({ kind: record.skrType, id: record.skrId, name: record.reciver })
  Object.assign(payee, { subId: record.subId ?? '' })
  // Not awaited: the form data is returned at once, with the same payee object that `presetPayee`
  // has received.
  if (payee.subId) void presetPayee(payee)
  return {
    recordId, expensesDate, expensesType, typeName, amount, deptId, deptName, projectId, projectName, payee, jxfp: invoice,
    ofOrder: !!record.sellsOrderId || !!record.processId, serviceId: record.serviceId, serviceName: record.serviceName,
    content: record.content ?? '', fjList: record.fjList ?? [],
    pricing: { amount, price: record.price, quantity: record.quantity },
  }
}

/**
 * A payee without an id or kind falls back to the signed-in user as an employee. Empty department,
 * project and service ids are sent as undefined.
 */
export function recordOnWire({ payee, jxfp, pricing, ...form }: RecordDraft) {
  // With a stored amount of 20, price 10 and quantity 2, all three are sent back together. Once
  // the amount is 30, price and quantity are left out, as they would contradict it. The comparison
  // is strict, so the text "20" also counts as changed.
  return {
    ...(pricing?.amount === form.amount && { price: pricing.price, quantity: pricing.quantity }),
    sourceSystem: 1,
    invoiceType: '1',
    documentTypeCode: 'QVL-ZCJL',
    recordId: form.recordId,
    amount: form.amount,
    expensesType: form.expensesType,
    expensesDate: dateFormat(form.expensesDate, DATE_TIME),
    deptId: form.deptId || undefined,
    projectId: form.projectId || undefined,
    serviceId: form.serviceId || undefined,
    status: PENDING,
    source: 1,
    userId: useSession().userId,
    skrId: payee.id ?? useSession().userId,
    skrType: payee.kind ?? EMPLOYEE,
    subId: payee.subId,
    jxfp: Object.keys(jxfp).length ? jxfp : undefined,
    fjList: form.fjList,
    content: form.content,
  }
}
