import { onScopeDispose, watch } from 'vue'
import { deepClone } from '@/components/document/deepClone'
import { mergeRecord } from '@/components/document/conflicts'
import { confirm } from '@/shell/notice'
import { useSession } from '@/shell/session'
import { device, storedRecord } from '@/shell/storage'

const KEY = 'qtzc'
/** A screen may be left in the middle of a word. */
const PAUSE = 500

type Drafts = Record<string, object>

interface Doc<Form> {
  ready: boolean
  form: Form
  begin(): void
  changed(): boolean
}

/**
 * Keeps on the phone what is half-written, apart for each user, company and document, and offers it when the document is
 * opened again. Call what comes back once the document is saved.
 */
export function usePhoneDraft<Form extends object>(name: number | string, doc: Doc<Form>) {
  const { orgId, id: userId } = useSession().currentUser
  const owner = [orgId, userId, name].join('-')
  const drafts = () => storedRecord<Drafts>(KEY) ?? {}
  let timer: ReturnType<typeof setTimeout> | undefined
  /** The document before anything was written in it. */
  let begun: Form | undefined

  function keep(draft?: Form) {
    clearTimeout(timer)
    timer = undefined
    const { [owner]: _former, ...others } = drafts()
    const all = draft ? { ...others, [owner]: { ...draft, begun } } : others
    if (Object.keys(all).length) device.set(KEY, JSON.stringify(all))
    else device.remove(KEY)
  }

  const keepChanges = () => doc.changed() && keep(doc.form)
  watch(() => doc.form, () => {
    clearTimeout(timer)
    timer = setTimeout(keepChanges, PAUSE)
  }, { deep: true })
  onScopeDispose(() => {
    clearTimeout(timer)
    // Whoever has signed out leaves nothing behind.
    if (useSession().token && doc.changed()) keep(doc.form)
  })

  const kept = drafts()[owner] as (Form & { begun?: Form }) | undefined
  /** Refused, it stays until something else is written. */
  async function offer({ begun: then = doc.form, ...own }: Form & { begun?: Form }) {
    if (!(await confirm('上次填写的内容尚未提交，是否继续填写？'))) return
    doc.begin()
    // What is stored may be newer.
    doc.form = mergeRecord(own as unknown as Form, then, doc.form)
  }
  watch(() => doc.ready, (ready) => {
    if (!ready) return
    begun = deepClone(doc.form)
    if (kept) void offer(kept)
  }, { immediate: true })

  return () => keep()
}
