/*
 * Runs the presetting of a payee's accounts against a replaced `askRows`, once with immediate
 * answers and once with an answer held back until another payee has been chosen.
 */
import { expect, test, vi } from 'vitest'
import { askRows } from '@/shell/http'
import { newPayee, presetPayee } from './payee'

vi.mock('@/shell/http', async (original) => ({ ...(await original<object>()), askRows: vi.fn() }))

test('a sub-account known only by its id gets its own name, not that of the first one', async () => {
  const accounts = [{ subId: 3, subName: '缺省' }, { subId: 4, subName: '二号' }]
  vi.mocked(askRows).mockImplementation((path) => Promise.resolve(path === '/api/om/omSub' ? accounts : []) as never)
  // The id is the text '4' while the list holds the number 4. The match must bridge that, and the
  // payee then takes over the number.
  const payee = Object.assign(newPayee({ kind: 2, id: 8, name: '宁波远航' }), { subId: '4' })
  await presetPayee(payee)
  expect(payee).toMatchObject({ subId: 4, subName: '二号' })
})

test('a new payee starts without account and ignores a late answer for the previous one', async () => {
  let answer = (_accounts: object[]) => {}
  // Keeps the request pending until `answer` is called. One held answer is enough, since a payee
  // of kind 1 asks for no sub-accounts.
  vi.mocked(askRows).mockImplementationOnce(() => new Promise((resolve) => (answer = resolve as never)))
  const form = { payee: newPayee({ kind: 1, id: 5, name: '周宁' }) }
  const previous = form.payee
  const preset = presetPayee(previous)

  form.payee = newPayee({ kind: 2, id: 8, name: '宁波远航' })
  answer([{ id: 3, openingBank: '工商银行', bankAccount: '6222' }])
  await preset
  expect(previous).toMatchObject({ relatedBankId: 3, relatedBankName: '工商银行', relatedBankAccount: '6222' })
  expect(form.payee).toMatchObject({ name: '宁波远航', relatedBankId: '', relatedBankName: '', relatedBankAccount: '' })
})
