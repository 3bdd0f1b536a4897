/*
 * Checks the life of spending records: attaching invoices, visibility, being claimed by a
 * document, the effect on a contract, and import from the invoice pool. Most steps go through
 * requests of a signed-in user, while steps on documents also call the server functions directly
 * on the same data. The tests share that user, one expense type and the stored data, and they
 * leave records behind. Expectations are therefore mostly compared with values read at the start
 * of a test.
 */
import { beforeAll, expect, test } from 'vitest'
import { EMPLOYEE, PARTNER } from '../src/components/pick/records'
import { REIMBURSEMENT } from '../src/expense/records'
import { NONE, SPECIAL } from '../src/kits/incoming/records'
import { CLAIMING } from '../src/kits/spending/records'
import { documentTypes, partners } from './masterdata'
import { newId } from './core'
import { companyOf, employee, membership, person } from './core/people'
import { reports } from './expense/records'
import { approval, release } from './expense/reports'
import { contracts, RUNNING, SALES } from './sales'
import { freeLines, keepLines, linesOf, moveLines } from './spending'
import { signIn } from './testing'

let ask: Awaited<ReturnType<typeof signIn>>
let type: number
beforeAll(async () => {
  ask = await signIn('13800000003')
  type = (await ask('/api/sys/selectECType', {})).data.list[0].typeId
})

/**
 * A function rather than a constant, since ask is only set once beforeAll has run.
 */
const companyOfUser = () => companyOf(ask.user.orgId)!
const who = () => ({ company: companyOfUser(), user: employee(companyOfUser(), ask.user.id)! })
/**
 * Given fields override the defaults, and a recordId among them turns the call into an update.
 */
const write = async (fields: object = {}) =>
  (await ask('/api/es/addExpenditureRecord', { amount: 113, expensesType: type, ...fields })).data as number
const read = async (recordId: unknown) => (await ask('/api/es/ExpenditureRecordOne', { recordId })).data
const inPool = async (page = 1, invoiceSource = 1) =>
  (await ask('/api/sys/app/getAppQbxInvoiceList', { page, rows: 15, invoiceSource })).data
/**
 * The figures agree with each other: 100 plus 13% tax is 113, which is also the default amount of
 * write. There is no qbxBillId, so this invoice does not refer to the pool.
 */
const bill = { invoiceType: SPECIAL, invoceNumber: '2433', invoiceCode: '011', invoiceMoney: 113, rate: 0.13, tax: '13.00' }

test('an invoice of the pool can only be on one record, and is available again when the record drops it', async () => {
  const [{ jxfp }] = (await inPool()).filter(({ selectFlag }: { selectFlag: boolean }) => !selectFlag)
  const offered = async () => (await inPool()).some((row: { value: number }) => row.value === jxfp.qbxBillId)
  const recordId = await write({ jxfp })
  expect(await offered()).toBe(false)
  expect(await ask('/api/es/addExpenditureRecord', { amount: 5, expensesType: type, jxfp })).toMatchObject({
    status: 500, message: expect.stringContaining('已登记'),
  })
  const { invoiceId } = await read(recordId)
  const { qbxBillId, orelatedName } = jxfp
  expect((await ask('/api/tm/getIincome', { invoiceId })).data).toMatchObject({ qbxBillId, orelatedName })
  // The empty jxfp alone would not drop the invoice. It is dropped because no invoiceId is sent
  // either, so save does not treat it as untouched.
  await write({ recordId, jxfp: [] })
  expect(await read(recordId)).toMatchObject({ invoiceType: NONE })
  expect(await offered()).toBe(true)
})

test('only users concerned can see a record, but anyone can import open records of a payee into a document', async () => {
  const recordId = await write()
  const leader = person(membership(companyOfUser(), ask.user.id)!.leaderId)!
  const [boss, finance, stranger] = await Promise.all([leader.mobile, '13800000002', '13800000005'].map(signIn))
  const sees = async (other: typeof ask) => {
    const { list } = (await other('/api/es/leadInRecord', { page: 0, rows: 0 })).data
    const [{ status }] = [await other('/api/es/ExpenditureRecordOne', { recordId })]
    return [status === 200, list.some((row: { recordId: number }) => row.recordId === recordId)]
  }
  // Each pair tells whether the record can be opened and whether it is listed. Without a payee in
  // the request, the list is limited to users concerned.
  expect(await Promise.all([ask, boss, finance, stranger].map(sees)))
    .toEqual([[true, true], [true, true], [true, true], [false, false]])
  // Naming the payee switches the search to that payee's records without a document, whoever asks.
  const { data } = await stranger('/api/es/leadInRecord', { page: 0, rows: 0, skrId: ask.user.id, skrType: EMPLOYEE })
  expect(data.list).toContainEqual(expect.objectContaining({ recordId }))
})

