/*
 * Runs payments from the chosen documents to the request, with the HTTP layer replaced by fixed
 * answers. Most tests open a draft with openPayment, may change it with writeOff, and check what
 * paymentOnWire makes of it. The last one checks the search for payables through the recorded
 * request body.
 */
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
// Vitest moves this call above the imports, so answers and sent may be used inside the functions
// but not while the factory itself runs.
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
/**
 * For several documents openPayment returns just the total, so the blank draft supplies the other
 * fields.
 */
const open = async (...payables: ChosenPayable[]) => ({ ...blankPayment(), ...(await openPayment(payables)).data })

// The 4000 from the list is ignored for a report, as the server says 1000 is due. Writing off
// exactly the 300.5 of advances is allowed and leaves 699.5 to pay; 300.51 resets the write-off to
// 0 and the payment to 1000.
test('a payment covers the current open amount of a report, and a write-off cannot exceed the advances', async () => {
  const report = payable({ billCategory: 1, amount: 4000, isKhx: true })
  const form = await open(report)
  expect(paymentOnWire(form, [report])).toMatchObject({ oblAmount: 1000, hxAmount: 0, amount: 1000, methodId: '0' })
  writeOff(form, 300.5)
  expect(paymentOnWire(form, [report])).toMatchObject({ oblAmount: 1000, hxAmount: 300.5, amount: 699.5 })
  writeOff(form, 300.51)
  expect([form.writtenOff, form.paid]).toEqual([0, 1000])
})

// The cases follow the order of the lookup: id, relatedBankId, then account number. The first
// account is the fallback just for an employee without a given number.
test.each<[string, Partial<ChosenPayable>, unknown]>([
  ['is the one in the document', { id: 8 }, 8],
  ['can be in another field of the document', { relatedBankId: 8 }, 8],
  ['is found by its number', { bankAccount: '222' }, 8],
  ['is by default the first one of an employee', { reciverType: 1 }, 7],
  ['has no default for partners', {}, undefined],
])('the account of the payee %s', async (_, fields, expected) => {
  const one = payable(fields)
  expect(paymentOnWire(await open(one), [one]).relatedBankId).toBe(expected)
})

// The refund of -100.1 counts as 100.1, so the total is 100.1 + 50.2 = 150.3. The amount fields
// are sent just for a single document that allows write-offs.
test('a payment of several documents has no common account, and counts refunds as positive amounts', async () => {
  const several = [payable({ billCategory: 3, amount: '-100.1' }), payable({ billId: 6, amount: 50.2 })]
  const form = await open(...several)
  expect(form.total).toBe(150.3)
  const sent = paymentOnWire(form, several)
  expect(sent.paymentObjects).toEqual([{ billCategory: 3, billId: 5 }, { billCategory: 2, billId: 6 }])
  expect(sent.relatedBankId).toBe('')
  expect(sent).not.toHaveProperty('amount')
  expect((await open(several[0])).total).toBe(100.1)
})

test('searching for documents to pay sends all filters, including empty ones', async () => {
  await payables({ keyword: 'ZC1', page: 1, rows: 100 })
  // The query is spread after the defaults in payables, so a filter that the caller sets replaces
  // the empty one.
  expect(sent).toEqual({
    keyword: 'ZC1', page: 1, rows: 100, billDateSeq: 2,
    billCategory: '', projectId: '', sDate: '', eDate: '', samount: '', eamount: '',
  })
})
