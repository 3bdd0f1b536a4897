// Names the widgets that templates take without an import: until then a fresh clone would be full of type errors.
import { resolveConfig } from 'vite'

await resolveConfig({}, 'build')
