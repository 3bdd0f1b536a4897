import { expect, test, vi } from 'vitest'
import { payables } from './api'
import { blankPayment, openPayment, paymentOnWire, writeOff, type ChosenPayable } from './payment'

const answers: Record<string, unknown> = {
  '/api/es/getPaymentAmount': 1000,
  '/api/es/ExpenditureRecordLeftMoney': 300.5,
  '/api/sysRelatedBank/list': [
    { relatedBankId: 7, relatedBankName: '一行', relatedBankAccount: '111' },
    { relatedBankId: 8, relatedBankName: '二行', relatedBankAccount: '222' },
  ],
}
let sent: object | undefined
vi.mock('@/shell/http', async (load) => ({
  ...(await load<object>()),
  call: async (path: string, body?: object) => {
    sent = body
    return { status: 200, message: '', data: answers[path] }
  },
  askRows: async (path: string) => answers[path],
}))

const payable = (fields: Partial<ChosenPayable> = {}): ChosenPayable => ({
  billCategory: 2, billId: 5, amount: 50, reciverType: 2, reciverId: 9, reciver: '甲公司', ...fields,
})
const open = async (...payables: ChosenPayable[]) => ({ ...blankPayment(), ...(await openPayment(payables)).data })

test('a report is paid with what is open by now, and advances are written off to the cent', async () => {
  const report = payable({ billCategory: 1, amount: 4000, isKhx: true })
  const form = await open(report)
  expect(paymentOnWire(form, [report])).toMatchObject({ oblAmount: 1000, hxAmount: 0, amount: 1000, methodId: '0' })
  writeOff(form, 300.5)
  expect(paymentOnWire(form, [report])).toMatchObject({ oblAmount: 1000, hxAmount: 300.5, amount: 699.5 })
  writeOff(form, 300.51)
  expect([form.writtenOff, form.paid]).toEqual([0, 1000])
})

test.each<[string, Partial<ChosenPayable>, unknown]>([
  ['the one that the document names', { id: 8 }, 8],
  ['under its other name', { relatedBankId: 8 }, 8],
  ['found by its number', { bankAccount: '222' }, 8],
  ['the usual one of a person', { reciverType: 1 }, 7],
  ['none that nobody named', {}, undefined],
])('the account of the payee: %s', async (_, fields, expected) => {
  const one = payable(fields)
  expect(paymentOnWire(await open(one), [one]).relatedBankId).toBe(expected)
})

test('several documents go to their own payees, and a refund counts without its sign', async () => {
  const several = [payable({ billCategory: 3, amount: '-100.1' }), payable({ billId: 6, amount: 50.2 })]
  const form = await open(...several)
  expect(form.total).toBe(150.3)
  const sent = paymentOnWire(form, several)
  expect(sent.paymentObjects).toEqual([{ billCategory: 3, billId: 5 }, { billCategory: 2, billId: 6 }])
  expect(sent.relatedBankId).toBe('')
  expect(sent).not.toHaveProperty('amount')
  expect((await open(several[0])).total).toBe(100.1)
})

test('whoever looks up a document to be paid names the filters of its list, too', async () => {
  await payables({ keyword: 'ZC1', page: 1, rows: 100 })
  expect(sent).toEqual({
    keyword: 'ZC1', page: 1, rows: 100, billDateSeq: 2,
    billCategory: '', projectId: '', sDate: '', eDate: '', samount: '', eamount: '',
  })
})
