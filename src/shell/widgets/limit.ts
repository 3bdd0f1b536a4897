import { computed, ref, watch, type Ref } from 'vue'

/** Maximum length of a text field. Longer texts that were stored or filled in by default are not cut off. */
export function useLimit(text: Ref<unknown>, limit: () => number | string | undefined) {
  const longest = ref(0)
  const updateLongest = (value: unknown) => void (longest.value = Math.max(longest.value, [...String(value ?? '')].length))
  watch(text, updateLongest, { immediate: true, flush: 'sync' })
  return computed(() => (limit() ? Math.max(Number(limit()), longest.value) : undefined))
}
