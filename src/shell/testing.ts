import { createApp, effectScope, h, nextTick, reactive, ref, type Component } from 'vue'

/**
 * Mounts a widget for a test and binds its value as `v-model` does. `props` can be changed later; `widget` is the mounted
 * instance.
 */
export async function mount<Exposed = unknown>(component: Component, given: Record<string, unknown>, content?: () => unknown) {
  const props: Record<string, unknown> = reactive({ ...given })
  if ((component as { emits?: string[] }).emits?.includes('update:modelValue')) {
    props['onUpdate:modelValue'] = (value: unknown) => (props.modelValue = value)
  }
  const widget = ref<Exposed>()
  const host = document.body.appendChild(document.createElement('div'))
  const app = createApp(() => h(component, { ...props, ref: widget }, content && { default: content }))
  app.mount(host)
  await nextTick()
  return { host, props, widget: widget.value as Exposed, unmount: () => app.unmount() }
}

/**
 * Taps a row of a list, or an element in it. Waits first: once a listener of the list has handled an event, Vue skips listeners
 * of rows that were rendered in the same millisecond.
 */
export async function tapRow(element: HTMLElement | null | undefined) {
  await new Promise((next) => setTimeout(next, 2))
  element!.click()
}

/** Runs composables that need a component's setup, such as `useDocForm`. */
export const inSetup = <T>(run: () => T) => createApp({}).runWithContext(() => effectScope().run(run)!)
