/*
 * Checks the tax calculation, the fields that are sent and the completeness of an incoming
 * invoice. The last two depend on both the invoice type and the rules of the document it belongs
 * to, so the same invoice is tried with several rule sets.
 */
import { expect, test } from 'vitest'
import { NONE, ORDINARY, SPECIAL, TRANSPORT } from './records'
import { finished, invoiceRules, isComplete, newInvoice, taxOf, type InvoiceDraft } from './rules'

const { line, advance, record } = invoiceRules
/**
 * `fields` is spread last, so a case can blank or replace any default.
 */
const typed = (fields: InvoiceDraft = {}) => ({
  ...newInvoice(113), rate: 0.13, tax: '13.00', invoiceCode: '1', invoceNumber: '2', ...fields,
})

// The amount includes the tax: 100 at 0.13 gives 100 / 1.13 × 0.13 = 11.504, so '11.50'.
test.each([[113, 0.13, '13.00'], [100, 0.13, '11.50'], [100, 0.06, '5.66'], [100, 0, '0.00']])(
  'the tax included in %d at a rate of %d is %s', (invoiceMoney, rate, tax) => expect(taxOf({ invoiceMoney, rate })).toBe(tax))

test('the fields that are sent depend on the type of the invoice and on its document', () => {
  expect(finished(typed({ invoiceType: NONE }), line)).toEqual({ invoiceType: NONE })
  expect(finished(typed({ invoiceType: ORDINARY }), line)).toMatchObject({ rate: '', tax: '' })
  expect(finished(typed({ invoiceType: TRANSPORT }), line)).toMatchObject({ rate: 0.13, tax: '13.00' })
  expect(finished(typed({ invoiceType: TRANSPORT }), advance)).toMatchObject({ rate: '', tax: '' })
  const day = { invoiceDate: '2027-01-05' }
  // The expected value is local midnight converted to UTC, so it holds in every time zone; months
  // count from 0.
  expect(finished(typed(day), line).invoiceDate).toBe(new Date(2027, 0, 5).toISOString())
  expect(finished(typed(day), record)).toMatchObject({ invoiceDate: '2027-01-05 00:00:00', relatedId: '', itype: '' })
})

test('an unchanged stored invoice is sent as it was stored', () => {
  // The tax calculated from 100 at 0.17 would be 14.53, so the stored 14.50 shows that nothing is
  // recalculated.
  const stored = { invoiceType: 21, invoiceDate: '2026-05-01', invoiceMoney: 100, rate: 0.17, tax: '14.50', fjList: [] }
  expect(finished({ ...stored }, line, stored)).toEqual(stored)
})

// An empty partner name is accepted for "line" but not for "purchase", and "record" accepts an
// empty code but no amount of 0.
test.each([
  ['line', { relatedName: '' }, true], ['purchase', { relatedName: '' }, false], ['advance', { relatedName: '甲' }, true],
  ['record', { relatedName: '甲', invoiceCode: '' }, true], ['record', { relatedName: '甲', invoiceMoney: 0 }, false],
  ['advance', { invoiceType: NONE }, true],
] as const)('by the rules for "%s", an invoice with %o is complete: %s', (place, fields, complete) =>
  expect(isComplete(typed({ invoiceType: SPECIAL, ...fields }), invoiceRules[place])).toBe(complete))
