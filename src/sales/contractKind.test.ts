/*
 * Runs the shared contract form with the settings of sales contracts against a fake server, and
 * checks what the form locks, calculates, reports and sends. `beforeEach` restores the answers,
 * the status and the empty list of sent bodies, so a test may change them freely. An answer about
 * the stored contract must be changed before `open`, which loads it; the status and the answer to
 * saving count from the next save.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import type { Mode } from '@/kits/contract/kind'
import { useContract } from '@/kits/contract/useContract'
import { returnTo } from '@/shell/nav'
import { alert, confirm, toast } from '@/shell/notice'
import { inSetup } from '@/shell/testing'
import { saleContract } from './contractKind'

// Vitest hoists these mocks above the imports, so the form gets the fake functions as well.
// Another function that the form comes to use from these modules must be added here.
vi.mock('@/shell/nav', () => ({ returnTo: vi.fn() }))
vi.mock('@/shell/notice', () => ({ alert: vi.fn(), confirm: vi.fn(), toast: vi.fn() }))

const field = (name: string, more = {}) =>
  ({ name, displayName: name, system: 1, required: 0, type: 1, code: '', value: '', ...more })
/**
 * The three groups are the fields of the header, of a contract line, and the custom fields of a
 * line. `dept_id` has the string "0" for `required`, which is truthy in JavaScript, so a plain
 * truth test would make the field mandatory.
 */
const form = [
  [field('related_id', { required: 1 }), field('amount', { required: 1 }), field('dept_id', { required: '0' }),
    field('ready', { system: 0, type: 5 }), field('transport', { system: 0, type: 9, defaultValue: '送货上门' })],
  ['service_id', 'quantity', 'price', 'tupian', 'note1'].map((name) => field(name)),
  [field('packing', { system: 0 })],
]

const pictures = { name: 'tupian', code: [{ url: '/a.png' }], value: '' }
const packing = { name: 'packing', code: '木箱', value: '木箱' }
/**
 * The amount is 2 × 100 × 0.9 = 180, equal to the amount of `stored`. The test with an amount of
 * 200 breaks this equality on purpose.
 */
const line = {
  detailId: 31, serviceId: 4, serviceName: '输送带', specification: '600 mm', quantity: 2, price: 100, amount: 180,
  discountRate: 0.9, taxRate: 0.13, createTime: '2027-01-01 00:00:00', note1: 1, moreList: [pictures, packing],
}
/**
 * 33.33% of 180 is 59.994, or 59.99 when rounded. The stored 60 therefore shows whether a term is
 * kept or recalculated.
 */
const term = {
  settlementId: 41, conditionId: 6, termName: '首付', ration: 0.3333, amount: 60, settlementDate: '2027-02-01', yjamount: 60,
}
const stored = {
  sellsOrderId: 12, sellsOrderNo: 'XSDD1', relatedId: 5, relatedName: '昆山华东', amount: 180, taxRate: 0.09,
  signTime: '2027-01-01 00:00:00', projectId: 8, projectName: '二期', autoCreateProject: 2, bz: '急',
  definedList: [{ name: 'ready', key: '验收日期', value: '', system: 0 }],
  devo: [line], sevo: [term], fjList: [{ url: '/b.txt', attachmentId: 9 }],
}

interface Body extends Omit<typeof stored, 'devo'> {
  status: number
  basic: { name: string }[]
  devo: (typeof line & { isEdit?: boolean })[]
  costSum: number
  costMoney: number
}
let sent: Body[]
let answers: Record<string, unknown>
/**
 * Status in the body of the answer to a save. Other requests get 200 regardless.
 */
let status: number

beforeEach(() => {
  vi.clearAllMocks()
  sent = []
  status = 200
  answers = {
    getSysUserDefinedForm: { list: form.map((sysUserDefinedFormFields) => ({ sysUserDefinedFormFields })) },
    omType: [{ categoryId: 1, categoryName: '产品销售' }],
    getListByGroupCode: [],
    getVerifierAndCCList: { flowId: 2 },
    sellsorderdetail: stored,
    submitsellsorder: 12,
  }
  // The operation is the last part of the path before "?", so an address without a query makes the
  // stub throw. Bodies are recorded if the name ends in "sellsorder": `submitsellsorder` counts as
  // a save, `sellsorderdetail` doesn't.
  vi.stubGlobal('fetch', async (address: string, { body }: RequestInit) => {
    const operation = /\/(\w+)\?/.exec(address)![1]
    const saves = operation.endsWith('sellsorder')
    if (saves) sent.push(JSON.parse(body as string))
    return new Response(JSON.stringify({ status: saves ? status : 200, message: '该月已结账', data: answers[operation] }))
  })
})

/**
 * A new contract has no id, and the other modes load contract 12. Loading is asynchronous, so the
 * poll waits for `ready` before a test touches the form.
 */
async function open(mode: Mode) {
  const soId = mode === 'new' ? undefined : 12
  const contract = inSetup(() => useContract({ kind: saleContract, mode, soId }))
  await expect.poll(() => contract.doc.ready).toBe(true)
  return contract
}

// A renewal locks the plan through `locks` of the sales settings. A change has no such entry
// there, and its plan is locked just when the stored contract has one.
test.each<[Mode, boolean, boolean]>([
  ['edit', true, false],
  ['change', true, true],
  ['change', false, false],
  ['renew', false, true],
])('mode "%s", contract has a payment plan: %s, plan is locked: %s', async (mode, planned, locked) => {
  if (!planned) answers.sellsorderdetail = { ...stored, sevo: [] }
  expect((await open(mode)).lockedParts.plan).toBe(locked)
})

