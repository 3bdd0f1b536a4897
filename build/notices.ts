import { readFileSync } from 'node:fs'
import type { Plugin, Rolldown } from 'vite'

export const LICENCES = 'licences.md'

/** Adds files of packages, such as notices, to the licences that the build collects. */
export const notices = (...files: string[]): Plugin => ({
  name: 'notices',
  generateBundle: {
    order: 'post',
    handler(_options, bundle) {
      const licences = bundle[LICENCES] as Rolldown.OutputAsset
      licences.source += files.map((file) => `\n## ${file}\n\n${readFileSync(`node_modules/${file}`, 'utf8').trim()}\n`).join('')
    },
  },
})
