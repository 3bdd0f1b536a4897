import { readFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { npx } from '../build/tools.mjs'
import { enter, expect, test } from './app'

const buildPackage = (folder: string, address: string) =>
  npx('vite', ['build', '--mode', 'app', '--outDir', folder, '--emptyOutDir', '--bypass-lock', '--logLevel', 'error'], {
    env: { ...process.env, QUORVEL_API_ORIGIN: address },
  })

test('the app package starts from local files and reaches its server', async ({ openApp, server }, test) => {
  const folder = test.outputPath('app')
  await buildPackage(folder, server.origin)
  expect(JSON.parse(await readFile(join(folder, 'manifest.json'), 'utf8'))).toMatchObject({
    launch_path: 'index.html',
    screenOrientation: ['portrait-primary'],
  })

  const user = await openApp({ page: `file://${folder}/index.html` })
  await enter(user, 'sales')
  await user.see('首页')
})

test('there is no app package without the address of a server', async () => {
  await expect(buildPackage(join(tmpdir(), 'quorvel-none'), '')).rejects.toThrow('set QUORVEL_API_ORIGIN')
})
