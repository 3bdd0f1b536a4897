import type { InjectionKey, Ref } from 'vue'

/** Whether a button of the bar is at work. */
export const busyKey: InjectionKey<Ref<boolean>> = Symbol('')
