/*
 * Mounts the attribute editor with a stubbed `fetch` that answers with the field definitions,
 * presses the save button and checks the record handed to `onDone`. The definitions arrive
 * asynchronously, so both tests wait until a field name is visible before they go on.
 */
import { expect, test, vi } from 'vitest'
import { mount } from '@/shell/testing'
import AttributeEditor from './AttributeEditor.vue'

const save = (host: Element) =>
  [...host.querySelectorAll('button')].find(({ textContent }) => textContent === '保存')!.click()

test('saving a stored row keeps its ids and the fields that the editor hides', async () => {
  // With `chosenOnly`, the colour of type 0 is shown and the batch of type 10 is hidden.
  const [colour, batch] = [{ fieldId: 1, fieldName: '颜色', fieldType: 0 }, { fieldId: 2, fieldName: '批次', fieldType: 10 }]
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify({ status: 200, data: { pageInfo: [colour, batch] } })))
  const list = [{ ...colour, id: 71, valueId: 5, valueName: '红', value: '红' }, { ...batch, id: 72, value: 'B01' }]
  const record = { rowId: 9, quantity: 3, list, code: '红,B01' }
  const onDone = vi.fn()
  const { host } = await mount(AttributeEditor, { serviceId: 4, chosenOnly: true, record, onDone })
  await expect.poll(() => host.textContent).toContain('颜色')
  expect(host.textContent).not.toContain('批次')
  save(host)
  // The hidden batch must still be in the list with its id and value, or saving would lose it.
  expect(onDone).toHaveBeenCalledWith(expect.objectContaining({ ...record, list: [
    expect.objectContaining(list[0]), expect.objectContaining(list[1]),
  ] }))
})

test('a changed batch number is sent without the valueId of the previous one', async () => {
  const batch = { fieldId: 2, fieldName: '批次', fieldType: 10 }
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify({ status: 200, data: { pageInfo: [batch] } })))
  const list = [{ ...batch, id: 72, valueId: 5, valueName: 'B01', value: 'B01' }]
  const onDone = vi.fn()
  const { host } = await mount(AttributeEditor, {
    serviceId: 4, record: { rowId: 9, quantity: 3, list, listForm: list, code: 'B01' } as object, onDone,
  })
  await expect.poll(() => host.textContent).toContain('批次')
  const field = host.querySelector('textarea')!
  field.value = 'B02'
  // Setting `value` from a script fires no event, so the editor learns of the new text only
  // through this one.
  field.dispatchEvent(new Event('input'))
  save(host)
  const value = { ...batch, id: 72, valueName: 'B02', value: 'B02' }
  // `code` and `attriBuild` follow the new value, and neither `valueId` nor `listForm` may come
  // back with a value.
  expect(onDone).toHaveBeenCalledWith({ rowId: 9, quantity: 3, list: [value], code: 'B02', attriBuild: 'B02' })
})
