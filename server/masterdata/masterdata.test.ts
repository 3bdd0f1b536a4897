import { expect, test } from 'vitest'
import { companyOf } from '../core/people'
import { refuse } from '../core/refusal'
import { allOrNothing } from '../core/undo'
import { signIn } from '../testing'
import { averagePrice, lotsAt, moveStock, onHand, partners, products, stockValue, warehouses, type Move } from './index'

test('a partner is saved whole, known by one name only, and stays as long as a record refers to it', async () => {
  const ask = await signIn('13800000001')
  const company = companyOf(ask.user.orgId)!
  const banks = [{ relatedBankName: '宁波银行', relatedBankAccount: '6222 0001', defalutAccount: 1, status: 1 }]
  const body = { relatedName: '测试轴承厂', relatedType: 3, relatedBanks: banks }
  const { data: saved } = await ask('/api/sys/addrc', body)
  expect(saved.rcSub).toMatchObject([{ subName: '缺省' }])

  expect((await ask('/api/sys/addrc', body)).message).toContain('已存在')
  const accounts = { type: 2, relatedId: saved.relatedId, status: 1 }
  const { data: [bank] } = await ask('/api/sysRelatedBank/list', accounts)
  expect(bank).toMatchObject({ defaultAccount: 1, relatedBankAccount: '6222 0001' })
  await ask('/api/sys/cgrc', { ...body, relatedId: saved.relatedId, relatedBanks: [{ ...bank, status: 0 }] })
  expect((await ask('/api/sysRelatedBank/list', accounts)).data).toEqual([])

  const removal = { sourceTable: 'sys_related_company_all', value: saved.relatedId }
  const other = partners.of(company)[0]!
  other.rcCoco = [{ cocompanyName: '测试轴承厂', content: '', relatedId: saved.relatedId } as never]
  expect((await ask('/api/sys/delData', removal)).message).toContain('使用')
  other.rcCoco = []
  expect((await ask('/api/sys/delData', removal)).status).toBe(200)
  expect(partners.find(company, saved.relatedId)).toBeUndefined()
})

test('stock moves by lots, at its average price, for all lines or for none', async () => {
  const ask = await signIn('13800000001')
  const company = companyOf(ask.user.orgId)!
  const [{ id: whId }, { id: elsewhere }] = warehouses.of(company)
  const named = (name: string) => products.of(company).find(({ serviceName }) => serviceName === name)!.serviceId
  const [grease, box] = [named('锂基润滑脂'), named('出口免熏蒸木箱')]
  const origin = { type: 3, documentId: 1, documentNo: 'CK1' }
  const move = (...moves: Move[]) => moveStock(company, origin, moves)
  const at = { serviceId: grease, whId }
  const lots = lotsAt(company, at)
  const before = lots.map(({ quantity }) => quantity)
  const boxes = onHand(company, { serviceId: box })

  expect(() => move({ serviceId: box, whId, quantity: -1 }, { ...at, quantity: -7 })).toThrow('还缺 1 桶')
  expect(() => move({ ...at, whId: elsewhere, quantity: -1 })).toThrow('库存不足')
  expect(onHand(company, { serviceId: box })).toBe(boxes)

  // Without a named lot the oldest goes first.
  move({ ...at, quantity: -3 })
  expect(lots.map(({ quantity }) => quantity)).toEqual([before[0]! - 2, before[1]! - 1, before[2]])
  const list = lots[2]!.values
  move({ ...at, quantity: -0.5, attributeList: [{ quantity: 0.5, list }] })
  expect(lots[2]!.quantity).toBe(before[2]! - 0.5)

  const late = () => {
    move({ ...at, quantity: -0.5 })
    refuse('超出预算')
  }
  expect(() => allOrNothing(late)).toThrow('超出预算')
  expect([onHand(company, at), stockValue(company, grease)]).toEqual([2.5, 2.5 * 320])

  move({ ...at, quantity: 2.5, price: 520 })
  expect(averagePrice(company, grease)).toBe((2.5 * 320 + 2.5 * 520) / 5)
})
