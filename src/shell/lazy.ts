import { defineAsyncComponent, type Component } from 'vue'
import type { ScreenLoader } from './routeTable'
import ScreenFailed from './ScreenFailed.vue'
import SkeletonRows from './widgets/SkeletonRows.vue'

const components = new WeakMap<ScreenLoader, Component>()

/** Loads a screen's code in advance, so that `lazy` renders the screen without a skeleton. */
export async function preload(load: ScreenLoader) {
  const { default: screen } = await load()
  if (!components.has(load)) components.set(load, screen as Component)
}

/** Returns a component that loads the code of a screen or panel when it is first shown. */
export function lazy<Screen extends object>(load: () => Promise<{ default: Screen }>) {
  const component =
    components.get(load) ??
    defineAsyncComponent({
      loader: load as () => Promise<Component>,
      loadingComponent: SkeletonRows,
      errorComponent: ScreenFailed,
      onError: (_error, retry, fail, attempts) => (attempts < 2 ? retry() : fail()),
    })
  components.set(load, component)
  return component as Screen
}
