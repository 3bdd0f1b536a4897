import { once } from 'node:events'
import { createServer, type AddressInfo } from 'node:net'
import { format } from 'node:util'
import { serve } from '@hono/node-server'
import { serveStatic } from '@hono/node-server/serve-static'
import { expect, test as base, type BrowserContext, type FrameLocator, type Locator, type Page } from '@playwright/test'
import { entriesOf, type LoginUser } from '../src/shell/sessionEntries'

export { expect }

/** Mobile numbers of the demo company's users, by role. */
const people = {
  admin: '13800000001',
  finance: '13800000002',
  sales: '13800000003',
  purchase: '13800000004',
  staff: '13800000005',
  purchaseHead: '13800000016',
  stock: '13800000006',
  cashier: '13800000007',
  approver: '13800000008',
  productionHead: '13800000020',
  boss: '13800000027',
  newcomer: '13800000009',
  /** Added by 同步员工 to the first company that a test registers. */
  recruit: '13800001000',
}
const PASSWORD = 'quorvel1'

export type Role = keyof typeof people

export interface Options {
  /** The signed-in user. If left out, the app starts on the login screen. */
  as?: Role
  /** Route path: `/orderInfo/12`. */
  at?: string
  /** Address of the page, if it is not the root of the server. */
  page?: string
  width?: number
}

/** Waits until the text of an element matches the pattern, and returns the number in its first group. */
export async function numberIn(element: Locator, pattern: RegExp) {
  let number: string | undefined
  await expect.poll(async () => (number = pattern.exec(await element.innerText())?.[1])).toBeDefined()
  return Number(number!.replace(/,/g, ''))
}

/** Figures of this month on Home, in 万. Skips cards with stale figures (`.former`), which are still loading. */
export async function onHome({ page, openAfresh }: User, ...labels: string[]) {
  await openAfresh('/Home')
  const figures = page.locator('dl > div:not(.former *)')
  return Promise.all(labels.map((label) => numberIn(figures.filter({ hasText: label }), /([\d.]+)万/)))
}

/** Actions and checks of a user, on a page or in a frame. */
export function userActions(page: Page | FrameLocator) {
  // Excludes elements that a user cannot tap, though Playwright finds them: below a panel, or in a closing sheet.
  const onTop = page.locator(':not(.covered *, [class*="leave-active"] *)')
  const shown = (text: string | RegExp) => page.getByText(text, { exact: true }).and(onTop).filter({ visible: true })
  const cards = page.locator('.doc-card')
  /** The first card in a list with this text. Lists of documents start with the newest. */
  const card = (text: string) => cards.filter({ hasText: text }).first()
  /** Types into the field with this placeholder. */
  const type = (placeholder: string, text: string) =>
    page.getByPlaceholder(placeholder).filter({ visible: true }).last().fill(text)
  /** Taps an element by its text. If there are several, taps the topmost. */
  const tap = (text: string | RegExp) => shown(text).last().click()
  /** Waits until the text is visible, then closes a toast that contains it, since the next toast may have the same text. */
  async function see(text: string | RegExp) {
    await page.getByText(text).filter({ visible: true }).first().waitFor()
    const messages = page.getByRole('status').filter({ visible: true, hasText: text })
    await messages.evaluateAll((toasts) => toasts.length && (window as PatchedWindow).endMessage?.())
  }
  /** Taps a button on the first card with this text. */
  const press = (text: string, button: string) => card(text).getByText(button, { exact: true }).click()
  return {
    tap,
    see,
    type,
    /** Searches a loaded list, and waits until only matching cards are left. */
    async search(placeholder: string, text: string) {
      await cards.first().waitFor()
      await type(placeholder, text)
      await expect(cards.filter({ hasNotText: text })).toHaveCount(0)
      await cards.first().waitFor()
    },
    /** Enters a number into the field with this label. Blurring the field formats the number. */
    async fill(label: string, number: string) {
      const field = page.getByLabel(label, { exact: true }).last()
      await field.focus()
      await field.fill(number)
      await field.blur()
    },
    card,
    press,
    /** Approves the newest document with this text, from its card in the list. */
    async agree(text: string) {
      await press(text, '同意')
      await tap('确定')
      await see('审批成功！')
    },
    /** Confirms an approved stock movement as the warehouse keeper, which changes the stock. */
    async confirm(text: string) {
      await card(text).getByRole('heading').click()
      await tap('确认')
      await tap('确定')
      await see('确认成功')
    },
  }
}

/** A user of the app. `page` is for everything that has no helper here. */
function user(page: Page) {
  const open = (path: string) => page.goto(`/#${path}`)
  return {
    page,
    ...userActions(page),
    open,
    /** Delays all responses of an operation until the returned function is called. */
    async hold(path: string) {
      let release = () => {}
      const held = new Promise<void>((done) => (release = done))
      await page.route(`**${path}**`, (route) => held.then(() => route.continue()))
      return release
    },
    /** Loses the next response of an operation: the server has processed the request, but the app sees a network error. */
    lose: (path: string) =>
      page.route(`**${path}**`, async (route) => {
        await route.fetch()
        await route.abort()
      }, { times: 1 }),
    /** Makes all further requests of an operation fail, by default with a rejection. `times` in `fault` limits their number. */
    spoil: (path: string, fault: object = { mode: 'refused' }) =>
      page.request.post('/test/fault', { data: { path, ...fault } }),
    /** Reloads the app at this path. */
    openAfresh: (path: string) => page.goto(`/?${Date.now()}#${path}`),
    /**
     * Opens a path from the tab 我的, since screens with `backPaths` redirect typed paths to Home. That can also happen to 我的
     * itself, but every screen opens from Home, too.
     */
    async visit(path: string) {
      await open('/mine')
      await page.locator('[aria-current=page]', { hasText: /首页|我的/ }).waitFor()
      await open(path)
    },
  }
}

