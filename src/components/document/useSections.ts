import { reactive } from 'vue'

/**
 * Tracks which sections of a detail are open. Of the sections in `oneOf`, only one is open at a time.
 * `<DocSection v-bind="sections.of('settled')">`
 */
export function useSections(oneOf: readonly string[]) {
  const open = reactive(new Set<string>())

  /** Opens a section and closes those in `oneOf`. */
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
