import { availableParallelism } from 'node:os'
import { defineConfig } from 'vitest/config'

// Show the library's warnings in all environments.
process.env.NODE_ENV = 'test'

const app = './vite.config.ts'

/** Long, so that only hanging tests time out: a busy machine may be slow. */
const TIMEOUT = 10 * 60_000
const timeouts = { testTimeout: TIMEOUT, hookTimeout: TIMEOUT, expect: { poll: { timeout: TIMEOUT / 2, interval: 10 } } }

export default defineConfig({
  test: {
    // With a single worker, all files would run in the same document.
    maxWorkers: Math.max(2, availableParallelism() - 1),
    projects: [
      {
        extends: app,
        test: {
          name: 'app',
          include: ['src/**/*.test.ts'],
          environment: 'happy-dom',
          // Gives each file its own document, but no thread of its own: the tests then take a fifth of the time.
          pool: 'vmThreads',
          // Vant's modules import styles, which only Vite can process.
          server: { deps: { inline: ['vant'] } },
          ...timeouts,
        },
      },
      {
        extends: app,
        test: {
          name: 'server',
          include: ['{server,build}/**/*.test.ts'],
          pool: 'threads',
          // Files run one after another in the same worker. The setup file resets the demo data for each of them.
          isolate: false,
          setupFiles: 'server/freshData.ts',
          ...timeouts,
        },
      },
    ],
  },
})
