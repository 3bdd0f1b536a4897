/*
 * Mounts the list of warehouse locks against a stubbed fetch and checks that a tap on an outdated
 * button does not undo a colleague's lock. The stub keeps the server's state in variables that the
 * test also sets and reads.
 */
import { expect, test, vi } from 'vitest'
import { h, provide } from 'vue'
import { mount, tapRow } from '@/shell/testing'
import { placeKey, visitKey, type Visit } from '@/shell/visits'
import WarehouseLocks from './WarehouseLocks.vue'

test('locking a warehouse that a colleague has just locked does not unlock it', async () => {
  let lockedStatus = 0
  let toggles = 0
  vi.stubGlobal('fetch', async (path: string) => {
    if (path.includes('/add')) {
      toggles++
      // The request flips the state instead of setting it: sent while the status is 1, it gives 1
      // - 1 = 0 and unlocks.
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
  expect(toggles).toBe(0)
  await expect.poll(() => button()?.getAttribute('aria-disabled')).toBe(null)
  await tapRow(button())
  await expect.poll(() => toggles).toBe(1)
})
