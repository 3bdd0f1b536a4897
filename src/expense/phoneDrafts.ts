import { onScopeDispose, watch } from 'vue'
import { mergeRecord } from '@/components/document/conflicts'
import { deepClone } from '@/components/document/deepClone'
import { confirm } from '@/shell/notice'
import { useSession } from '@/shell/session'
import { device, storedRecord } from '@/shell/storage'

const KEY = 'qtzc'
/** Debounces saving while the user types. */
const DEBOUNCE = 500

type Drafts = Record<string, object>

interface Doc<Form> {
  ready: boolean
  form: Form
  /** Set while it is unknown whether the server has saved the form. */
  lostRequest?: object
  begin(): void
  changed(): boolean
}

/**
 * Saves unsaved changes of a form on the phone, separately for each user, company and document, and offers to restore them when
 * the document is opened again. Returns a function that deletes the draft: call it once the document is saved.
 */
export function usePhoneDraft<Form extends object>(name: number | string, doc: Doc<Form>) {
  const { orgId, id: userId } = useSession().currentUser
  const owner = [orgId, userId, name].join('-')
  const drafts = () => storedRecord<Drafts>(KEY) ?? {}
  let timer: ReturnType<typeof setTimeout> | undefined
  /** The form before the first edit. Saved with the draft, to merge it with a newer stored document later. */
  let begun: Form | undefined

  /** Saves the draft on the phone. Without `draft`, deletes the saved one. */
  function keep(draft?: Form) {
    clearTimeout(timer)
    timer = undefined
    const { [owner]: _previous, ...others } = drafts()
    const all = draft ? { ...others, [owner]: { ...draft, begun, lostRequest: doc.lostRequest } } : others
    if (Object.keys(all).length) device.set(KEY, JSON.stringify(all))
    else device.remove(KEY)
  }

  const keepChanges = () => doc.changed() && keep(doc.form)
  watch(() => doc.lostRequest, keepChanges)
  watch(() => doc.form, () => {
    clearTimeout(timer)
    timer = setTimeout(keepChanges, DEBOUNCE)
  }, { deep: true })
  onScopeDispose(() => {
    clearTimeout(timer)
    // Signing out has deleted all drafts: do not save this one.
    if (useSession().token && doc.changed()) keep(doc.form)
  })

  type Kept = Form & { begun?: Form; lostRequest?: object }
  const kept = drafts()[owner] as Kept | undefined
  /** If the user declines, the draft stays until the form is changed. */
  async function offer({ begun: base = doc.form, lostRequest, ...draft }: Kept) {
    const state = lostRequest ? '可能已经提交' : '尚未提交'
    if (!(await confirm(`上次填写的内容${state}，是否继续填写？`))) return
    doc.begin()
    doc.lostRequest = lostRequest
    // The stored document may have changed since the draft was saved. After a lost answer, it may contain the draft's new lines,
    // which a merge would double.
    doc.form = mergeRecord(draft as unknown as Form, lostRequest ? doc.form : base, doc.form)
  }
  watch(() => doc.ready, (ready) => {
    if (!ready) return
    begun = deepClone(doc.form)
    if (kept) void offer(kept)
  }, { immediate: true })

  return () => keep()
}
