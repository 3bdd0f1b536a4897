/*
 * Checks that `readAddress` recovers what `addressOf` wrote, with values returned as text (7
 * becomes '7'), and which addresses match a path.
 */
import { expect, test } from 'vitest'
import { addressOf, readAddress } from './routeTable'

test.each([
  ['/settlementInfo/:id', { id: 7 }, '/settlementInfo/7', { id: '7' }],
  ['/settlementInfo/:id', { id: '50%/甲 #1?' }, undefined, { id: '50%/甲 #1?' }],
  ['/deliverInfo/:id/:dateStr?', { id: 7, dateStr: null }, '/deliverInfo/7', { id: '7' }],
  ['/', {}, '/', {}],
])('the address of %s with %j can be parsed again', (path, params, address, read) => {
  const made = addressOf(path, params)!
  if (address) expect(made).toBe(address)
  expect(readAddress(path, made)).toEqual(read)
})

test('there is no address if a required parameter is missing', () => expect(addressOf('/settlementInfo/:id', {})).toBeUndefined())

// An extra segment prevents a match, letter case and a trailing slash do not matter, and a
// malformed escape such as `100%` is kept as it is.
test.each([
  ['/settlementInfo', undefined],
  ['/settlementInfo/7/8', undefined],
  ['/SettlementInfo/7/', { id: '7' }],
  ['/settlementInfo/100%', { id: '100%' }],
])('the address %s has the parameters %j', (address, read) => expect(readAddress('/settlementInfo/:id', address)).toEqual(read))
