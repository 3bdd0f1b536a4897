import { onScopeDispose, toValue, watchEffect, type MaybeRefOrGetter } from 'vue'
import { usePlace, type TitleButton } from './visits'

/** The title of the screen or panel that calls it, in place of its route's. */
export function useTitle(title: MaybeRefOrGetter<string | undefined>) {
  const place = usePlace()
  watchEffect(() => {
    place.title = toValue(title) ?? place.title
  })
}

/** The title-bar button of the screen or panel that calls it; the one beneath comes back afterwards. */
export function useTitleButton(button: MaybeRefOrGetter<TitleButton | undefined>) {
  const place = usePlace()
  watchEffect(() => {
    place.button = toValue(button)
  })
  onScopeDispose(() => {
    place.button = undefined
  })
}
