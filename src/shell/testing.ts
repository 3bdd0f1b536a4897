import { createApp, effectScope, h, nextTick, reactive, ref, type Component } from 'vue'

/**
 * Mounts a widget for a test. What it reports as its new value becomes its value, as with `v-model`; `props` may be
 * changed later, and `widget` is the mounted instance.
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
 * Taps a row of a list, or what stands in one. A list hears of taps before its rows do, and then Vue drops those of the very
 * millisecond in which the row was drawn.
 */
export async function tapRow(element: HTMLElement | null | undefined) {
  await new Promise((next) => setTimeout(next, 2))
  element!.click()
}

/** Runs what a screen calls in its setup, such as `useDocForm`. */
export const inSetup = <T>(run: () => T) => createApp({}).runWithContext(() => effectScope().run(run)!)
