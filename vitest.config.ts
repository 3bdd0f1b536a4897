import { defineConfig } from 'vitest/config'

const app = './vite.config.ts'

export default defineConfig({
  test: {
    projects: [
      { extends: app, test: { name: 'app', include: ['src/**/*.test.ts'], environment: 'happy-dom' } },
      { extends: app, test: { name: 'server', include: ['{server,build}/**/*.test.ts'] } },
    ],
  },
})
