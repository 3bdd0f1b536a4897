import { computed, inject, type InjectionKey, type Ref } from 'vue'

/** True while an action of the button bar is running. */
export const busyKey: InjectionKey<Ref<boolean>> = Symbol('')

/** Labels of the required fields that the user has to fill in before sending the form. */
export const missingKey: InjectionKey<Ref<string[]>> = Symbol('')

/** The error message of a field whose label is in `missingKey`. */
export function useMark(label: () => string | undefined) {
  const missing = inject(missingKey, undefined)
  return computed(() => (missing?.value.includes(label() ?? '') ? '必填' : undefined))
}
