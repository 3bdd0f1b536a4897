/*
 * Opens forms in a bare effect scope and checks when their drafts reach the phone's storage and
 * what a later form gets back. Opening a second form with the same name plays the user's return,
 * so each test runs as a sequence over one shared storage.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createPinia, setActivePinia } from 'pinia'
import { effectScope, nextTick, reactive } from 'vue'
import { confirm } from '@/shell/notice'
import { useSession } from '@/shell/session'
import { device } from '@/shell/storage'
import { usePhoneDraft } from './phoneDrafts'

vi.mock('@/shell/notice', () => ({ confirm: vi.fn(async () => false) }))

// The token is set on the new store because a disposed form saves its draft only while a token
// exists.
beforeEach(() => {
  vi.clearAllMocks()
  setActivePinia(createPinia())
  useSession().token = 'a'
  device.clear()
})

const blank = { subject: '', note: '', details: [] as object[] }

function open(stored = blank) {
  const scope = effectScope()
  // Only the subject counts as a change here, so a test must edit it before anything is saved.
  const changed = () => doc.form.subject !== stored.subject
  const doc = reactive({
    ready: true, form: { ...stored }, lostRequest: undefined as object | undefined, begin: () => {}, changed,
  })
  scope.run(() => usePhoneDraft('new', doc))
  return { doc, leave: () => scope.stop() }
}

const kept = () => device.get('qtzc') ?? ''

test('unsaved changes are kept as a draft when the user leaves the screen', () => {
  const { doc, leave } = open()
  doc.form.subject = '出差'
  leave()
  expect(kept()).toContain('出差')
})

test('a draft remembers that its submission may have succeeded', async () => {
  const first = open()
  Object.assign(first.doc.form, { subject: '出差', details: [{ amount: 20 }] })
  // A change of `lostRequest` saves without the debounce, so one tick is enough.
  first.doc.lostRequest = { submit: true }
  await nextTick()
  vi.mocked(confirm).mockResolvedValueOnce(true)
  // The stored document already has the line, now with an id. The restored form must still have
  // one line, not two.
  const { doc } = open({ ...blank, details: [{ recordId: 5, amount: 20, invoiceType: 1 }] })
  await nextTick()
  expect(confirm).toHaveBeenLastCalledWith('上次填写的内容可能已经提交，是否继续填写？')
  expect(doc.lostRequest).toEqual({ submit: true })
  expect(doc.form.details).toEqual([{ amount: 20 }])
})

test('a declined draft is kept until the form is changed', async () => {
  vi.useFakeTimers()
  const first = open()
  first.doc.form.subject = '出差'
  await nextTick()
  vi.runAllTimers()
  // The system closes the app here, so the first screen is never disposed.
  const { leave } = open()
  await nextTick()
  expect(confirm).toHaveBeenCalledOnce()
  // The declined form is unchanged, so leaving it neither overwrites nor deletes the first draft.
  leave()
  expect(kept()).toContain('出差')
  open().doc.form.subject = '展会'
  await nextTick()
  vi.runAllTimers()
  expect(kept()).toContain('展会')
  vi.useRealTimers()
})

test('restoring a draft keeps changes that others have saved since', async () => {
  const first = open()
  first.doc.form.subject = '出差'
  first.leave()
  vi.mocked(confirm).mockResolvedValueOnce(true)
  // The draft began with an empty note and never changed it, so the newer note wins the merge.
  const { doc } = open({ ...blank, note: '已核对' })
  await nextTick()
  expect(doc.form).toMatchObject({ subject: '出差', note: '已核对' })
})
