import { onBeforeUnmount, onMounted, ref, type Ref } from 'vue'

/** True after the user has scrolled down, until the way up again: what floats over a list then makes room for it. */
export function useScrolledDown(root: Readonly<Ref<HTMLElement | null>>) {
  const down = ref(false)
  let area: Element | null | undefined
  let last = 0
  let wait: ReturnType<typeof setTimeout> | undefined

  function look() {
    const now = area?.scrollTop ?? 0
    // A screen that is shown again is put back to its place: that is no movement.
    if (now === last) return
    down.value = now > last
    last = now
  }

  /** At most one look in 200 ms, and one after the last movement. */
  function scrolled() {
    if (wait) return
    look()
    wait = setTimeout(() => {
      wait = undefined
      if (area && area.scrollTop !== last) scrolled()
    }, 200)
  }

  onMounted(() => {
    area = root.value?.closest('.app-main')
    area?.addEventListener('scroll', scrolled, { passive: true })
  })
  onBeforeUnmount(() => {
    area?.removeEventListener('scroll', scrolled)
    clearTimeout(wait)
  })
  return down
}
