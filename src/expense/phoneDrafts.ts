import { onScopeDispose, watch } from 'vue'
import { useSession } from '@/shell/session'
import { device, storedRecord } from '@/shell/storage'

const KEY = 'qtzc'
/** A screen may be left in the middle of a word. */
const PAUSE = 500

type Drafts = Record<string, object>

/**
 * Keeps on the phone what is half-written, apart for each user, company and document. `form` gives what to keep, or nothing
 * while there is nothing worth it.
 */
export function usePhoneDraft<Form extends object>(id: number | string, form: () => Form | undefined) {
  const { orgId, id: userId } = useSession().currentUser
  const owner = [orgId, userId, id].join('-')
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

  const stop = watch(form, () => {
    clearTimeout(timer)
    timer = setTimeout(() => keep(form()), PAUSE)
  }, { deep: true })
  onScopeDispose(() => timer !== undefined && keep(form()))

  return {
    kept: drafts()[owner] as Form | undefined,
    /** What was written is saved, or not wanted any more. */
    drop: () => keep(),
    /** Nothing more is kept: the document is sent. */
    end() {
      stop()
      keep()
    },
  }
}
