/*
 * Checks the merge of a user's row with the stored one, using fake list answers in place of the
 * server.
 */
import { expect, test } from 'vitest'
import { withStored } from './storedRow'

test('saving a row keeps changes that colleagues have made to other fields since the list was loaded', async () => {
  const loaded = { id: 1, name: '原料仓', mobile: '1', manager: '甲' }
  // Colleagues changed both fields, but the user changed only `manager`: the user's 丙 wins over 乙,
  // while `mobile` takes the stored 2.
  const list = [{ ...loaded, mobile: '2', manager: '乙' }]
  const read = async () => ({ status: 200, message: '', data: { list, isLastPage: true } })
  expect(await withStored({ ...loaded, manager: '丙' }, loaded, read)).toEqual({ id: 1, name: '原料仓', mobile: '2', manager: '丙' })
  expect(await withStored({ name: '新仓' }, undefined, read)).toEqual({ name: '新仓' })
})

test('a value that the user restores after a lost answer replaces the saved one', async () => {
  const loaded = { id: 1, name: '原料仓', mobile: '1' }
  const sent = { ...loaded, name: '成品仓' }
  const read = async () => ({ status: 200, message: '', data: { list: [{ ...sent, mobile: '2' }], isLastPage: true } })
  // Compared with `loaded` alone, the name looks untouched and 成品仓 would stay. `sent` reveals that
  // the user has changed it back.
  expect(await withStored(loaded, loaded, read, sent)).toEqual({ ...loaded, mobile: '2' })
})
