import { resolve } from 'node:path'
import type { Rolldown } from 'vite'

/** All that must be there before any of these modules can run. */
function neededBy(entries: string[], modules: Rolldown.ChunkingContext) {
  const found = new Set<string>()
  const waiting = entries.map((entry) => resolve(entry))
  for (let id = waiting.pop(); id; id = waiting.pop()) {
    if (found.has(id)) continue
    found.add(id)
    waiting.push(...(modules.getModuleInfo(id)?.importedIds ?? []))
  }
  return found
}

function needs(...entries: string[]) {
  let all: Set<string> | undefined
  return (id: string, modules: Rolldown.ChunkingContext) => (all ??= neededBy(entries, modules)).has(id)
}

/**
 * On a phone every file costs a trip, and left alone each small piece would be one. So the login screen comes with the start,
 * what Home shares with other screens comes in one file, and what many documents are made of in another. Everything else is
 * split by who uses it.
 */
export function chunks(): Rolldown.CodeSplittingOptions {
  const start = needs('index.html', 'src/account/Login.vue')
  const home = needs('src/home/Home.vue')

  return {
    groups: [
      { name: (id, modules) => (start(id, modules) ? 'start' : null), debugName: 'start', priority: 3 },
      { name: (id, modules) => (home(id, modules) ? 'home' : null), debugName: 'home', minShareCount: 2, priority: 2 },
      { name: 'documents', test: /node_modules\/@?vant|src\/(shell|components|masterdata|kits)/, minShareCount: 4 },
    ],
  }
}
