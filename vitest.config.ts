import { defineConfig } from 'vitest/config'

const app = './vite.config.ts'

export default defineConfig({
  test: {
    projects: [
      {
        extends: app,
        test: {
          name: 'app',
          include: ['src/**/*.test.ts'],
          environment: 'happy-dom',
          // A document for each file, but no thread of its own: half the time.
          pool: 'vmThreads',
          // Vant's modules bring their styles along.
          server: { deps: { inline: ['vant'] } },
          // Whole forms take their time on a busy machine.
          testTimeout: 20_000,
        },
      },
      {
        extends: app,
        test: {
          name: 'server',
          include: ['{server,build}/**/*.test.ts'],
          pool: 'threads',
          // The first request fills the demo companies.
          testTimeout: 20_000,
        },
      },
    ],
  },
})
