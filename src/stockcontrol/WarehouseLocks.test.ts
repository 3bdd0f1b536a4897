import { expect, test, vi } from 'vitest'
import { h, provide } from 'vue'
import { mount, tapRow } from '@/shell/testing'
import { placeKey, visitKey, type Visit } from '@/shell/visits'
import WarehouseLocks from './WarehouseLocks.vue'

test('a warehouse that has been locked meanwhile is not unlocked by whoever wants to lock it', async () => {
  let lockedStatus = 0
  let turned = 0
  vi.stubGlobal('fetch', async (path: string) => {
    if (path.includes('/add')) {
      turned++
      lockedStatus = 1 - lockedStatus
    }
    return new Response(JSON.stringify({ status: 200, message: '操作成功', data: { list: [{ id: 1, name: '原料仓', lockedStatus }] } }))
  })
  const visit = { id: 1, title: '', params: {} } as Visit
  const { host } = await mount({
    setup() {
      provide(visitKey, visit)
      provide(placeKey, visit)
      return () => h(WarehouseLocks)
    },
  }, {})
  const button = () => host.querySelector<HTMLElement>('.doc-card footer button')
  await expect.poll(() => button()?.textContent?.trim()).toBe('锁定')
  lockedStatus = 1
  await tapRow(button())
  await expect.poll(() => button()?.textContent?.trim()).toBe('解锁')
  expect(turned).toBe(0)
  await expect.poll(() => button()?.getAttribute('aria-disabled')).toBe(null)
  await tapRow(button())
  await expect.poll(() => turned).toBe(1)
})
