import { onBeforeUnmount, onMounted, ref, type Ref } from 'vue'

/** True after the user has scrolled down, until they scroll up. Floating buttons are hidden then, to show more of the list. */
export function useScrolledDown(root: Readonly<Ref<HTMLElement | null>>) {
  const down = ref(false)
  let area: Element | null | undefined
  let last = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  function update() {
    const now = area?.scrollTop ?? 0
    // Restoring the scroll position of a screen does not count.
    if (now === last) return
    down.value = now > last
    last = now
  }

  /** Throttled to one update in 200 ms, with a last one after the final movement. */
  function scrolled() {
    if (timer) return
    update()
    timer = setTimeout(() => {
      timer = undefined
      if (area && area.scrollTop !== last) scrolled()
    }, 200)
  }

  onMounted(() => {
    area = root.value?.closest('.app-main')
    area?.addEventListener('scroll', scrolled, { passive: true })
  })
  onBeforeUnmount(() => {
    area?.removeEventListener('scroll', scrolled)
    clearTimeout(timer)
  })
  return down
}
