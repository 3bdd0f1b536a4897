import { computed, inject, type InjectionKey, type Ref } from 'vue'

/** Whether a button of the bar is at work. */
export const busyKey: InjectionKey<Ref<boolean>> = Symbol('')

/** The labels of the fields that are marked, since the form cannot be sent without them. */
export const missingKey: InjectionKey<Ref<string[]>> = Symbol('')

/** What such a field says. */
export function useMark(label: () => string | undefined) {
  const missing = inject(missingKey, undefined)
  return computed(() => (missing?.value.includes(label() ?? '') ? '必填' : undefined))
}
