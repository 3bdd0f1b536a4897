import { ref } from 'vue'

/** Lets an action run once at a time: what is tapped meanwhile is dropped. */
export function useBusy<A extends unknown[]>(action: (...args: A) => unknown) {
  const busy = ref(false)
  async function run(...args: A) {
    if (busy.value) return
    busy.value = true
    try {
      await action(...args)
    } finally {
      busy.value = false
    }
  }
  return { busy, run }
}
