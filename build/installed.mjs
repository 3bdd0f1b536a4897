// npm runs this whenever it has changed the packages.
import { rmSync } from 'node:fs'
import { noteFiles } from './tools.mjs'

noteFiles()
// Other versions may find faults in what has passed already.
rmSync('node_modules/.cache', { force: true, recursive: true })
