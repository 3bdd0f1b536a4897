import { beforeEach, expect, test, vi } from 'vitest'
import { sum } from '@/components/decimal'
import type { Mode } from '@/kits/contract/kind'
import type { SellsOrderDetail, SettlementCondition } from '@/kits/contract/records'
import { useContract } from '@/kits/contract/useContract'
import { confirm } from '@/shell/notice'
import { inSetup } from '@/shell/testing'
import { purchaseContract, purchaseForSale } from './contractKind'

vi.mock('@/shell/nav', () => ({ returnTo: vi.fn() }))
vi.mock('@/shell/notice', () => ({ alert: vi.fn(), confirm: vi.fn(), toast: vi.fn() }))

const field = (name: string) => ({ name, displayName: name, system: 1, required: 0, type: 1, code: '', value: '' })
const sections = [['related_id', 'sells_order_no'], ['service_id', 'tupian', 'endTime'], []]
const pictures = { name: 'tupian', code: [{ url: '/a.png' }], value: '' }
const until = { name: 'endTime', code: '2027-12-31 00:00:00', value: '2027-12-31 00:00:00' }
const line = {
  serviceId: 4, quantity: 2, price: 50, amount: 100, taxRate: 0.06, purchasePrice: 40, moreList: [pictures, until],
}
const stored = {
  sellsOrderId: 12, sellsOrderNo: 'CGDD1', sellsOrderAbstract: '钢板', status: 2, relatedId: 5, amount: 200, taxRate: 0,
  devo: [{ ...line, detailId: 31, newTag: 0 }, { ...line, detailId: 32, newTag: 1 }],
  sevo: [{ settlementId: 41, termName: '首付', ration: 1, amount: 200 }],
}
const material = { serviceId: 9, serviceName: '轴承', dosage: 3, cost: 1.5, taxRate: 0.13 }

interface Body {
  status: number
  sellsOrderId?: number
  taxRate: null
  basic: { name: string; code: string }[]
  devo: SellsOrderDetail[]
}
let sent: Body
let materials: { status: number; data: unknown }
let contract: object

beforeEach(() => {
  materials = { status: 500, data: null }
  contract = stored
  vi.stubGlobal('fetch', async (address: string, { body }: RequestInit) => {
    const operation = /\/(\w+)\?/.exec(address)![1]
    if (operation.endsWith('sellsorder')) sent = JSON.parse(body as string)
    const form = { list: sections.map((names) => ({ sysUserDefinedFormFields: names.map(field) })) }
    const answers: Record<string, unknown> = { getSysUserDefinedForm: form, sellsorderdetail: contract, getVerifierAndCCList: {} }
    const answer = operation === 'listMaterial' ? materials : { status: 200, data: answers[operation] ?? [] }
    return new Response(JSON.stringify({ message: '', ...answer }))
  })
})

const edit = (mode: Mode, kind = purchaseContract) =>
  inSetup(() => useContract({ kind, mode, soId: 12 }))

async function open(mode: Mode, kind = purchaseContract) {
  const { doc } = edit(mode, kind)
  await expect.poll(() => doc.ready).toBe(true)
  return doc
}
const lockedFlags = (rows: (SellsOrderDetail | SettlementCondition)[]) => rows.map(({ isEdit }) => !!isEdit)

test.each<[Mode, status: number, asks: number]>([
  ['edit', 1, 0],
  ['edit', 3, 1],
  ['change', 3, 1],
])('mode "%s", status %i: saving a draft asks %i times whether to suspend the contract', async (mode, status, asks) => {
  const before = sent
  contract = { ...stored, status }
  vi.mocked(confirm).mockClear()
  await (await open(mode)).save(false)
  expect(confirm).toHaveBeenCalledTimes(asks)
  expect(sent === before).toBe(asks > 0)
})

test.each<[Mode, lines: boolean[], plan: boolean, id?: number, number?: string]>([
  ['edit', [false, false], false, 12, 'CGDD1'],
  ['withdraw', [true, false], true, 12, 'CGDD1'],
  ['change', [true, true], true, 12, 'CGDD1'],
  ['renew', [false, false], false, 12, 'CGDD1'],
  ['copy', [false, false], false, undefined, ''],
])('mode "%s": lines locked %j, plan locked %s, sent as contract %s "%s"', async (mode, lines, plan, id, number) => {
  const doc = await open(mode)
  expect([lockedFlags(doc.form.devo), lockedFlags(doc.form.sevo)]).toEqual([lines, [plan]])
  await doc.save()
  expect([sent.status, sent.sellsOrderId, sent.taxRate]).toEqual([2, id, null])
  expect(sent.basic).toContainEqual(expect.objectContaining({ name: 'sells_order_no', code: number }))
  expect(sent.devo[0]).toMatchObject({ taxRate: 0.06, moreList: expect.arrayContaining([
    expect.objectContaining(pictures), expect.objectContaining(until),
  ]) })
})

test('a sales contract does not open in the editor of purchase contracts', async () => {
  contract = { ...stored, docType: 1 }
  const { doc } = edit('edit')
  await expect.poll(() => doc.failure).toBeTruthy()
  expect(doc.ready).toBe(false)
})

test.each([
  ['replace its products on request', [material], true, { serviceId: 9, quantity: 3, price: 1.5, amount: '4.50', tax: 0.52 }],
  ['are ignored if the user declines', [material], false, { serviceId: 4, detailId: 31 }],
  ['are ignored if they cannot be loaded', undefined, true, { serviceId: 4, detailId: 31 }],
])('the materials of a contract %s', async (_name, data, wanted, first) => {
  if (data) materials = { status: 200, data }
  vi.mocked(confirm).mockResolvedValueOnce(wanted)
  const { form } = await open('edit')
  expect(form.devo[0]).toMatchObject(first)
  expect(form.withLines).toBe(true)
  expect(Number(form.sevo[0].amount)).toBe(sum(form.devo.map(({ amount }) => amount)))
})

test('a purchase contract for a sales contract starts with its lines at purchase prices, and without a supplier', async () => {
  const doc = await open('copy', purchaseForSale)
  expect(doc.form.devo[0]).toMatchObject({ price: 40, amount: '80.00', tax: 4.53 })
  await doc.save()
  expect([sent.sellsOrderId, sent.devo[0].detailId]).toEqual([undefined, undefined])
  expect(sent.basic).toEqual(expect.arrayContaining([
    { name: 'sells_order_abstract', code: '采购钢板', value: '' }, { name: 'related_id', code: '', value: '' },
  ]))
})
