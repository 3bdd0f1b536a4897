import { reactive } from 'vue'

/**
 * Which sections of a detail are open. Of those named here only one at a time, the others as the user likes.
 * `<DocSection v-bind="sections.of('settled')">`
 */
export function useSections(oneOf: readonly string[]) {
  const open = reactive(new Set<string>())

  /** Opens a section that the user has come for. */
  function show(key: string) {
    for (const other of oneOf) open.delete(other)
    open.add(key)
  }

  function toggle(key: string) {
    if (open.has(key)) open.delete(key)
    else if (oneOf.includes(key)) show(key)
    else open.add(key)
  }

  return {
    show,
    of: (key: string) => ({ open: open.has(key), onToggle: () => toggle(key) }),
  }
}
