/*
 * Once the bundle is written, takes the final `index.html`, hashes its inline scripts and logs a
 * policy header that lists them.
 */
import { createHash } from 'node:crypto'
import type { Plugin, Rolldown } from 'vite'

const hashOf = (script: string) => `'sha256-${createHash('sha256').update(script).digest('base64')}'`

/** Prints the `Content-Security-Policy` that allows the page's inline scripts. */
export const scriptHashes = (): Plugin => ({
  name: 'script-hashes',
  apply: 'build',
  writeBundle: {
    order: 'post',
    handler(_options, bundle) {
      const { source } = bundle['index.html'] as Rolldown.OutputAsset
      // Matches only tags without attributes, so scripts with a `src` or `type` get no hash.
      // Browsers hash the exact text between the tags, too.
      const hashes = [...String(source).matchAll(/<script>(.*?)<\/script>/gs)].map(([, script]) => hashOf(script))
      this.environment.logger.info(`\nContent-Security-Policy: script-src 'self' ${hashes.join(' ')}`)
    },
  },
})
