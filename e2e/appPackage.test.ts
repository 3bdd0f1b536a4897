/*
 * Builds the app in Vite's mode `app` into a given folder, then either opens the result from disk
 * and signs in against the worker's server, or expects the build to fail because of its settings.
 */
import { readFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { npx } from '../build/tools.mjs'
import { enter, expect, test } from './app'

const buildPackage = (folder: string, address: string, settings = {}) =>
  npx('vite', ['build', '--mode', 'app', '--outDir', folder, '--emptyOutDir', '--bypass-lock', '--logLevel', 'error'], {
    env: { ...process.env, QUORVEL_API_ORIGIN: address, ...settings },
  })

test('the app package starts from local files and reaches its server', async ({ openApp, server }, test) => {
  const folder = test.outputPath('app')
  await buildPackage(folder, server.origin)
  expect(JSON.parse(await readFile(join(folder, 'manifest.json'), 'utf8'))).toMatchObject({
    launch_path: 'index.html',
    screenOrientation: ['portrait-primary'],
  })

  const user = await openApp({ page: `file://${folder}/index.html` })
  // Uses the login screen, since the stored sessions of `openApp` belong to the origin of the
  // server, not to a local file.
  await enter(user, 'sales')
  await user.see('首页')
})

test('building the app package fails without a server address, and with relative addresses in other settings', async () => {
  const none = join(tmpdir(), 'quorvel-none')
  await expect(buildPackage(none, '')).rejects.toThrow('set QUORVEL_API_ORIGIN')
  const relative = { QUORVEL_HELP_DOCS: '/help/', QUORVEL_SERVICE_LINK: 'https://service.example.com/' }
  // The line has to end right after QUORVEL_HELP_DOCS, so the absolute QUORVEL_SERVICE_LINK must
  // not be listed behind it.
  await expect(buildPackage(none, 'https://business.example.com', relative)).rejects.toThrow(/in QUORVEL_HELP_DOCS\.$/m)
})
