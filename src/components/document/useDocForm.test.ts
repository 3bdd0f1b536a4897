/*
 * Drives `useDocForm` through loading, editing and saving against a fake server and fake dialogs,
 * mostly to prove what happens when others save in between or an answer gets lost. In the tests of
 * stored documents, `from` plays the server's read and the mocked `call` its write. Several tests
 * keep the server's copy in a local variable `stored`, which they replace between two saves to act
 * as another user. The mocks are shared by the tests, so later tests that count requests or
 * questions reset them first.
 */
import { expect, test, vi } from 'vitest'
import { toRef } from 'vue'
import { call, sending, type Envelope } from '@/shell/http'
import { confirm, toast } from '@/shell/notice'
import { inSetup } from '@/shell/testing'
import type { Attachment } from '../files/attachment'
import { applyDefaults } from './changes'
import { editedFile, editedIn } from './conflicts'
import { deepClone } from './deepClone'
import { saves } from './send'
import { useDocForm } from './useDocForm'

// Only `call` is replaced. The rest of the module stays real, because the form needs its locks and
// answer tracking, and one test reads `sending`.
vi.mock('@/shell/http', async (original) => ({ ...(await original<object>()), call: vi.fn() }))
// Unless a test sets an answer, `confirm` returns undefined, which the form takes as a refusal.
vi.mock('@/shell/notice', () => ({ toast: vi.fn(), confirm: vi.fn(), alert: vi.fn() }))

/**
 * `useDocForm` calls `inject` and so has to run during a component's setup.
 */
const openForm: typeof useDocForm = (settings) => inSetup(() => useDocForm(settings))
/**
 * A timer fires only after the pending promise callbacks have run, so a load or save whose mocks
 * answer at once is finished by then.
 */
const settled = () => new Promise((next) => setTimeout(next))

test('a stored document can be saved only after it has loaded, and only if it is valid', async () => {
  // The form calls `open` by itself when it is created, which takes the first answer. The explicit
  // `open` takes the second. Without `changes` there is no reload before saving, so two answers
  // are enough.
  const answers: Envelope<{ id: number; subject: string }>[] = [
    { status: 500, message: '网络繁忙', data: null as never },
    { status: 200, message: '', data: { id: 7, subject: '差旅' } },
  ]
  vi.mocked(call).mockResolvedValue({ status: 200, message: '', data: 7 })
  const doc = openForm({
    blank: () => ({ id: 0, subject: '' }),
    from: async () => answers.shift()!,
    path: '/save',
    body: (form) => form,
    check: ({ subject }) => !subject && '请填写事由！',
  })
  await settled()
  expect(doc.failure).toBe('网络繁忙')
  // `ready` is still false after the failed load, so `send` returns before it validates or
  // requests anything.
  expect(await doc.send()).toBeUndefined()

  await doc.open()
  doc.form.subject = ''
  expect(await doc.send()).toBeUndefined()
  expect(toast).toHaveBeenCalledWith('请填写事由！')
  expect(call).not.toHaveBeenCalled()

  doc.form.subject = '差旅'
  await doc.send()
  // `call` also gets options as a third argument, which the slice leaves out.
  expect(vi.mocked(call).mock.lastCall?.slice(0, 2)).toEqual(['/save', { id: 7, subject: '差旅' }])
})

test('missing fields of a stored document are empty in an edit, and have defaults in a copy', async () => {
  // With `changes`, the fields of `blank` that the server left out are emptied according to the
  // type of their default: text becomes '', a list [], and anything else, such as the 3,
  // undefined. Without it, only the loaded fields replace defaults.
  const opened = async (changes: boolean) => {
    const doc = openForm({
      blank: () => ({ subject: '', payeeId: 3 as number | undefined, payeeName: '何舟', files: ['a'] }),
      from: async () => ({ status: 200, message: '', data: { subject: '旧单据' } }),
      changes,
      path: '/save',
      body: (form) => form,
    })
    await settled()
    return doc.form
  }
  expect(await opened(true)).toEqual({ subject: '旧单据', payeeId: undefined, payeeName: '', files: [] })
  expect(await opened(false)).toEqual({ subject: '旧单据', payeeId: 3, payeeName: '何舟', files: ['a'] })
})

