// Limits how much the screens load over the network: `tsx build/sizes.ts <folder of a build with its manifest>`.
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import type { Manifest } from 'vite'

/** Limits in kilobytes, compressed. */
const LOGIN = 100
const HOME = 60
const SCREEN = 15
/** Files that at least this many screens load are shared, and do not count for a single screen. */
const COMMON = 3

const folder = process.argv[2]
const manifest = JSON.parse(readFileSync(join(folder, '.vite/manifest.json'), 'utf8')) as Manifest

/** The files that a chunk needs to run. Files that it loads later do not count. */
function filesOf(key: string, seen = new Set<string>()): Set<string> {
  if (seen.has(key)) return new Set()
  seen.add(key)
  const { file, css = [], imports = [] } = manifest[key]
  return new Set([file, ...css, ...imports.flatMap((one) => [...filesOf(one, seen)])])
}

const kilobytes = (files: Iterable<string>) =>
  [...files].reduce((sum, file) => sum + gzipSync(readFileSync(join(folder, file))).length, 0) / 1000

const start = filesOf('index.html')
const added = (key: string) => new Set([...filesOf(key)].filter((file) => !start.has(file)))
const screens = new Map((manifest['index.html'].dynamicImports ?? []).map((key) => [key, added(key)]))

const uses = new Map<string, number>()
for (const file of [...screens.values()].flatMap((files) => [...files])) uses.set(file, (uses.get(file) ?? 0) + 1)

// The login screen is part of start-up.
const costs = [{ name: 'Login', size: kilobytes(start), limit: LOGIN }]
for (const [name, files] of screens) {
  const home = name === 'src/home/Home.vue'
  const own = [...files].filter((file) => home || uses.get(file)! < COMMON)
  costs.push({ name, size: kilobytes(own), limit: home ? HOME : SCREEN })
}

const tooBig = costs.filter(({ size, limit }) => size > limit)
for (const { name, size, limit } of tooBig) console.log(`${name}: ${size.toFixed(1)} KB, at most ${limit}`)
console.log(`The login screen loads ${costs[0].size.toFixed(1)} KB.`)
process.exit(tooBig.length ? 1 : 0)
