// Writes the types of the widgets that templates use without an import. A fresh clone would be full of type errors without them.
// A build does the same, and adds the types of Vant's widgets.
import './node.mjs'
import { rmSync } from 'node:fs'

// The plugin writes the file only if there is none.
rmSync(new URL('../src/components.d.ts', import.meta.url), { force: true })
const { resolveConfig } = await import('vite')
await resolveConfig({}, 'build')
