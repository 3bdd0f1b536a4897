import { availableParallelism, totalmem } from 'node:os'
import { defineConfig } from '@playwright/test'
import { chromiumPath } from './build/tools.mjs'

/** Bytes for a browser and its server. */
const MEMORY = 1e9
/** Long, since a busy machine may be slow. */
const PATIENCE = 60_000

export default defineConfig({
  testDir: 'e2e',
  globalSetup: './e2e/setup.ts',
  preserveOutput: 'failures-only',
  workers: Math.max(1, Math.min(availableParallelism(), Math.floor(totalmem() / MEMORY))),
  timeout: 10 * PATIENCE,
  expect: { timeout: PATIENCE },
  use: {
    actionTimeout: PATIENCE,
    navigationTimeout: PATIENCE,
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
