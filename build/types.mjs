// Names the widgets that templates take without an import, as they are now: without that a fresh clone would be full of type
// errors. A build does the same, and adds those of Vant.
import { rmSync } from 'node:fs'
import { resolveConfig } from 'vite'

// The plugin writes the list only where there is none.
rmSync(new URL('../src/components.d.ts', import.meta.url), { force: true })
await resolveConfig({}, 'build')