test('a shared record keeps changes by others, except in fields that the user has edited', async () => {
  vi.mocked(call).mockReset().mockResolvedValue({ status: 200, message: '', data: 7 })
  // `from` reads this variable on each load, so a later assignment is what the form finds when it
  // reloads before saving.
  let stored = { name: '甲厂', phone: '1', banks: ['工行'] }
  const doc = openForm({
    blank: () => ({ name: '', phone: '', banks: [] as string[] }),
    from: async () => ({ status: 200, message: '', data: stored }),
    merges: true,
    path: '/save',
    body: (form) => form,
  })
  await settled()
  doc.form.name = '乙厂'
  // The one-time implementation goes before the default success, so only the first save loses its
  // answer. Calling `lost` makes the form remember the content it sent.
  vi.mocked(call).mockImplementationOnce(async (_path, _body, options) => {
    options?.lost?.('网络中断')
    return { status: 0, message: '', data: undefined as never }
  })
  await doc.send()
  stored = { name: '丙厂', phone: '2', banks: ['工行', '农行'] }
  await doc.send()
  // The name was edited here, so 乙厂 wins over 丙厂. Phone and banks were untouched and take the
  // stored values.
  expect(vi.mocked(call).mock.lastCall?.[1]).toEqual({ name: '乙厂', phone: '2', banks: ['工行', '农行'] })
  // The next save of the same form creates another record.
  doc.form = { name: '丁厂', phone: '', banks: [] }
  await doc.send()
  // The successful save dropped the base version, so nothing is reloaded or merged: the empty
  // phone stays empty although the stored record has '2'.
  expect(vi.mocked(call).mock.lastCall?.[1]).toEqual({ name: '丁厂', phone: '', banks: [] })
})

test('after a lost answer, corrections of a shared record replace what the server has saved', async () => {
  type Partner = { phone: string; address: string; banks: { id?: number; account: string }[] }
  let stored: Partner = { phone: '1', address: '', banks: [{ id: 1, account: '甲' }] }
  vi.mocked(call).mockReset().mockResolvedValue({ status: 200, message: '', data: 7 })
    .mockImplementationOnce(async (_path, body, options) => {
      const { phone, address, banks } = body as Partner
      // The server may change other fields on saving.
      stored = { phone, address: `江苏省${address}`, banks: banks.map((bank, at) => ({ ...bank, id: at + 1 })) }
      options?.lost?.('网络中断')
      return { status: 0, message: '', data: undefined as never }
    })
  const doc = openForm({
    blank: (): Partner => ({ phone: '', address: '', banks: [] }),
    // The form would otherwise share the `banks` array with `stored`, and the push below would
    // change the server's copy, too.
    from: async () => ({ status: 200, message: '', data: deepClone(stored) }),
    merges: true,
    path: '/save',
    body: (form) => form,
  })
  await settled()
  Object.assign(doc.form, { phone: '2', address: '苏州' })
  doc.form.banks.push({ account: '乙' })
  await doc.send()
  // The phone is back at the value that was loaded. Compared with the base alone it would look
  // unedited, and the stored '2' would win. The content of the lost request shows that it is a
  // correction.
  doc.form.phone = '1'
  doc.form.banks[1] = { account: '丙' }
  await doc.send()
  // Arrays must match in length here, so the line 乙 that the server saved must be gone and not
  // merely joined by 丙. The address isn't compared.
  expect(vi.mocked(call).mock.lastCall?.[1])
    .toMatchObject({ phone: '1', banks: [{ id: 1, account: '甲' }, { account: '丙' }] })
})

