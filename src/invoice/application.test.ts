/*
 * Checks how an invoice application turns into form data and back into a request body, with no
 * component mounted and no server called. New contracts go through `shareOf` into a draft and from
 * there to `bodyOf`, while stored applications enter through `draftOf`. The required fields of
 * both steps are judged separately. The small helpers supply a valid base, so a case states just
 * the fields it is about.
 */
import { expect, test } from 'vitest'
import { bodyOf, draftOf, neededFor, neededForDelivery, newDraft, shareOf, type Draft } from './application'
import { BY_AMOUNT, BY_CONTRACT, WAITING, type Application, type OpenContract } from './records'

/**
 * The open amount is 10,000 - 4,000 = 6,000, which `shareOf` uses both as maximum and as default;
 * `amount` plays no part in it.
 */
const contract = (fields: Partial<OpenContract> = {}): OpenContract => ({
  sellsOrderId: 7, sellsOrderNo: 'XS7', sellsOrderAbstract: '', rsAmount: 10_000, invoiceAmount: 4_000, amount: 20_000,
  orderType: 3, categoryName: '产品销售', omSellsOrderDeatils: [{ taxRate: 0.13 }], ...fields,
})
/**
 * Empty texts, 0 and false count as missing. An object without entries is complete, which is the
 * result for delivery in person.
 */
const isComplete = (needs: object) => Object.values(needs).every(Boolean)
const draft = (fields: Partial<Draft>): Draft => ({
  ...newDraft(BY_CONTRACT), invoiceType: 3, relatedId: 1, email: 'a@b.c', ...fields,
})

test('applications by contract send total and tax of the shares, and no postal address for electronic invoices', () => {
  const shares = [shareOf(contract()), { ...shareOf(contract({ sellsOrderId: 8 })), currentInvoice: 5_300 }]
  const body = bodyOf(draft({ shares, contactName: '严俊' }), true)
  // The total is 6,000 + 5,300 = 11,300. It includes the tax, so the net amount is 11,300 / 1.13 =
  // 10,000 and the tax 1,300.
  expect(body).toMatchObject({
    invoiceBase: '1', invoiceMoney: 11_300, rate: 0.13, tax: '1300.00', type: 2, expressFlag: 1, contactName: '', email: 'a@b.c',
    tia: [{ rate: 0.13, sellsOrderId: 7, currentInvoice: 6_000, content: 3, sellsOrderNo: 'XS7' }, { currentInvoice: 5_300 }],
  })
  expect(body).not.toHaveProperty('untaxMoney')
  // Without contract lines the rate falls back to 0, so net and total are equal.
  const untaxed = [shareOf(contract({ omSellsOrderDeatils: [] }))]
  expect(bodyOf(draft({ shares: untaxed }), false)).toMatchObject({ rate: 0, tax: '0.00', type: 1 })
})

test('applications by amount send no lines and no tax', () => {
  // Type 1 is a paper invoice, so the contact is kept and the e-mail address of the base draft is
  // dropped.
  const body = bodyOf(draft({ invoiceBase: BY_AMOUNT, amount: 500, invoiceType: 1, contactName: '严俊', inPerson: true }), false)
  expect(body).toMatchObject({
    invoiceBase: '2', invoiceMoney: 500, amount: 500, tia: null, rate: null, tax: null, untaxMoney: null, expressFlag: 2,
    contactName: '严俊', email: '',
  })
})

const buyer = { nsrsbh: '1', rbankName: '2', rbankAccount: '3', rlocation: '4', rphone: '5' }
test.each<[string, boolean, Partial<Draft>]>([
  ['with the maximum amount', true, { amount: 5_000 }],
  ['with a cent more than the maximum', false, { amount: 5_000.01 }],
  ['without an amount', false, { amount: '' }],
  ['without a type', false, { amount: 1, invoiceType: '' }],
  ['for a special invoice without a bank', false, { amount: 1, invoiceType: 4, ...buyer, rbankName: '' }],
  ['for a special invoice with all details', true, { amount: 1, invoiceType: 4, ...buyer }],
  ['with 0 for a contract', false, { invoiceBase: BY_CONTRACT, shares: [{ ...shareOf(contract()), currentInvoice: 0 }] }],
])('an application %s is complete: %s', (_case, complete, fields) => {
  // The 5,000 limits applications by amount only; the row for a contract fails because a share
  // must be above 0.
  expect(isComplete(neededFor(draft({ invoiceBase: BY_AMOUNT, ...fields }), 5_000))).toBe(complete)
})

test('paper invoices need an address unless they are handed over in person, electronic ones an e-mail address', () => {
  const to = (fields: Partial<Draft>) => isComplete(neededForDelivery(draft({ email: '', ...fields })))
  expect([to({ invoiceType: 1 }), to({ invoiceType: 1, inPerson: true }), to({ inPerson: true })]).toEqual([false, true, false])
})

test('an application that awaits approval can use its own amounts again, and saving it unchanged keeps its fields', () => {
  const stored = {
    invoiceId: 5, status: WAITING, invoiceType: 1, invoiceBase: BY_CONTRACT, expressFlag: '2', relatedId: 1, orelatedName: '甲',
    orelatedBankName: '工行', invoiceMoney: 300, rate: 0.06, location: '收件地址', orelatedLocation: '注册地址',
    tia: [{ sellsOrderId: 7, currentInvoice: 300, content: '技术服务', amount: 1_000, invoiceAmount: 900 }],
  } as Application
  // The contract has 1,000 - 900 = 100 left. While the application waits, its own 300 are added
  // back, which gives 400; in status 12 they are not.
  expect(draftOf(stored).shares[0]).toMatchObject({ most: 400, currentInvoice: 300 })
  expect(draftOf({ ...stored, status: 12 }).shares[0].most).toBe(100)
  // The two addresses must not be swapped: `location` belongs to the recipient, `orelatedLocation`
  // to the buyer.
  expect(bodyOf(draftOf(stored), true)).toMatchObject({
    invoiceId: 5, expressFlag: 2, rbankName: '工行', rlocation: '注册地址', contactAddress: '收件地址',
    tia: [{ content: '技术服务', rate: 0.06, currentInvoice: 300 }],
  })
})
