/*
 * Tests the life of an invoice application through the endpoints, as a seller who applies and a
 * finance user who approves and registers. The setup picks one customer and one contract with
 * enough left to invoice, and the helpers read that remainder back after each step. The tests
 * share one company and its data, so they compare with figures read at their start instead of
 * fixed totals. Most refusals are checked by their message, since a refused request still resolves
 * with an answer.
 */
import { beforeAll, expect, test } from 'vitest'
import { PARTNER } from '../../src/components/pick/records'
import type { Application, OpenContract } from '../../src/invoice/records'
import { signIn } from '../testing'

type Ask = Awaited<ReturnType<typeof signIn>>
let seller: Ask
let finance: Ask
let contract: OpenContract
let relatedId: number

// The first contract with more than 1,000 left is used, because the tests below subtract up to 300
// from that amount and still need a sizeable rest. If no customer has one, contract stays
// undefined and the tests that use it fail.
beforeAll(async () => {
  ;[seller, finance] = await Promise.all(['13800000003', '13800000002'].map(signIn))
  const { data } = await seller('/api/public/selectRelated', { page: 1, rows: 200 })
  for (const partner of data.list) {
    // The id is passed explicitly, since relatedId has no value yet. The helper is declared
    // further down, which works because this callback runs after the module has been evaluated.
    const open = await openOf(partner.relatedId)
    const found = open.find(({ rsAmount, invoiceAmount }) => rsAmount - invoiceAmount > 1_000)
    if (found) return void ([contract, relatedId] = [found, partner.relatedId])
  }
})

const openOf = async (id = relatedId) =>
  (await seller<OpenContract[]>('/api/tm/getInvoiceSells', { relatedId: id, isFiltrate: '1' })).data
/**
 * A contract with nothing left is missing from the answer, so not finding it means 0. Rounding
 * removes the noise of subtracting decimals, which would break the exact comparisons.
 */
const left = async () => {
  const one = (await openOf()).find(({ sellsOrderId }) => sellsOrderId === contract.sellsOrderId)
  return one ? Number((one.rsAmount - one.invoiceAmount).toFixed(2)) : 0
}
/**
 * The extra fields come last and replace the defaults, so a test can pass an invoiceId to submit
 * again or tia: null to apply by amount.
 */
const application = (currentInvoice: number, fields: object = {}) => ({
  relatedId, invoiceType: 3, invoiceBase: '1', email: 'a@example.com', expressFlag: 1,
  tia: [{ sellsOrderId: contract.sellsOrderId, currentInvoice, content: contract.orderType }], ...fields,
})
const submit = (body: object) => seller<number>('/api/tm/submitInvoiceApply', body)
const read = async (invoiceId: number) => (await seller<Application>('/api/tm/selectTMOne', { invoiceId })).data
/**
 * Reads the application first, because the decision is addressed by the wfvtId of its current
 * verifier. It therefore needs an application that is waiting for approval.
 */
const decide = async (invoiceId: number, status: number) =>
  finance('/api/sys/modifyStatus', { wfvtId: (await read(invoiceId)).verifierUser!.wfvtId, status, backMessage: '看过了' })

test('an application reserves its amount until it is rejected or its invoice is voided', async () => {
  const whole = await left()
  // One cent above the limit is enough for a refusal.
  expect((await submit(application(whole + 0.01))).message).toMatch('元可用')
  // A draft reserves nothing, so the whole amount is still left after saving it.
  const { data: draft } = await seller<number>('/api/tm/createInvoiceApply', application(whole))
  expect(await left()).toBe(whole)

  // Submitting reserves at once, before any approval. The draft for the whole amount then no
  // longer fits into the remaining 300.
  const { data: invoiceId } = await submit(application(whole - 300))
  expect([await left(), (await read(invoiceId)).status]).toEqual([300, 11])
  expect((await submit({ invoiceId: draft })).message).toMatch('只剩300.00元可用')
  // An application that is submitted again can use the amount that it has reserved itself.
  await submit(application(whole - 200, { invoiceId }))
  expect(await left()).toBe(200)
  // Rejection gives the amount back, and the same application can then be submitted again with
  // another amount.
  await decide(invoiceId, 2)
  expect([await left(), (await read(invoiceId)).status]).toEqual([whole, 12])

  await submit(application(whole - 100, { invoiceId }))
  await decide(invoiceId, 1)
  expect((await submit(application(1, { invoiceId }))).message).toBe('已审批的开票申请不能修改')
  expect((await finance('/api/tm/updateRegister', { invoiceId })).message).toBe('请填写发票号码！')
  const figures = async () => (await finance('/api/om/getSellsordercircle', { sellsOrderId: contract.sellsOrderId })).data.ykp
  // Registration raises ykp by the invoiced amount but leaves the remainder at 100, because the
  // amount was already reserved on submission. Voiding takes back both.
  const before = await figures()
  await finance('/api/tm/updateRegister', { invoiceId, invoceNumber: '24330001' })
  expect([await left(), Number((await figures() - before).toFixed(2))]).toEqual([100, Number((whole - 100).toFixed(2))])
  await finance('/api/tm/updateObsolete', { ids: [invoiceId] })
  expect([await left(), await figures()]).toEqual([whole, before])
  // The voided application keeps its invoiceDate, by which the register list tells it from one
  // that was never invoiced.
  expect(await read(invoiceId)).toMatchObject({ status: 9, invoiceDate: expect.stringMatching(/^20/) })
})

