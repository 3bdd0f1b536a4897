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
          // Vant's modules bring their styles along.
          server: { deps: { inline: ['vant'] } },
          // Whole forms take their time on a busy machine.
          testTimeout: 20_000,
        },
      },
      // The first request fills the demo companies.
      { extends: app, test: { name: 'server', include: ['{server,build}/**/*.test.ts'], testTimeout: 20_000 } },
    ],
  },
})
