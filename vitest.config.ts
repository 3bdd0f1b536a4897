import { availableParallelism } from 'node:os'
import { defineConfig } from 'vitest/config'

// Tests see the warnings of the library, whatever the environment is for.
process.env.NODE_ENV = 'test'

const app = './vite.config.ts'

/** Only what hangs is to be ended: a busy machine takes its time. */
const PATIENCE = 10 * 60_000
const patience = { testTimeout: PATIENCE, hookTimeout: PATIENCE, expect: { poll: { timeout: PATIENCE / 2, interval: 10 } } }

export default defineConfig({
  test: {
    // A single worker would run all files in one document.
    maxWorkers: Math.max(2, availableParallelism() - 1),
    projects: [
      {
        extends: app,
        test: {
          name: 'app',
          include: ['src/**/*.test.ts'],
          environment: 'happy-dom',
          // A document for each file, but no thread of its own: that takes a fifth of the time.
          pool: 'vmThreads',
          // Vant's modules bring their styles along.
          server: { deps: { inline: ['vant'] } },
          ...patience,
        },
      },
      {
        extends: app,
        test: {
          name: 'server',
          include: ['{server,build}/**/*.test.ts'],
          pool: 'threads',
          // One test file after another shares a worker and its demo data, which it finds as it was at the start.
          isolate: false,
          setupFiles: 'server/freshData.ts',
          ...patience,
        },
      },
    ],
  },
})
