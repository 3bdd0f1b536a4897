import { expect } from 'vitest'
import { routes } from '../src/areas'
import { browser, origin, phone, signedIn, test } from './app'

type Answer = [body: string, status: number]

/** Each request gets the next of them. */
const answers: Record<string, Answer[]> = {
  'with nothing of use': [['', 200], ['null', 200], ['Internal Server Error', 500], ['<!doctype html><h1>Bad Gateway</h1>', 200]],
  'without data': [['{"status":200,"message":"","data":null}', 200]],
  'with an empty list': [['{"status":200,"message":"","data":[]}', 200]],
}

/** Every address of the app, with a number for each parameter. */
const paths = Object.entries(routes).map(([name, { path }]) =>
  (path ?? (name.startsWith('/') ? name : `/${name}`)).replace(/:\w+\??/g, '1'),
)

test.concurrent.for(Object.entries(answers))(
  'every screen survives a server that answers %s',
  async ([, list]) => {
    const context = await browser.newContext({ ...phone, storageState: await signedIn('admin') })
    await context.addInitScript((answers: Answer[]) => {
      let requests = 0
      window.fetch = async () => {
        const [body, status] = answers[requests++ % answers.length]
        return new Response(body, { status })
      }
    }, list)
    const page = await context.newPage()
    const faults: string[] = []
    let path = '/home'
    page.on('pageerror', (error) => faults.push(`${path}: ${error.stack ?? error.message}`))
    page.on('console', (message) => {
      if (message.type() === 'error') faults.push(`${path}: ${message.text()}`)
    })
    await page.goto(`${origin}/#${path}`)
    for (path of paths) {
      const state = await page.evaluate(visit, path)
      if (state) faults.push(`${path}: ${state}`)
    }
    await context.close()
    expect(faults).toEqual([])
  },
)

/** Runs in the page: opens an address, waits until the screen has settled, and says what keeps a user from going on. */
async function visit(path: string) {
  const pause = (time: number) => new Promise((resolve) => setTimeout(resolve, time))
  const waiting = () => document.querySelector('[aria-label="加载中"], .app-loading')
  const text = () => document.querySelector<HTMLElement>('.app')?.innerText.trim()

  // Some screens may be left for Home only: then the second try starts from there.
  for (let tries = 0; tries < 2 && location.hash !== `#${path}`; tries++) {
    location.hash = path
    await pause(30)
  }
  for (let tries = 0; tries < 100 && (waiting() || !text()); tries++) await pause(20)
  await pause(30)
  if (waiting()) return 'still loading'
  if (!text()) return 'blank'
  for (let tries = 0; tries < 10; tries++) {
    const button = document.querySelector<HTMLElement>('.van-dialog__confirm')
    // A closed alert stays in the page, unseen.
    if (!button?.offsetWidth) return ''
    button.click()
    await pause(100)
  }
  return 'an alert that does not go away'
}