type Line = { id?: number; content: string; quantity: number }
interface Doc {
  subject: string
  amount: number
  note?: string
  day?: string
  discount?: number
  detail: Line[]
  files: Attachment[]
}
const document: Doc = {
  subject: '差旅', amount: 100, note: undefined, day: '2027-01-05 09:30:00', discount: undefined,
  detail: [{ id: 1, content: '车票', quantity: 2 }, { id: 2, content: '住宿', quantity: 1 }],
  files: [{ attachmentId: 5, attaName: '发票.pdf', url: '/5?signed=1' }],
}
const editedLine = editedIn<Line>(['content', 'quantity'], {}, 'id')

/**
 * Takes a function, so that the reload before a save sees what a test has assigned since. The
 * clone keeps edits of the form out of the shared fixture.
 */
const openStored = (read: () => Doc & { status?: number }) => openForm({
  blank: () => ({ ...document, detail: [] }),
  from: async () => ({ status: 200, message: '', data: deepClone(read()) }),
  changes: true,
  edited: editedIn<Doc>(['subject', 'amount', 'note', 'day', 'discount'], { detail: editedLine, files: editedFile }),
  path: '/save',
  body: (form) => form,
})
const success = { status: 200, message: '', data: 7 }

const [ticket, hotel] = document.detail
const meal = { id: 3, content: '餐费', quantity: 1 }
/**
 * Has no `attachmentId`, like a file that isn't stored with the document yet, but the same name as
 * the stored one.
 */
const corrected = { attaName: '发票.pdf', url: '/new' }
/**
 * Differs from `document` only in ways that must not count as somebody's edit: 100 became
 * '100.00', undefined became '' or 0, the day has another time, the file another signature, and
 * the lines have new ids and are swapped.
 */
const sameContent = {
  ...document, amount: '100.00' as never, note: '', day: '2027-01-05 00:00:00', discount: 0, updateTime: '今天',
  files: [{ ...document.files[0], url: '/5?signed=2' }],
  detail: [{ ...hotel, id: 8, settled: 50 }, { ...ticket, id: 9 }],
}

test.each<[change: string, mine: Partial<Doc>, now: Partial<Doc>, questions: number]>([
  ['only ids, order, derived fields and number formats', { subject: '出差' }, sameContent, 0],
  ['the same change', { subject: '出差\n' }, { subject: '出差' }, 0],
  ['a change of another field', { subject: '出差' }, { amount: 150 }, 1],
  ['another change of the same field', { amount: 120 }, { amount: 150 }, 1],
  ['a new line', { detail: [ticket, { ...hotel, quantity: 3 }] }, { detail: [ticket, hotel, meal] }, 1],
  ['a changed line that the user has deleted', { detail: [ticket] }, { detail: [ticket, { ...hotel, quantity: 3 }] }, 1],
  ['the removal of a line', { subject: '出差' }, { detail: [ticket] }, 1],
  ['the removal of a line that the user has changed', { detail: [ticket, { ...hotel, quantity: 3 }] }, { detail: [ticket] }, 1],
  ['the removal of a file that the user has deleted, too', { files: [corrected] }, { files: [] }, 0],
  ['another file of the same name', {}, { files: [{ ...document.files[0], attachmentId: 6 }] }, 1],
])('saving asks only if it would undo a change by somebody else: %s', async (_change, mine, now, questions) => {
  vi.mocked(call).mockReset().mockResolvedValue(success)
  vi.mocked(confirm).mockReset().mockResolvedValue(false)
  let stored = document
  const doc = openStored(() => stored)
  await settled()
  Object.assign(doc.form, mine)
  // Replaced after the form has loaded, so the form's base is still `document` while the reload in
  // `send` finds the other user's version.
  stored = { ...document, ...now }
  await doc.send()
  expect(vi.mocked(confirm)).toHaveBeenCalledTimes(questions)
  // The question is refused, so a save either asks or sends: one question means no request, and
  // none means one.
  expect(vi.mocked(call)).toHaveBeenCalledTimes(1 - questions)
})

