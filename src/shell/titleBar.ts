import { onScopeDispose, toValue, watchEffect, type MaybeRefOrGetter } from 'vue'
import { usePlace, type TitleButton } from './visits'

/** Replaces the route's title while the calling screen or panel is shown. */
export function useTitle(title: MaybeRefOrGetter<string | undefined>) {
  const place = usePlace()
  watchEffect(() => {
    place.title = toValue(title) ?? place.title
  })
}

/** Sets the title-bar button of the calling screen or panel, until the calling component is unmounted. */
export function useTitleButton(button: MaybeRefOrGetter<TitleButton | undefined>) {
  const place = usePlace()
  watchEffect(() => {
    place.button = toValue(button)
  })
  onScopeDispose(() => {
    place.button = undefined
  })
}
