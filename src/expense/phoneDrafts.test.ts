import { beforeEach, expect, test, vi } from 'vitest'
import { createPinia, setActivePinia } from 'pinia'
import { effectScope, nextTick, reactive } from 'vue'
import { confirm } from '@/shell/notice'
import { useSession } from '@/shell/session'
import { device } from '@/shell/storage'
import { usePhoneDraft } from './phoneDrafts'

vi.mock('@/shell/notice', () => ({ confirm: vi.fn(async () => false) }))

beforeEach(() => {
  setActivePinia(createPinia())
  useSession().token = 'a'
  device.clear()
})

function open(dropped: boolean) {
  const scope = effectScope()
  const doc = reactive({ ready: true, form: { subject: '' }, begin: () => {}, changed: () => !!doc.form.subject })
  scope.run(() => usePhoneDraft('new', doc, dropped))
  return { doc, leave: () => scope.stop() }
}

const kept = () => device.get('qtzc') ?? ''

test.each([true, false])('what is half-written when its screen is left is dropped: %s', (dropped) => {
  const { doc, leave } = open(dropped)
  doc.form.subject = '出差'
  leave()
  expect(kept().includes('出差')).toBe(!dropped)
})

test('an offer that is refused can be made again, until something else is written', async () => {
  vi.useFakeTimers()
  const first = open(true)
  first.doc.form.subject = '出差'
  await nextTick()
  vi.runAllTimers()
  // The phone ends the app: nobody leaves the screen.
  const { leave } = open(true)
  await nextTick()
  expect(confirm).toHaveBeenCalledOnce()
  leave()
  expect(kept()).toContain('出差')
  open(true).doc.form.subject = '展会'
  await nextTick()
  vi.runAllTimers()
  expect(kept()).toContain('展会')
  vi.useRealTimers()
})
