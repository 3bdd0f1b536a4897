import { resolve } from 'node:path'
import type { Rolldown } from 'vite'

/** Returns all modules that the entries import, directly or indirectly, and the entries themselves. */
function dependenciesOf(entries: string[], modules: Rolldown.ChunkingContext) {
  const found = new Set<string>()
  const queue = entries.map((entry) => resolve(entry))
  for (let id = queue.pop(); id; id = queue.pop()) {
    if (found.has(id)) continue
    found.add(id)
    queue.push(...(modules.getModuleInfo(id)?.importedIds ?? []))
  }
  return found
}

function isNeededBy(...entries: string[]) {
  let all: Set<string> | undefined
  return (id: string, modules: Rolldown.ChunkingContext) => (all ??= dependenciesOf(entries, modules)).has(id)
}

/**
 * Groups modules into files. Each file costs a round trip, which is slow on phones, and without groups each small module could
 * become a file. The groups are: start-up with the login screen, modules that Home shares with other screens, and modules that
 * many documents share. All other modules are split by the screens that use them.
 */
export function chunks(): Rolldown.CodeSplittingOptions {
  const start = isNeededBy('index.html', 'src/account/Login.vue')
  const home = isNeededBy('src/home/Home.vue')

  return {
    groups: [
      { name: (id, modules) => (start(id, modules) ? 'start' : null), debugName: 'start', priority: 3 },
      { name: (id, modules) => (home(id, modules) ? 'home' : null), debugName: 'home', minShareCount: 2, priority: 2 },
      { name: 'documents', test: /node_modules\/@?vant|src\/(shell|components|masterdata|kits)/, minShareCount: 4 },
    ],
  }
}