export type User = ReturnType<typeof user>

/** Signs in on the login screen. */
export async function enter({ page, tap, type }: User, role: Role) {
  await type('请输入手机号', people[role])
  await type('请输入密码', PASSWORD)
  await page.getByRole('checkbox').first().click()
  await tap('登录')
  await page.waitForFunction(() => !!localStorage.getItem('token'))
}

type Session = Awaited<ReturnType<BrowserContext['storageState']>>

/** Starts the server in the process of the tests. Each worker has its own server, and runs one test file after another. */
async function startServer() {
  const probe = createServer().listen(0, '127.0.0.1')
  await once(probe, 'listening')
  const { port } = probe.address() as AddressInfo
  await new Promise((done) => probe.close(done))
  // The server reads these settings when it is imported.
  Object.assign(process.env, { PORT: String(port), TEST_AIDS: '1' })
  const { app } = await import('../server/app')
  app.use('/*', serveStatic({ root: process.env.SITE }))
  serve({ fetch: app.fetch, port, hostname: '127.0.0.1' })

  const origin = `http://127.0.0.1:${port}`
  const post = (path: string, body: object = {}) =>
    app.request(path, { method: 'POST', headers: { 'Content-Type': 'application/json' }, body: JSON.stringify(body) })

  const sessions = new Map<Role, Session>()
  let served: string | undefined
  return {
    origin,
    /** Returns the browser storage of a signed-in user, who has already seen the guides for new users. */
    async signIn(role: Role) {
      const cached = sessions.get(role)
      if (cached) return cached
      const answer = await post('/api/login/loginByMobile', { mobile: people[role], pwd: PASSWORD })
      const { data } = (await answer.json()) as { data: LoginUser }
      const entries = [...entriesOf(data), ...['newerStep', 'newerListStep', 'deliverCT'].map((key) => [key, '1'] as const)]
      const localStorage = entries.flatMap(([name, value]) => (value === undefined ? [] : [{ name, value }]))
      const session = { cookies: [], origins: [{ origin, localStorage }] }
      sessions.set(role, session)
      return session
    },
    /** Resets the demo data before each test file except the first. */
    async serve(file: string) {
      if (served && file !== served) {
        await post('/test/begin')
        sessions.clear()
      }
      served = file
    },
  }
}

type PatchedWindow = typeof window & { endMessage?: () => void }

/**
 * Runs in the page: on a slow machine, toasts would disappear before the test reads them, and requests would time out. So
 * toasts stay longer than 2 s, and requests may take longer than 15 s.
 */
function extendTimeouts() {
  const wait = window.setTimeout
  window.setTimeout = ((run: () => void, time = 0, ...rest: unknown[]) => {
    if (time !== 2000 && time !== 2001) return wait(run, time === 15_000 ? 600_000 : time, ...rest)
    ;(window as PatchedWindow).endMessage = run
    return wait(run, 4 * time)
  }) as typeof window.setTimeout
}

/** Runs in the page: disables animations, so that tests need not wait until a screen or panel accepts taps. */
function disableAnimations() {
  const style = document.createElement('style')
  style.textContent = '*, ::before, ::after { animation-duration: 1ms !important; transition-duration: 1ms !important }'
  document.addEventListener('DOMContentLoaded', () => document.head.append(style))
}

interface Fixtures {
  /** Errors of the server and in the browser console, which fail the test. A test that provokes errors has to remove them. */
  faults: string[]
  openApp: (options?: Options) => Promise<User>
}

export const test = base.extend<Fixtures, { server: Awaited<ReturnType<typeof startServer>> }>({
  // eslint-disable-next-line no-empty-pattern
  server: [async ({}, use) => void (await use(await startServer())), { scope: 'worker' }],

  baseURL: async ({ server }, use, { file }) => {
    await server.serve(file)
    await use(server.origin)
  },

  // eslint-disable-next-line no-empty-pattern
  faults: async ({}, use) => {
    const faults: string[] = []
    // The server runs in this process.
    console.error = (...details) => faults.push(format(...details))
    await use(faults)
    expect(faults).toEqual([])
  },

  openApp: async ({ browser, faults, server }, use) => {
    const contexts: BrowserContext[] = []
    await use(async ({ as, at = '/', page: address = '/', width = 375 } = {}) => {
      const context = await browser.newContext({
        viewport: { width, height: 812 },
        storageState: as && (await server.signIn(as)),
      })
      contexts.push(context)
      await context.addInitScript(extendTimeouts)
      await context.addInitScript(disableAnimations)
      const page = await context.newPage()
      page.on('pageerror', (error) => faults.push(error.stack ?? error.message))
      page.on('console', (message) => {
        if (message.type() === 'error') faults.push(`${message.text()} ${message.location().url}`)
      })
      await page.goto(`${address}#${at}`)
      return user(page)
    })
    await Promise.all(contexts.map((context) => context.close()))
  },
})
