import { computed, ref, watch, type Ref } from 'vue'

/** How much can be typed. A field cuts what is longer; what was stored or proposed longer stays whole. */
export function useLimit(text: Ref<unknown>, limit: () => number | string | undefined) {
  const longest = ref(0)
  const note = (value: unknown) => void (longest.value = Math.max(longest.value, [...String(value ?? '')].length))
  watch(text, note, { immediate: true, flush: 'sync' })
  return computed(() => (limit() ? Math.max(Number(limit()), longest.value) : undefined))
}
