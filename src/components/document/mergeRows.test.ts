/*
 * Checks a three-way merge of lists through rows written as short strings: each string is parsed,
 * the rows are merged, and the result is turned back into a string, so the order of rows counts
 * too. Full objects take over where single fields matter.
 */
import { expect, test } from 'vitest'
import { mergeRows, type Row } from './mergeRows'

/** "1工行*" is a row with the id 1 and the name 工行 that is marked as default. */
const rows = (text: string): Row[] =>
  text.split(' ').filter(Boolean).map((row) => {
    const [, id, name, mark] = /(\d*)([^*]*)(\*?)/.exec(row)!
    // Without digits `id` is '', which spreads to nothing: "乙" gets no `bankId` key at all and can
    // be matched only by its values.
    return { ...(id && { bankId: Number(id) }), name, defalut: mark ? 1 : 0 }
  })
const textOf = (list: Row[]) => list.map(({ bankId = '', name, defalut }) => `${bankId}${name}${defalut ? '*' : ''}`).join(' ')

// The columns are base, mine, stored and result, while `mergeRows` takes mine first. Without ids a
// renamed row counts as one removed and one added: 乙 goes, the colleague's 丁 stays, and 丙 is
// appended last.
test.each([
  ['both add a row', '1甲', '1甲 乙', '1甲 3丙', '1甲 3丙 乙'],
  ['each changes another row', '1甲 2乙', '1甲 2乙乙', '1甲甲 2乙', '1甲甲 2乙乙'],
  ['both change the same row', '1甲', '1丁', '1戊', '1丁'],
  ['each removes a row', '1甲 2乙 3丙', '1甲 2乙', '2乙 3丙', '2乙'],
  ['one removes a row that the other changes', '1甲 2乙', '1甲甲', '2乙乙', ''],
  ['the server has assigned new ids', '1甲 2乙', '1甲 2乙 丙', '5甲 6乙', '5甲 6乙 丙'],
  ['rows without ids', '甲 乙', '甲 丙', '甲 乙 丁', '甲 丁 丙'],
  ['an added row was saved, but the answer was lost', '1甲', '1甲 乙', '1甲 2乙', '1甲 2乙'],
  ['the user chooses the default', '1甲* 2乙 3丙', '1甲 2乙* 3丙', '1甲甲 2乙 3丙*', '1甲甲 2乙* 3丙'],
  ['a colleague chooses the default', '1甲* 2乙', '1甲甲* 2乙', '1甲 2乙*', '1甲甲 2乙*'],
])('merging: %s', (_case, base, mine, stored, result) => {
  expect(textOf(mergeRows(rows(mine), rows(base), rows(stored)))).toBe(result)
})

test('merging: each changes another field of the same row', () => {
  const bank = { bankId: 1, name: '工行', account: '6222', note: undefined }
  const mine = { ...bank, name: '工行宁波分行', note: '' }
  const stored = { ...bank, account: '6223', note: '已核对' }
  // `note` went from undefined to '', which `differ` treats as no change, so the stored 已核对
  // survives.
  expect(mergeRows([mine], [bank], [stored])).toEqual([{ ...stored, name: '工行宁波分行' }])
})

test('merging: the server has removed a space from an added row', () => {
  expect(mergeRows([{ name: '工行 ' }], [], [{ bankId: 1, name: '工行' }])).toEqual([{ bankId: 1, name: '工行' }])
})

test('merging: a field that the user has emptied stays empty, also if a draft on the phone has dropped it', () => {
  const line = { recordId: 1, price: 100, quantity: 3, amount: 300 }
  const mine = { recordId: 1, price: 100, amount: 100 }
  // `changedFields` also goes through the keys of the base, so the missing `quantity` overwrites
  // the stored 3 with undefined, which `toEqual` treats like an absent key.
  expect(mergeRows([mine], [line], [line])).toEqual([mine])
})