/**
 * The two numbers only have to differ: the status is part of `progress`, by which the form notices
 * that a submission has arrived.
 */
const DRAFT = 1
const WAITING = 2

// Only an unchanged repeat of a submission that arrived ends without a second request. After a
// saved draft or a later edit, the saved version becomes the new base and the form is sent again.
// If nothing was saved, the old base still fits.
test.each<[what: string, submit: boolean, saved: boolean, edits: Partial<Doc>, submitAgain: boolean, requests: number]>([
  ['a draft that was saved', false, true, {}, false, 2],
  ['a draft that was saved, and is submitted now', false, true, {}, true, 2],
  ['a submission that was saved', true, true, {}, true, 1],
  ['a submission that was saved, if the form has changed since', true, true, { amount: 150 }, true, 2],
  ['a submission that was not saved', true, false, {}, true, 2],
])('saving after a lost answer asks nothing about %s', async (_what, submit, saved, edits, submitAgain, requests) => {
  let stored: Doc & { status: number } = { ...document, status: DRAFT }
  vi.mocked(confirm).mockReset()
  vi.mocked(call).mockReset().mockResolvedValue(success).mockImplementationOnce(async (_path, body, options) => {
    const { detail, files } = body as Doc
    if (saved) {
      // New ids for lines and files, so the form must recognise its own request by content.
      stored = {
        ...(body as Doc), status: submit ? WAITING : DRAFT, detail: detail.map((line, at) => ({ ...line, id: 20 + at })),
        files: files.map((file, at) => ({ ...file, attachmentId: 30 + at })),
      }
    }
    options?.lost?.('网络中断')
    return { status: 0, message: '', data: undefined as never }
  })
  const doc = openStored(() => stored)
  await settled()
  Object.assign(doc.form, { subject: '出差', detail: [ticket, { content: '餐费', quantity: 1 }], files: [corrected] })
  expect(await doc.send(submit)).toBeUndefined()
  Object.assign(doc.form, edits)
  // Also holds where nothing is sent again: `send` then returns a success of its own, since the
  // first request has done the work.
  expect((await doc.send(submitAgain))?.status).toBe(200)
  expect(vi.mocked(confirm)).not.toHaveBeenCalled()
  expect(vi.mocked(call)).toHaveBeenCalledTimes(requests)
})

test('after a lost submission, a correction still asks before it overwrites an approval', async () => {
  vi.mocked(confirm).mockReset().mockResolvedValue(false)
  // Without a `status`, `progress` rests on `wfvtId` alone, which goes from 1 to 2 with the lost
  // submission and to 3 with the approval.
  let stored = { subject: '差旅', verifierUser: { wfvtId: 1 } }
  vi.mocked(call).mockReset().mockResolvedValue(success).mockImplementationOnce(async (_path, body, options) => {
    stored = { ...(body as typeof stored), verifierUser: { wfvtId: 2 } }
    options?.lost?.('网络中断')
    return { status: 0, message: '', data: undefined as never }
  })
  const doc = openForm({
    blank: () => ({ subject: '' }),
    from: async () => ({ status: 200, message: '', data: stored }),
    changes: true,
    edited: editedIn<{ subject: string }>(['subject']),
    waiting: () => true,
    check: ({ subject }) => !subject && '请填写事由！',
    path: '/save',
    body: (form) => form,
  })
  await settled()
  // The first save is lost. The second stops at the empty subject, but before that check it has
  // found the lost submission on the server and made it, with `wfvtId` 2, the new base. That must
  // not hide the later step to 3.
  for (const subject of ['出差', '']) {
    doc.form.subject = subject
    await doc.send()
  }
  stored = { ...stored, verifierUser: { wfvtId: 3 } }
  doc.form.subject = '出差两天'
  await doc.send()
  expect(confirm).toHaveBeenCalledExactlyOnceWith('该单据的审批状态已变化，确定以当前内容重新提交吗？')
  expect(call).toHaveBeenCalledOnce()
})