test('the list of pool invoices is empty after the last page', async () => {
  const pages = [await inPool(1), await inPool(2), await inPool(9)]
  // Page 2 may be partly filled, so only the type of its length is checked. Page 9 must lie beyond
  // the demo data.
  expect(pages.map(({ length }) => length)).toEqual([15, expect.any(Number), 0])
})

test('a document takes over records with their invoices, and releases those that are removed from it', async () => {
  // Bare ids are enough here, because lines refer to their document only through erId.
  const [erId, other] = [newId(), newId()]
  const loose = await write({ jxfp: bill })
  const [line] = [await read(loose)]
  // The first line has a recordId and is taken over; the second has none and becomes a new record.
  // The holder names no payee, so the new record is payable to the user.
  keepLines(who(), { erId }, [line, { amount: 7, expensesType: type }])
  moveLines(companyOfUser(), erId, CLAIMING)
  // The invoice survives the takeover because the line read back carries its invoiceId, which save
  // recognises as unchanged.
  expect(await read(loose)).toMatchObject({ erId, zt: '报销中', invoiceId: line.invoiceId, invoiceType: SPECIAL })
  expect(() => keepLines(who(), { erId: other }, [line])).toThrow('已在其他单据上')
  // Refused because moveLines has set the status to CLAIMING, and only PENDING records can be
  // changed.
  expect(await ask('/api/es/deleteExpenditureRecord', { recordId: loose })).toMatchObject({ status: 500 })

  // linesOf keeps the order of creation, so slice(1) leaves out the loose record, which was made
  // first.
  keepLines(who(), { erId }, linesOf(companyOfUser(), erId).slice(1))
  expect((await read(loose)).erId).toBeUndefined()
  freeLines(companyOfUser(), erId)
  expect(linesOf(companyOfUser(), erId)).toEqual([])
})

test('spending on a contract is booked while its report is approved, and open otherwise', async () => {
  const company = companyOfUser()
  const [{ sellsOrderId }] = contracts.of(company).filter(({ docType, status }) => docType === SALES && status === RUNNING)
  const circle = async () => {
    const { ybx, dbx } = (await ask('/api/om/getSellsordercircle', { sellsOrderId })).data
    return [ybx, dbx]
  }
  // The contract may already have spending, so later checks add to these values. Starting from [0,
  // 0], the pairs are [0, 100] on submission, [100, 0] on approval and [0, 100] after release.
  const [booked, open] = await circle()
  const line = await read(await write({ sellsOrderId, amount: 100 }))
  const claim = { erType: REIMBURSEMENT, status: 2, erSubject: '报销', payeeType: EMPLOYEE, payeeId: ask.user.id, details: [line] }
  const { data: erId } = await ask('/api/es/saveEr', claim)
  expect(await circle()).toEqual([booked, open + 100])
  approval.agree(company, reports.get(company, erId))
  expect(await circle()).toEqual([booked + 100, open])
  release(who(), reports.get(company, erId))
  // Clears erId on the record, so holdSurcharge counts its amount as open again.
  freeLines(company, erId)
  expect(await circle()).toEqual([booked, open + 100])
})

test('invoices can be turned into records with their sellers as payees, who are added as partners', async () => {
  const rows = (await inPool(1, 2)).slice(0, 2).map((row: object) => ({ ...row, expensesType: type }))
  // Payee type 2 makes the seller of each invoice the payee; skrType and skrId are not read in
  // that case.
  const made = { esRecordList: rows, invoiceApplyOption: { payeeType: '2', skrType: '0', skrId: '0' } }
  expect((await ask('/api/sys/app/createEsRecordList', made)).status).toBe(200)
  const { data } = await ask('/api/es/ExpenditureRecord', { source: '2', page: 1, rows: 15 })
  // The request sends no amounts, so they must come from the invoices. Both sides are sorted
  // because the list has its own order. Source 2 must hold no other imported records for this to
  // match.
  expect(data.list.map(({ amount }: { amount: number }) => amount).sort())
    .toEqual(rows.map(({ jxfp }: { jxfp: { invoiceMoney: number } }) => jxfp.invoiceMoney).sort())
  expect(data.list[0]).toMatchObject({
    skrType: PARTNER, reciver: partners.find(companyOfUser(), data.list[0].skrId)!.relatedName,
  })
  expect(documentTypes.find(companyOfUser(), data.list[0].expensesType)?.typeId).toBe(type)
  // The same invoices are now on records, so a second import must fail.
  expect((await ask('/api/sys/app/createEsRecordList', made)).status).toBe(500)
})
