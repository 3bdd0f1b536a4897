// npm runs this script after it has changed the packages.
import { rmSync } from 'node:fs'
import { saveFileCount } from './tools.mjs'

saveFileCount()
// New versions of the tools may report errors in files that have already passed.
rmSync('node_modules/.cache', { force: true, recursive: true })