test('late defaults are no unsaved changes, except in fields that the user has edited', async () => {
  const doc = openForm({ blank: () => ({ account: '', note: '' }), path: '/save', body: (form) => form })
  doc.begin()
  applyDefaults(() => (doc.form.account = '工行'))
  expect(doc.changed()).toBe(false)
  doc.form.note = '急'
  // The default overwrites a field that the user had already edited, and the form must still count
  // as changed.
  applyDefaults(() => (doc.form.note = '急，今天'))
  expect(doc.changed()).toBe(true)
})

test('an async check locks the form', async () => {
  // Replaced by the real resolver as soon as `send` calls `check`, which lets the test decide when
  // the check ends.
  let passed = () => {}
  const check = () => new Promise<undefined>((resolve) => (passed = () => resolve(undefined)))
  const doc = openForm({ blank: () => ({ subject: '差旅' }), path: '/save', body: (form) => form, check })
  // Not awaited, since the check is still open. `send` reaches the lock before its first pause, so
  // `sending` is already true on the next line.
  const sent = doc.send()
  expect(sending.value).toBe(true)
  passed()
  await sent
  expect(sending.value).toBe(false)
})

test('approvers added by the submitter are unsaved changes, those of the flow are not', async () => {
  const verifierTabs = [{ verifierId: 1, type: 1, userId: 3 }, { verifierId: 2, type: 8 }]
  vi.mocked(call).mockResolvedValue({ status: 200, message: '', data: { flowId: 1, verifierTabs, ccTabs: [{ userId: 4 }] } })
  const doc = openForm({ blank: () => ({}), approvers: { kind: 'expense' }, path: '/save', body: (form) => form })
  // Called before the approvers have arrived, so they come in after the starting point for
  // `changed` and still must not count as an edit.
  doc.begin()
  await settled()
  // Makes sure that the approvers have arrived. Otherwise the next check would pass without
  // proving anything.
  expect(doc.chain?.people.approvers).toHaveLength(2)
  expect(doc.changed()).toBe(false)
  doc.chain!.addCopies([{ userId: 5, realName: '何舟' }])
  expect(doc.changed()).toBe(true)
})

test.each<[what: string, opened: unknown, now: unknown, questions: number]>([
  ['a draft', undefined, undefined, 0],
  ['a draft that was submitted elsewhere', undefined, 3, 1],
  ['a document that is still awaiting the same approval', 3, 3, 0],
  ['a document awaiting approval, with ids as texts', 3, '3', 0],
  ['a document that was submitted again elsewhere', 3, 5, 1],
])('submitting %s asks first if it was submitted since it was opened', async (_what, opened, now, questions) => {
  vi.mocked(confirm).mockReset()
  vi.mocked(call).mockReset().mockResolvedValue({ status: 200, message: '', data: 7 })
  // Without an id, `verifierUser` is null and `waiting` returns false, so `progress` isn't
  // compared for a draft.
  const stored = (wfvtId: unknown) => ({ status: 200, message: '', data: { verifierUser: wfvtId ? { wfvtId } : null } })
  // The first answer serves the load, the second the reload before saving.
  const answers = [stored(opened), stored(now)]
  const doc = openForm({
    blank: () => ({}),
    from: async () => answers.shift()!,
    changes: true,
    waiting: ({ verifierUser }) => !!verifierUser,
    path: '/save',
    body: (form) => form,
  })
  await settled()
  // The counter is shared by all forms, so only the difference tells what this save added.
  const refusalsBefore = saves.refusals
  await doc.send()
  expect(vi.mocked(confirm)).toHaveBeenCalledTimes(questions)
  expect(vi.mocked(call)).toHaveBeenCalledTimes(1 - questions)
  // Lists reload, since they may show stale data.
  expect(saves.refusals - refusalsBefore).toBe(questions)
})

