import { expect, test, vi } from 'vitest'
import { ask } from '@/shell/http'
import { newPayee, presetPayee } from './payee'

vi.mock('@/shell/http', async (original) => ({ ...(await original<object>()), ask: vi.fn() }))

test('another payee starts without account, and keeps none of a late answer for the former', async () => {
  let answer = (_accounts: object[]) => {}
  vi.mocked(ask).mockImplementationOnce(() => new Promise((resolve) => (answer = resolve as never)))
  const form = { payee: newPayee({ kind: 1, id: 5, name: '周宁' }) }
  const former = form.payee
  const preset = presetPayee(former)

  form.payee = newPayee({ kind: 2, id: 8, name: '宁波远航' })
  answer([{ id: 3, openingBank: '工商银行', bankAccount: '6222' }])
  await preset
  expect(former).toMatchObject({ relatedBankId: 3, relatedBankName: '工商银行', relatedBankAccount: '6222' })
  expect(form.payee).toMatchObject({ name: '宁波远航', relatedBankId: '', relatedBankName: '', relatedBankAccount: '' })
})
