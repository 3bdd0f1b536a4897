/*
 * Mounts the work fields with two persons responsible, confirms the procedure kind picker without
 * choosing another kind, and checks that both persons stay.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import { reactive } from 'vue'
import { mount } from '@/shell/testing'
import { IN_HOUSE } from './records'
import WorkFields from './WorkFields.vue'

test('confirming an unchanged procedure kind keeps the persons responsible', async () => {
  setActivePinia(createPinia())
  const modelValue = reactive({
    proceType: IN_HOUSE, principalType: IN_HOUSE, responseIdList: [7, 8], principalName: '袁志强,邓小满', deptId: 1, deptName: '一班',
  })
  const { host } = await mount(WorkFields, { modelValue })
  host.querySelector<HTMLElement>('.van-cell')!.click()
  const confirm = () => document.querySelector<HTMLElement>('.van-picker__confirm')
  await expect.poll(confirm).toBeTruthy()
  confirm()!.click()
  // Lets pending handlers and Vue updates run first; without this wait, the check could pass
  // before a late reset of the persons.
  await new Promise((settled) => setTimeout(settled))
  expect(modelValue).toMatchObject({ responseIdList: [7, 8], principalName: '袁志强,邓小满' })
})
