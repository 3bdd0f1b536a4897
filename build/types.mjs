// Names the widgets that templates take without an import, as they are now: without that a fresh clone would be full of type
// errors. A build does the same, and adds those of Vant.
import './node.mjs'
import { rmSync } from 'node:fs'

// The plugin writes the list only where there is none.
rmSync(new URL('../src/components.d.ts', import.meta.url), { force: true })
const { resolveConfig } = await import('vite')
await resolveConfig({}, 'build')
