/*
 * Checks the results of the build rather than single screens. One part builds the app package with
 * vite, with the server address passed in the environment, and opens it from disk. The other part
 * takes the finished site from the folder in SITE, serves it below a subfolder and searches its
 * scripts for lookbehind expressions.
 */
import { readdir, readFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { npx } from '../build/tools.mjs'
import { enter, expect, test } from './app'

const buildPackage = (folder: string, address: string) =>
  npx('vite', ['build', '--mode', 'app', '--outDir', folder, '--emptyOutDir', '--bypass-lock', '--logLevel', 'error'], {
    env: { ...process.env, QUORVEL_API_ORIGIN: address },
  })

// The second parameter is the info object of the running test and hides the imported test function
// in this body.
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

test('the site works from any folder of a web server', async ({ openApp }) => {
  const { page, see } = await openApp()
  await page.route('/some/folder/**', (route) => {
    // Maps the address to a file of the site: /some/folder/assets/a.js becomes assets/a.js, and
    // the bare folder leaves an empty string, which becomes index.html.
    const file = new URL(route.request().url()).pathname.replace('/some/folder/', '') || 'index.html'
    return route.fulfill({ path: join(process.env.SITE!, file) })
  })
  await page.goto('/some/folder/')
  await see('密码登录')
})

test('the code holds no syntax that the phones in use cannot read', async () => {
  const folder = join(process.env.SITE!, 'assets')
  const scripts = (await readdir(folder)).filter((file) => file.endsWith('.js'))
  const codes = await Promise.all(scripts.map(async (file) => [file, await readFile(join(folder, file), 'utf8')]))
  // The build lowers syntax, except within regular expressions.
  expect(codes.filter(([, code]) => /\(\?<[=!]/.test(code!)).map(([file]) => file)).toEqual([])
})
