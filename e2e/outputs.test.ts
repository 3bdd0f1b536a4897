import { mkdtemp, readdir, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, inject, onTestFinished } from 'vitest'
import { npx } from '../build/tools.mjs'
import { enter, origin, test } from './app'

const buildPackage = (folder: string, address: string) =>
  npx('vite', ['build', '--mode', 'app', '--outDir', folder, '--emptyOutDir', '--bypass-lock', '--logLevel', 'error'], {
    env: { ...process.env, QUORVEL_API_ORIGIN: address },
  })

test('the app package starts from local files and reaches its server', async ({ openApp }) => {
  const folder = await mkdtemp(join(tmpdir(), 'quorvel-app-'))
  onTestFinished(() => rm(folder, { recursive: true }))
  await buildPackage(folder, origin)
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

test('the site works from any folder of a web server', async ({ openApp }) => {
  const { page, see } = await openApp()
  await page.route(`${origin}/some/folder/**`, (route) => {
    const file = new URL(route.request().url()).pathname.replace('/some/folder/', '') || 'index.html'
    return route.fulfill({ path: join(inject('site'), file) })
  })
  await page.goto(`${origin}/some/folder/`)
  await see('密码登录')
})

test('the code holds no syntax that the phones in use cannot read', async () => {
  const folder = join(inject('site'), 'assets')
  const scripts = (await readdir(folder)).filter((file) => file.endsWith('.js'))
  const codes = await Promise.all(scripts.map(async (file) => [file, await readFile(join(folder, file), 'utf8')]))
  // The build lowers syntax, except within regular expressions.
  expect(codes.filter(([, code]) => /\(\?<[=!]/.test(code!)).map(([file]) => file)).toEqual([])
})
