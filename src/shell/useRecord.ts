import { ref, type Ref } from 'vue'
import { recordOf, type Envelope } from './http'
import { onlyLatest } from './latest'

/** A record on its way: `Loaded` shows it or what stands in its place. */
export interface Loading<T> {
  record: Ref<T | undefined>
  failure: Ref<string>
  load: () => Promise<void>
}

/**
 * The one record that a screen is about. Without it there is nothing to show or to save, only why. `read` turns the answer into
 * it, where it is not the record itself.
 */
export function useRecord<T extends object>(ask: () => Promise<Envelope<T>>): Loading<T>
export function useRecord<T extends object>(ask: () => Promise<Envelope>, read: (data: unknown) => T | undefined): Loading<T>
export function useRecord<T extends object>(
  ask: () => Promise<Envelope>,
  read: (data: unknown) => T | undefined = recordOf,
): Loading<T> {
  const record = ref() as Ref<T | undefined>
  const failure = ref('')
  const latest = onlyLatest()

  async function load() {
    record.value = undefined
    failure.value = ''
    const answer = await latest(ask())
    if (!answer) return
    const { status, message, data } = answer
    if (status === 200) record.value = read(data)
    if (!record.value) failure.value = (status !== 200 && message) || '数据不存在或已被删除'
  }

  void load()
  return { record, failure, load }
}
