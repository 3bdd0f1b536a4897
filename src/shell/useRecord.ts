import { ref, type Ref } from 'vue'
import { recordOf, type Envelope } from './http'
import { onlyLatest } from './latest'

/** A record that is being loaded, for the widget `Loaded`. */
export interface Loading<T> {
  record: Ref<T | undefined>
  failure: Ref<string>
  load: () => Promise<void>
}

/**
 * Loads the record that a screen shows. If there is none, `failure` is the reason. `read` extracts the record from the answer's
 * data; by default, the data is the record itself.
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
