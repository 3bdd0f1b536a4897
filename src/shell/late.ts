import { defineAsyncComponent, type Component } from 'vue'
import PlainScreen from './PlainScreen.vue'
import type { ScreenLoader } from './routeTable'
import ScreenFailed from './ScreenFailed.vue'
import SkeletonRows from './widgets/SkeletonRows.vue'

const known = new WeakMap<ScreenLoader, Component>()

/** A screen or panel whose code comes when it first shows. One that is still to come is a plain page. */
export function late<Screen extends object>(load?: () => Promise<{ default: Screen }>) {
  if (!load) return PlainScreen as unknown as Screen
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
