/*
 * Reports one of two months on the mounted screen, then checks the request and the quantities
 * still shown. A stubbed `fetch` answers every request with the same two records and keeps the
 * bodies of updates in `sent`. The polls wait for the screen to catch up before the next step.
 */
import { expect, test, vi } from 'vitest'
import { h, provide } from 'vue'
import { mount, tapRow } from '@/shell/testing'
import { placeKey, visitKey, type Visit } from '@/shell/visits'
import ReportMonths from './ReportMonths.vue'

test('reporting a month keeps its stored amount if unchanged, and keeps the quantity entered for another month', async () => {
  sessionStorage.userpermissions = '["data:deliver:money:view"]'
  // 1 of 4 units would be 50 of the 200 in proportion. The stored 70 differs on purpose: if the
  // amount were recalculated, the request would not contain 70.
  const months = [1, 2].map((recordId) => ({
    recordId, deliverId: recordId, relatedName: `客户${recordId}`, recordUnit: 1, recordUndeliverUnit: 3, recordAmount: 70,
    recordUndeliverAmount: 130,
  }))
  const sent: object[] = []
  vi.stubGlobal('fetch', async (path: string, { body }: { body: string }) => {
    if (path.includes('updateRsDeliverRecord')) sent.push(JSON.parse(body))
    return new Response(JSON.stringify({ status: 200, message: '', data: { list: months, isLastPage: true } }))
  })
  const visit = { id: 1, title: '', params: {} } as Visit
  const screen = {
    setup() {
      provide(visitKey, visit)
      provide(placeKey, visit)
      return () => h(ReportMonths)
    },
  }
  const { host } = await mount(screen, {})
  const quantities = () => [...host.querySelectorAll('.stepper')].map(({ textContent }) => textContent?.trim())
  await expect.poll(() => quantities()).toEqual(['1', '1'])
  await tapRow(host.querySelectorAll<HTMLElement>('[aria-label=提报量增加]')[1])
  await tapRow(host.querySelector<HTMLElement>('.ticked'))
  const button = () => [...host.querySelectorAll('button')].find(({ textContent }) => textContent?.trim() === '提报')!
  await expect.poll(() => button().disabled).toBe(false)
  button().click()
  // The arrays must also have the same length, so this fails if month 2 is sent too.
  await expect.poll(() => sent).toMatchObject([{ recordId: 1, recordUnit: 1, recordAmount: 70 }])
  await expect.poll(() => button().disabled).toBe(true)
  // The stub still returns 1 for month 2, so the 2 can only come from the tap.
  expect(quantities()).toEqual(['1', '2'])
})