// The row for "copy" leaves out the ids, so they are undefined and the assertions expect them to
// be missing from the body.
test.each<[Mode, number, number?, number?, number?]>([
  ['edit', 2, 12, 31, 41],
  ['withdraw', 2, 12, 31, 41],
  ['change', 3, 12, 31, 41],
  ['renew', 3, 12, 31, 41],
  ['copy', 2],
])('mode "%s" sends status %i and the stored ids, which only a copy lacks', async (mode, wanted, id, detailId, settlementId) => {
  await (await open(mode)).doc.save()
  const [{ status, sellsOrderId, devo, sevo, fjList, bz }] = sent
  expect([status, sellsOrderId, devo[0].detailId, sevo[0].settlementId]).toEqual([wanted, id, detailId, settlementId])
  // `id` also tells a copy from the other modes here: a copy loses the attachments and the remark.
  expect([fjList, bz]).toEqual(id ? [stored.fjList, stored.bz] : [[], ''])
  // A copied term keeps its condition but not `yjamount`; `id && 60` is undefined without an id.
  expect([sevo[0].conditionId, sevo[0].yjamount]).toEqual([6, id && 60])
  expect(!!devo[0].isEdit).toBe(mode === 'change')
  expect(returnTo).toHaveBeenCalledWith('Order', undefined)
})

test('a rejected contract stays in the form, and can be sent again unchanged', async () => {
  const contract = await open('edit')
  status = 500
  await contract.doc.save()
  expect(toast).toHaveBeenCalledWith('该月已结账')
  expect(returnTo).not.toHaveBeenCalled()
  // The status is still 500, so this save is refused too. Equal bodies prove that building the
  // first one left the form unaltered.
  await contract.doc.save()
  expect(sent[1]).toEqual(sent[0])

  const [{ basic, devo, sevo, costSum, costMoney }] = sent
  // `costMoney` is the discount, 2 × 100 − 180 = 20. The term is sent with its stored 60 and not
  // 59.99, as the total hasn't changed.
  expect([costSum, costMoney, sevo[0].ration, sevo[0].amount]).toEqual([180, 20, '0.3333', 60])
  expect(devo[0].moreList).toEqual(expect.arrayContaining([expect.objectContaining(pictures), expect.objectContaining(packing)]))
  expect(basic).toEqual(expect.arrayContaining([
    { name: 'taxRate', code: '0.0900', value: 0.09 },
    { name: 'sign_time', code: '2027-01-01 00:00:00', value: '' },
    { name: 'project_id_sales', code: '二期', value: 8 },
    { name: 'ready', code: '', value: '' },
  ]))
})

test('the payment plan is recalculated when the user changes the total', async () => {
  const { doc: { form }, total } = await open('edit')
  // The new line raises the total from 180 to 280, and 280 × 0.3333 = 93.324 is rounded to 93.32.
  // The term is updated after the change and not during the assignment, hence the wait for the
  // next tick.
  form.devo = [...form.devo, { ...line, amount: '100.00' }]
  await nextTick()
  expect([total.value, form.sevo[0].amount]).toEqual([280, '93.32'])
})

// Required fields are checked before lines: the complaint about lines appears once the partner is
// filled in and `withLines` is set.
test('missing fields and lines are reported before anything is sent', async () => {
  const { doc } = await open('new')
  const { form } = doc
  await doc.save(false)
  expect(toast).toHaveBeenLastCalledWith('必填字段请填写完整！')
  Object.assign(form.header.related_id, { code: '昆山华东', value: 5 })
  form.withLines = true
  await doc.save(false)
  expect(toast).toHaveBeenLastCalledWith('请添加合同明细')
  expect(sent).toEqual([])
})

test('lines with different tax rates need a confirmation, and then the user sees the contracts that were created', async () => {
  const { doc } = await open('edit')
  const { form } = doc
  await doc.save()
  expect(confirm).not.toHaveBeenCalled()

  // The rates 0.13 and 0.09 trigger the question. Refusing it must send nothing, so `sent` still
  // has the one body of the first save; accepting it sends the contract, and the answer is then a
  // list of numbers instead of one id.
  form.devo = [line, { ...line, taxRate: 0.09 }]
  answers.submitsellsorder = ['XSDD1-1', 'XSDD1-2']
  vi.mocked(confirm).mockResolvedValueOnce(false).mockResolvedValueOnce(true)
  await doc.save()
  expect(sent).toHaveLength(1)
  await doc.save()
  expect(alert).toHaveBeenCalledWith(expect.stringContaining('XSDD1-1\nXSDD1-2'))
})

test('a stored contract keeps an amount that differs from its lines, and its empty fields get no defaults', async () => {
  // 200 doesn't match the 180 of the lines, so the form opens with `withLines` off and keeps 200.
  // `transport` has a default in the form definition, but a stored contract without a value must
  // send it empty.
  answers.sellsorderdetail = { ...stored, amount: 200, taxRate: null }
  const { doc, total } = await open('edit')
  expect([doc.form.withLines, total.value]).toEqual([false, 200])
  await doc.save()
  expect(sent[0].amount).toBe(200)
  expect(sent[0].basic).toEqual(expect.arrayContaining([
    { name: 'transport', code: '', value: '' },
    { name: 'taxRate', code: '', value: '' },
  ]))
  // Switching the lines on makes their sum the total again, replacing the stored 200 by 180.
  doc.form.withLines = true
  expect(total.value).toBe(180)
})
