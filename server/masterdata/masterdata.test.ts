/*
 * Tests saving, disabling and deleting partners and their accounts, and changing products, with
 * requests of a signed-in demo user. The tests act on the same company, so the partner tests use
 * names of their own. To simulate a record that refers to a partner or account, they write an
 * `rcCoco` entry directly into another partner and empty it afterwards.
 */
import { expect, test } from 'vitest'
import { companyOf } from '../core/people'
import { signIn } from '../testing'
import { PARTNER, partners, partyBank, products } from './index'

test('a partner is saved with its accounts, has a unique name, and cannot be deleted while a record refers to it', async () => {
  const ask = await signIn('13800000001')
  const company = companyOf(ask.user.orgId)!
  const banks = [{ relatedBankName: '宁波银行', relatedBankAccount: '6222 0001', defaultAccount: 0, status: 1 }]
  const body = { relatedName: '测试轴承厂', relatedType: 3, relatedBanks: banks }
  const { data: saved } = await ask('/api/sys/addrc', body)
  expect(saved.rcSub).toMatchObject([{ subName: '缺省' }])

  // The second request has no `relatedId`, so it counts as a new partner with a name already
  // taken.
  expect((await ask('/api/sys/addrc', body)).message).toContain('已存在')
  const accounts = { type: 2, relatedId: saved.relatedId, status: 1 }
  const { data: [bank] } = await ask('/api/sysRelatedBank/list', accounts)
  // A single account is the default, even if it is not marked.
  expect(bank).toMatchObject({ defaultAccount: 1, relatedBankAccount: '6222 0001' })
  // The account is disabled but still stored; the list is empty because `accounts` asks for status
  // 1.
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

test('a partner is paid to a valid account, and accounts used by documents can be disabled but not deleted', async () => {
  const ask = await signIn('13800000001')
  const company = companyOf(ask.user.orgId)!
  const bank = (relatedBankName: string, defaultAccount = 0) =>
    ({ relatedBankName, relatedBankAccount: '6222 0001', defaultAccount, status: 1 })
  const body = { relatedName: '测试弹簧厂', relatedType: 3 }
  const { data: { relatedId } } = await ask('/api/sys/addrc', { ...body, relatedBanks: [bank('工商银行', 1), bank('农业银行')] })
  const stored = async () => (await ask('/api/sysRelatedBank/list', { type: 2, relatedId })).data
  const save = (relatedBanks: object[]) => ask('/api/sys/cgrc', { ...body, relatedId, relatedBanks })
  const [usual, other] = await stored()
  partners.of(company)[0]!.rcCoco = [{ cocompanyName: '', content: '', relatedBankId: usual.relatedBankId } as never]
  // `usual` is missing from the rows, which means deletion. It is refused before any row is
  // written, so `other` keeps its former bank name, as the next line checks.
  expect((await save([{ ...other, relatedBankName: '建设银行' }])).message).toContain('可设为失效')
  expect(await stored()).toEqual([usual, other])
  // `usual` still carries the default mark but is no longer valid, so saving passes the mark to
  // `other`, and payments go there.
  expect((await save([{ ...usual, status: 0 }, other])).status).toBe(200)
  expect(partyBank(company, PARTNER, relatedId).bankName).toBe('农业银行')
  partners.of(company)[0]!.rcCoco = []
})

test('goods that a record refers to cannot become a service, and requests without `stock` keep the kind', async () => {
  const ask = await signIn('13800000001')
  const product = products.of(companyOf(ask.user.orgId)!).find(({ stock }) => stock)!
  const save = (stock: unknown) => ask('/api/sys/updatesysService', { ...product, stock })
  expect((await save(0)).message).toContain('不能改为服务')
  // `Number` turns both null and an empty string into 0, so a plain conversion would read them as
  // a change to a service.
  for (const stock of [null, '']) expect((await save(stock)).data).toMatchObject({ stock: product.stock })
})
