import { ref, type Ref } from 'vue'
import { recordOf, type Envelope } from './http'

/** The one record that a screen is about. Without it there is nothing to show or to save, only why. */
export function useRecord<T extends object>(
  ask: () => Promise<Envelope>,
  read: (data: unknown) => T | undefined = recordOf,
) {
  const record = ref() as Ref<T | undefined>
  const failure = ref('')
  let newest = 0

  async function load() {
    const mine = ++newest
    record.value = undefined
    failure.value = ''
    const { status, message, data } = await ask()
    if (mine !== newest) return
    if (status === 200) record.value = read(data)
    if (!record.value) failure.value = (status !== 200 && message) || '加载失败'
  }

  void load()
  return { record, failure, load }
}
