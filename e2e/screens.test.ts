import { routes } from '../src/areas'
import { expect, test } from './app'

type Answer = [body: string, status: number]

/** Responses for the requests of a screen, in turn. An empty list stands for the real responses with all numbers as texts. */
const answers: Record<string, Answer[]> = {
  'invalid responses': [['', 200], ['null', 200], ['Internal Server Error', 500], ['<!doctype html><h1>Bad Gateway</h1>', 200]],
  'no data': [['{"status":200,"message":"","data":null}', 200]],
  'records with only an id': [['{"status":200,"message":"","data":{"id":1,"list":[{"id":1}]}}', 200]],
  'an empty list': [['{"status":200,"message":"","data":[]}', 200]],
  'amounts and codes as texts': [],
}

/** Paths of all routes, with 1 for each parameter. */
const paths = Object.entries(routes).map(([name, { path }]) =>
  (path ?? (name.startsWith('/') ? name : `/${name}`)).replace(/:\w+\??/g, '1'),
)
/** Number of parallel tests. Each one opens some of the screens with all responses, since loading their code takes longest. */
const PARTS = 6
const size = Math.ceil(paths.length / PARTS)

test.describe.configure({ mode: 'parallel' })

for (let part = 0; part < PARTS; part++) {
  const some = paths.slice(part * size, (part + 1) * size)
  test(`screens from ${some[0]} on open on the oldest phones with any server response`, async ({ browser, server }) => {
    const context = await browser.newContext({ storageState: await server.signIn('admin') })
    await context.addInitScript(oldPhone)
    const page = await context.newPage()
    const faults: string[] = []
    let answered = 'the start'
    const place = () => `${page.url().replace(/.*#/, '')} with ${answered}`
    page.on('pageerror', (error) => faults.push(`${place()}: ${error.stack ?? error.message}`))
    page.on('console', (message) => {
      if (message.type() === 'error') faults.push(`${place()}: ${message.text()}`)
    })
    await page.goto('/#/home')
    const ask = await page.evaluateHandle(() => window.fetch)
    for (const [name, list] of Object.entries(answers)) {
      answered = name
      if (list.length) await page.evaluate(answerWith, list)
      else {
        await ask.evaluate((ask) => (window.fetch = ask))
        await page.evaluate(numbersAsTexts)
      }
      for (const fault of await page.evaluate(visitAll, some)) faults.push(`${fault} with ${name}`)
    }
    await context.close()
    expect(faults).toEqual([])
  })
}

test('cards are the same if the server sends amounts and codes as texts', async ({ openApp }) => {
  const [numbers, texts] = await Promise.all([0, 1].map(() => openApp({ as: 'admin', at: '/mine' })))
  await texts.page.addInitScript(numbersAsTexts)
  await texts.page.reload()
  for (const path of ['/Order', '/Settlement', '/deliver', '/processing', '/inInventory']) {
    await Promise.all([numbers.visit(path), texts.visit(path)])
    const card = ({ page }: typeof texts) => page.locator('.doc-card').first()
    await expect(card(texts)).toHaveText(await card(numbers).innerText(), { useInnerText: true })
  }
})

test('titles and avatars are not cut off if the phone uses a larger font size', async ({ openApp }) => {
  const { page, see } = await openApp({ as: 'admin', at: '/seller' })
  await see(/^电话/)
  await page.addStyleTag({ content: 'html { text-size-adjust: 150% !important }' })
  const cut = await page.locator('h1, .avatar').evaluateAll((boxes) =>
    boxes
      .filter((box) => box.scrollHeight > box.clientHeight + 1 || box.scrollWidth > box.clientWidth + 1)
      .map(({ textContent }) => textContent))
  expect(cut).toEqual([])
})

/** Runs in the page: replaces all server responses. */
function answerWith(answers: Answer[]) {
  let requests = 0
  window.fetch = async () => {
    const [body, status] = answers[requests++ % answers.length]
    return new Response(body, { status })
  }
}

/** Runs in the page: turns all numbers in responses into texts, except ids. */
function numbersAsTexts() {
  const ask = window.fetch
  window.fetch = async (...request) => {
    const { data, ...envelope } = await (await ask(...request)).json()
    const texts = JSON.stringify({ data }).replace(/"(\w+)":(-?[\d.]+)(?=[,}])/g, (field, key: string, number: string) =>
      /id$/i.test(key) ? field : `"${key}":"${number}"`)
    return new Response(JSON.stringify({ ...envelope, ...JSON.parse(texts) }))
  }
}

/** Runs in the page: removes functions that the oldest supported web views do not have. */
function oldPhone() {
  const missing: [object, string[]][] = [
    [Object, ['hasOwn', 'groupBy']],
    [Map, ['groupBy']],
    [Promise, ['try', 'withResolvers']],
    [Array, ['fromAsync']],
    [Array.prototype, ['at', 'findLast', 'findLastIndex', 'toReversed', 'toSorted', 'toSpliced', 'with']],
    [String.prototype, ['at', 'isWellFormed', 'toWellFormed']],
    [AbortSignal, ['any', 'timeout']],
    [URL, ['canParse', 'parse']],
    [Crypto.prototype, ['randomUUID']],
    [window, ['structuredClone', 'requestIdleCallback', 'createImageBitmap', 'OffscreenCanvas', 'BroadcastChannel', 'WeakRef']],
  ]
  for (const [owner, names] of missing) for (const name of names) Reflect.deleteProperty(owner, name)
}

/** Runs in the page: opens each path, waits until the screen has loaded, and returns the problems that a user would have. */
async function visitAll(paths: string[]) {
  const pause = (time: number) => new Promise((resolve) => setTimeout(resolve, time))
  const waiting = () => document.querySelector('[aria-label="加载中"], .app-loading')
  const text = () => document.querySelector<HTMLElement>('.app')?.innerText.trim()

  async function visit(path: string) {
    // Some screens can only be left for Home. The second attempt then starts from there.
    for (let tries = 0; tries < 2 && location.hash !== `#${path}`; tries++) {
      location.hash = path
      await pause(30)
    }
    // One request may trigger another, so the screen has to be idle several times in a row.
    let calm = 0
    for (let tries = 0; tries < 400 && calm < 3; tries++) {
      await pause(20)
      calm = waiting() || !text() ? 0 : calm + 1
    }
    if (calm < 3) return waiting() ? 'still loading' : 'blank'
    const odd = /.*(undefined|null|NaN|\[object|Invalid Date).*/.exec(text() ?? '')
    if (odd) return `shows "${odd[0]}"`
    for (let tries = 0; tries < 10; tries++) {
      const button = document.querySelector<HTMLElement>('.van-dialog__confirm')
      // A closed alert stays in the DOM, but is hidden.
      if (!button?.offsetWidth) return ''
      button.click()
      await pause(100)
    }
    return 'an alert that does not go away'
  }

  const faults: string[] = []
  for (const path of paths) {
    const state = await visit(path)
    if (state) faults.push(`${path}: ${state}`)
  }
  return faults
}
