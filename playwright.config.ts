import { availableParallelism, totalmem } from 'node:os'
import { defineConfig } from '@playwright/test'
import { chromiumPath } from './build/tools.mjs'

/** What a browser and the server beside it may take. */
const MEMORY = 1e9
/** A busy machine may take this long for what is there at once on any other. */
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
      // The people of a test take turns, so their pages share a process: that costs a sixth less.
      args: ['--renderer-process-limit=1', '--num-raster-threads=1'],
    },
  },
})
