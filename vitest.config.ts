import { defineConfig } from 'vitest/config'

const app = './vite.config.ts'

export default defineConfig({
  test: {
    projects: [
      {
        extends: app,
        // Vant's modules bring their styles along.
        test: { name: 'app', include: ['src/**/*.test.ts'], environment: 'happy-dom', server: { deps: { inline: ['vant'] } } },
      },
      { extends: app, test: { name: 'server', include: ['{server,build}/**/*.test.ts'] } },
    ],
  },
})
