import { expect, test } from 'vitest'
import { withStored } from './storedRow'

test('a colleague’s change of another field stays, also where the list was read before it', async () => {
  const then = { id: 1, name: '原料仓', mobile: '1', manager: '甲' }
  const list = [{ ...then, mobile: '2', manager: '乙' }]
  const read = async () => ({ status: 200, message: '', data: { list, isLastPage: true } })
  expect(await withStored({ ...then, manager: '丙' }, then, read)).toEqual({ id: 1, name: '原料仓', mobile: '2', manager: '丙' })
  expect(await withStored({ name: '新仓' }, undefined, read)).toEqual({ name: '新仓' })
})