// The form must be reopened only when `unapproved` goes from true to false. From 'approved' to
// 'approved' it was false before, and from 'waiting' to 'rejected' it stays true, so both are
// sent.
test.each([
  ['not if it was a draft', 'draft', 'approved', 0],
  ['not if it was awaiting approval', 'waiting', 'approved', 0],
  ['also if it was approved before', 'approved', 'approved', 1],
  ['also if it was rejected instead', 'waiting', 'rejected', 1],
])('a document that was approved since it was opened can be submitted: %s', async (_what, opened, now, requests) => {
  vi.mocked(confirm).mockReset()
  vi.mocked(call).mockReset().mockResolvedValue({ status: 200, message: '', data: 7 })
  const statuses = [opened, now]
  const doc = openForm({
    blank: () => ({}),
    from: async () => ({ status: 200, message: '', data: { status: statuses.shift()! } }),
    changes: true,
    waiting: ({ status }) => status === 'waiting',
    unapproved: ({ status }) => status !== 'approved',
    path: '/save',
    body: (form) => form,
  })
  await settled()
  await doc.send()
  expect(vi.mocked(call)).toHaveBeenCalledTimes(requests)
  expect(vi.mocked(confirm)).not.toHaveBeenCalled()
  // The mock of `toast` isn't reset in this test, so only its last call is compared.
  if (!requests) expect(toast).toHaveBeenLastCalledWith('该单据的状态已变化，请重新打开')
})

test('resending a new document after a lost answer needs a confirmation', async () => {
  vi.mocked(confirm).mockReset().mockResolvedValue(false)
  vi.mocked(call).mockReset().mockImplementation(async (_path, _body, options) => {
    options?.lost?.('网络中断')
    return { status: 0, message: '', data: undefined as never }
  })
  const doc = openForm({
    blank: () => ({ amount: 500 }),
    check: async ({ amount }) => !amount && '请填写金额！',
    path: '/save',
    body: (form) => form,
    list: 'expense',
  })
  // A local validation error does not resolve the lost answer.
  for (const amount of [500, 0, 500]) {
    doc.form.amount = amount
    await doc.send()
    // The mock doesn't wait for `lost`, so this lets the form finish reporting the lost answer
    // before the next round.
    await settled()
  }
  expect(vi.mocked(call)).toHaveBeenCalledTimes(1)
  // Agrees once only, to the resend. That request is lost as well, and the question whether to
  // show the list is again refused, so the form stays open.
  vi.mocked(confirm).mockResolvedValueOnce(true)
  await doc.send()
  expect(vi.mocked(call)).toHaveBeenCalledTimes(2)
})

test('the last step of a form still knows about a lost answer after a step back', async () => {
  vi.mocked(confirm).mockReset().mockResolvedValue(false)
  vi.mocked(call).mockReset().mockResolvedValue({ status: 200, message: '', data: 7 })
    .mockImplementationOnce(async (_path, _body, options) => {
      options?.lost?.('网络中断')
      return { status: 0, message: '', data: undefined as never }
    })
  const settings = { blank: () => ({}), path: '/save', body: () => ({}) }
  const first = openForm(settings)
  // Creates a new form each time, as reopening the step does. The ref reads and writes the field
  // of `first`, so the lost request outlives the step that sent it.
  const openLastStep = () => openForm({ ...settings, lostRequest: toRef(first, 'lostRequest') })
  await openLastStep().send()
  await openLastStep().send()
  expect(confirm).toHaveBeenCalledOnce()
  expect(call).toHaveBeenCalledOnce()
  vi.mocked(confirm).mockResolvedValueOnce(true)
  await openLastStep().send()
  // The save before it succeeded and cleared the lost request in `first`, so this one is sent
  // without a question: two questions and three requests in all.
  await openLastStep().send()
  expect(confirm).toHaveBeenCalledTimes(2)
  expect(call).toHaveBeenCalledTimes(3)
})
