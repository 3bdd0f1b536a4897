import { resolve } from 'node:path'
import type { Rolldown } from 'vite'

/** All that a module needs before it can run. */
function neededBy(entry: string, modules: Rolldown.ChunkingContext) {
  const found = new Set<string>()
  const waiting = [entry]
  for (let id = waiting.pop(); id; id = waiting.pop()) {
    if (found.has(id)) continue
    found.add(id)
    waiting.push(...(modules.getModuleInfo(id)?.importedIds ?? []))
  }
  return found
}

/**
 * On a phone every file costs a trip, and left alone each widget would be one. So those that many screens use come
 * together, and apart from them the few that the login screen needs. Everything else is split by who uses it.
 */
export function chunks(): Rolldown.CodeSplittingOptions {
  let login: Set<string> | undefined
  const forLogin = (id: string, modules: Rolldown.ChunkingContext) =>
    (login ??= neededBy(resolve('src/account/Login.vue'), modules)).has(id)

  return {
    groups: [
      { name: 'start', tags: ['$initial'], priority: 3 },
      { name: (id, modules) => (forLogin(id, modules) ? 'login' : null), debugName: 'login', minShareCount: 2, priority: 2 },
      { name: 'widgets', test: /node_modules\/@?vant|src\/shell\/widgets/, minShareCount: 3, priority: 1 },
    ],
  }
}
