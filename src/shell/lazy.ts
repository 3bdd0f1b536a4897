import { defineAsyncComponent, type Component } from 'vue'
import type { ScreenLoader } from './routeTable'
import ScreenFailed from './ScreenFailed.vue'
import SkeletonRows from './widgets/SkeletonRows.vue'

const known = new WeakMap<ScreenLoader, Component>()

/** A screen whose code is there before it first shows is drawn whole. */
export async function preload(load: ScreenLoader) {
  const { default: screen } = await load()
  if (!known.has(load)) known.set(load, screen as Component)
}

/** A screen or panel whose code comes when it first shows. */
export function lazy<Screen extends object>(load: () => Promise<{ default: Screen }>) {
  const component =
    known.get(load) ??
    defineAsyncComponent({
      loader: load as () => Promise<Component>,
      loadingComponent: SkeletonRows,
      errorComponent: ScreenFailed,
      onError: (_error, retry, fail, attempts) => (attempts < 2 ? retry() : fail()),
    })
  known.set(load, component)
  return component as Screen
}
