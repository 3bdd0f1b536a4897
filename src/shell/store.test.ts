/*
 * Checks what survives a reset or a late slice, and how taskQueue orders, extends and aborts a
 * run. The queue is shared by the whole module, so its cases await exec and leave it empty.
 */
import { expect, test } from 'vitest'
import { defineSlice, presetFields } from './store'
import { taskQueue } from './taskQueue'

test('a reset empties its slice, then lays the kept fields over the store', () => {
  const other = defineSlice(() => ({ otherNote: '' }), { OtherNote: 'otherNote' })
  const form = defineSlice(
    () => ({ formAmount: 0, formLines: [] as number[] }),
    { FormAmount: 'formAmount', FormLines: ['formLines', 'lines'] },
    'FormReset',
  )
  form.FormAmount({ formAmount: 7 })
  form.FormLines({ lines: [1] })
  form.FormReset({ keep: { formAmount: 5, otherNote: '留下' } })
  expect(form.state).toMatchObject({ formAmount: 5, formLines: [] })
  expect(other.state.otherNote).toBe('留下')
})

test('what sign-in preset survives the loading of its slice', () => {
  presetFields({ latePayee: { id: 3 } })
  expect(defineSlice(() => ({ latePayee: {} }), {}).state.latePayee).toEqual({ id: 3 })
})

test('queued tasks run one after another, those pushed meanwhile too', async () => {
  const done: string[] = []
  taskQueue.push(
    async () => {
      await Promise.resolve()
      done.push('a')
      // Lands in a new array while the first batch is running, so it is taken in the next pass,
      // after b.
      taskQueue.push(() => done.push('c'))
    },
    () => done.push('b'),
  )
  // The first call sets the promise before any task starts, and the second call returns the same
  // one.
  expect(taskQueue.exec()).toBe(taskQueue.exec())
  await taskQueue.exec()
  expect(done).toEqual(['a', 'b', 'c'])
})

test('a failing task drops the rest and leaves the queue usable', async () => {
  const done: string[] = []
  taskQueue.push(() => Promise.reject(new Error('x')), () => done.push('never'))
  await expect(taskQueue.exec()).rejects.toThrow('x')
  taskQueue.push(() => done.push('later'))
  await taskQueue.exec()
  expect(done).toEqual(['later'])
})
