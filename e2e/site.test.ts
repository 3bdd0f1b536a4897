/*
 * Checks the built site in the folder that `SITE` names: it must run below any path, keep its
 * script hashes across releases, and contain only syntax that old phones can parse. The first two
 * tests serve the files to the browser through intercepted routes. The last one reads the scripts
 * as text.
 */
import { createHash } from 'node:crypto'
import { readdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, test } from './app'

test('the site works from any folder of a web server', async ({ openApp }) => {
  const { page, see } = await openApp()
  await page.route('/some/folder/**', (route) => {
    // `/some/folder/assets/x.js` becomes `assets/x.js`. The bare folder leaves an empty name,
    // which stands for `index.html`.
    const file = new URL(route.request().url()).pathname.replace('/some/folder/', '') || 'index.html'
    return route.fulfill({ path: join(process.env.SITE!, file) })
  })
  await page.goto('/some/folder/')
  await see('密码登录')
})

test('a Content-Security-Policy with script hashes stays valid for the next release', async ({ openApp }) => {
  const body = await readFile(join(process.env.SITE!, 'index.html'), 'utf8')
  // The hashes come from a page with changed asset paths, as in another release, but the browser
  // gets the unchanged `body`. They match only if no inline script contains such a path.
  const scripts = [...body.replaceAll('assets/', 'assets/next/').matchAll(/<script>(.*?)<\/script>/gs)]
  const hashes = scripts.map(([, script]) => `'sha256-${createHash('sha256').update(script!).digest('base64')}'`)
  const headers = { 'Content-Security-Policy': `script-src 'self' ${hashes.join(' ')}` }
  const { page, openAfresh, see } = await openApp({ as: 'boss', at: '/mine' })
  await page.route((url) => url.pathname === '/', (route) => route.fulfill({ contentType: 'text/html', headers, body }))
  // The browser logs an error for each blocked script.
  await openAfresh('/Home')
  await see('公司简报')
})

test('the code has no syntax that the oldest supported phones cannot parse', async () => {
  const folder = join(process.env.SITE!, 'assets')
  const scripts = (await readdir(folder)).filter((file) => file.endsWith('.js'))
  const codes = await Promise.all(scripts.map(async (file) => [file, await readFile(join(folder, file), 'utf8')]))
  // The build transpiles syntax, except in regular expressions.
  expect(codes.filter(([, code]) => /\(\?<[=!]/.test(code!)).map(([file]) => file)).toEqual([])
})