test.each([
  ['请选择发票类型', { invoiceType: '' }],
  ['开具专票请填写', { invoiceType: 4 }],
  ['请填写邮箱', { email: '' }],
  ['同一合同只能添加一次', (line: object) => ({ tia: [line, line] })],
  ['请添加合同明细', { tia: [] }],
  ['请填写开票金额', { invoiceBase: '2', tia: null, amount: -5 }],
])('an application is refused: %s', async (message, fields) => {
  // A case that needs the contract line is a function, because the contract is not known yet when
  // the table is built.
  const [line] = application(1).tia
  const body = application(1, typeof fields === 'function' ? fields(line) : fields)
  expect((await submit(body)).message).toMatch(message)
})

test('applications by amount are limited to the money that the customer has paid without an invoice', async () => {
  const { data } = await seller('/api/tm/selectInvoice', { status: 0 })
  const all: Application[] = await Promise.all(data.list.map(({ invoiceId }: Application) => read(invoiceId)))
  // Relies on existing data with an application by amount. The server stores invoiceBase as a
  // number, although the requests send it as text.
  const { relatedId: payer } = all.find(({ invoiceBase }) => invoiceBase === 2)!
  const most = async () => (await seller<number>('/api/tm/getReceptsCanBeInvoiceMoney', { relatedId: payer, kktag: 1 })).data
  const whole = await most()
  const body = { ...application(0), relatedId: payer, invoiceBase: '2', tia: null }
  expect((await submit({ ...body, amount: whole + 1 })).message).toMatch('元可用')
  await submit({ ...body, amount: 1 })
  // The pending application for 1 already counts. The comparison is approximate because the
  // difference of two decimal amounts may not be exact.
  expect(whole - (await most())).toBeCloseTo(1)
})

test('staff without permissions for sales or invoices cannot read invoice data', async () => {
  const [{ invoiceId }] = (await seller('/api/tm/selectInvoice', {})).data.list
  const staff = await signIn('13800000005')
  // The seller would be allowed to make these requests, so the answers show the effect of the
  // permissions and not of bad input.
  const answers = await Promise.all([
    staff('/api/tm/selectTMOne', { invoiceId }), staff('/api/tm/getInvoiceSells', { relatedId }),
    staff('/api/tm/getReceptsCanBeInvoiceMoney', { relatedId }),
  ])
  expect(answers.map(({ message }) => message)).toEqual(Array(3).fill('您无此权限'))
})

test('the receipt of an advance payment cannot be cancelled while the money is invoiced', async () => {
  const money = { bankId: (await finance('/api/sys/selectSBS')).data.list[0].bankId, reciverType: PARTNER, relatedId }
  const most = async () => (await seller<number>('/api/tm/getReceptsCanBeInvoiceMoney', { relatedId })).data
  const { data: receivId } = await finance('/api/fs/insertFsReceiptsAllAndDetail', { ...money, receivAmount: 900_000 })
  // Applying for all that can be invoiced uses the new receipt as well, so cancelling it would
  // leave the customer with more invoiced than paid or settled.
  const { data: invoiceId } = await submit({ ...application(0), invoiceBase: '2', tia: null, amount: await most() })
  const cancel = () => finance('/api/fs/cancelFsReceiptsAll', { receivId })
  expect((await cancel()).message).toContain('请先作废发票')
  // Deleting the application frees the money, after which the same cancellation succeeds.
  await seller('/api/tm/deleteApply', { invoiceId })
  expect((await cancel()).status).toBe(200)
})
