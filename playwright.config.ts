import { availableParallelism, totalmem } from 'node:os'
import { defineConfig } from '@playwright/test'
import { chromiumPath } from './build/tools.mjs'

/** Bytes for a browser and its server. */
const MEMORY = 1e9
/** Long, since a busy machine may be slow. */
const TIMEOUT = 60_000

export default defineConfig({
  testDir: 'e2e',
  globalSetup: './e2e/setup.ts',
  preserveOutput: 'failures-only',
  workers: Math.max(1, Math.min(availableParallelism(), Math.floor(totalmem() / MEMORY))),
  timeout: 10 * TIMEOUT,
  expect: { timeout: TIMEOUT },
  use: {
    actionTimeout: TIMEOUT,
    navigationTimeout: TIMEOUT,
    viewport: { width: 375, height: 812 },
    hasTouch: true,
    isMobile: true,
    locale: 'zh-CN',
    screenshot: 'only-on-failure',
    launchOptions: {
      executablePath: chromiumPath(),
      // The users in a test take turns, so their pages can share a process, which saves a sixth of the time.
      args: ['--renderer-process-limit=1', '--num-raster-threads=1'],
    },
  },
})
