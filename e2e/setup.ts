import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium } from 'playwright-core'
import type { TestProject } from 'vitest/node'
import { buildDemo, chromiumPath } from '../build/tools.mjs'

declare module 'vitest' {
  interface ProvidedContext {
    browser: string
    site: string
  }
}

/** One browser for all test files, and one build of the app: the one in SITE, or else a fresh one. */
export default async function setup({ provide }: TestProject) {
  const own = process.env.SITE ? undefined : await mkdtemp(join(tmpdir(), 'quorvel-'))
  if (own) await buildDemo(own)
  const browser = await chromium.launchServer({
    executablePath: chromiumPath(),
    args: [
      '--disable-background-networking',
      '--disable-component-update',
      '--disable-quic',
      '--disable-sync',
      '--no-first-run',
    ],
  })
  provide('site', own ?? process.env.SITE!)
  provide('browser', browser.wsEndpoint())
  return async () => {
    await browser.close()
    if (own) await rm(own, { recursive: true })
  }
}
