import { reactive } from 'vue'

/**
 * Which sections of a detail are open. Of those named here only one at a time, the others as the user likes.
 * `<DocSection v-bind="sections.of('settled')">`
 */
export function useSections(oneOf: readonly string[]) {
  const open = reactive(new Set<string>())

  function show(key: string) {
    if (oneOf.includes(key)) for (const other of oneOf) open.delete(other)
    open.add(key)
  }

  return {
    show,
    of: (key: string) => ({
      open: open.has(key),
      onToggle: () => void (open.has(key) ? open.delete(key) : show(key)),
    }),
  }
}
