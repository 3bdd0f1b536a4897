import { expect, test, vi } from 'vitest'
import { mount } from '@/shell/testing'
import AttributeEditor from './AttributeEditor.vue'

test('a stored row keeps its ids and what the editor does not show', async () => {
  const [colour, batch] = [{ fieldId: 1, fieldName: '颜色', fieldType: 0 }, { fieldId: 2, fieldName: '批次', fieldType: 10 }]
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify({ status: 200, data: { pageInfo: [colour, batch] } })))
  const list = [{ ...colour, id: 71, valueId: 5, valueName: '红', value: '红' }, { ...batch, id: 72, value: 'B01' }]
  const record = { rowId: 9, quantity: 3, list, code: '红,B01' }
  const onDone = vi.fn()
  const { host } = await mount(AttributeEditor, { serviceId: 4, chosenOnly: true, record, onDone })
  await expect.poll(() => host.textContent).toContain('颜色')
  expect(host.textContent).not.toContain('批次')
  ;[...host.querySelectorAll('button')].find(({ textContent }) => textContent === '保存')!.click()
  expect(onDone).toHaveBeenCalledWith(expect.objectContaining({ ...record, list: [
    expect.objectContaining(list[0]), expect.objectContaining(list[1]),
  ] }))
})
