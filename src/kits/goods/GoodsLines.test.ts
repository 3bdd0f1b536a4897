/*
 * Checks that tapping a line opens its editor only after its stored data has arrived, and not if
 * another layer was opened meanwhile.
 */
import { expect, test, vi } from 'vitest'
import { mount } from '@/shell/testing'
import { openLayerHere } from '@/shell/visits'
import { editGoods } from './edit'
import GoodsLines from './GoodsLines.vue'

vi.mock('./edit', () => ({ editGoods: vi.fn(async () => undefined) }))

/**
 * A timer fires after the pending promise callbacks, so their effects are visible by then.
 */
const settled = () => new Promise((done) => setTimeout(done))

test('a line opens once its attributes are loaded, unless the user opens another layer before that', async () => {
  const line = { id: 7, serviceId: 1, serviceName: '输送带', openAttri: 1, quantity: 3 }
  let respond = () => {}
  // Each call replaces respond, which lets the test decide when loading ends.
  const open = () => new Promise((resolve) => (respond = () => resolve(line)))
  const { host } = await mount(GoodsLines, {
    modelValue: [line], settings: { title: '明细', quantity: '数量' }, stored: { open, readAll: vi.fn() },
  })
  const tap = async (whilePending = () => {}) => {
    host.querySelector<HTMLElement>('article button')!.click()
    await settled()
    whilePending()
    respond()
    await settled()
  }
  await tap(() => openLayerHere(() => {})())
  expect(editGoods).not.toHaveBeenCalled()
  // The mock has no calls so far, so the one counted below belongs to this tap.
  await tap()
  expect(editGoods).toHaveBeenCalledOnce()
})
