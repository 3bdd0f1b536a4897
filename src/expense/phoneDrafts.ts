import { onScopeDispose, watch } from 'vue'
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

  function keep(draft?: Form) {
    clearTimeout(timer)
    timer = undefined
    const { [owner]: _former, ...others } = drafts()
    const all = draft ? { ...others, [owner]: draft } : others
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

  const kept = drafts()[owner] as Form | undefined
  /** Once there is a document to lay it over. Refused, it stays until something else is written. */
  async function offer() {
    if (!(await confirm('上次填写的内容尚未提交，是否继续填写？'))) return
    doc.begin()
    doc.form = kept!
  }
  if (kept && doc.ready) void offer()
  else if (kept) watch(() => doc.ready, offer, { once: true })

  return () => keep()
}
