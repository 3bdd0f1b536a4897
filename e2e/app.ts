import { once } from 'node:events'
import { createServer, type AddressInfo } from 'node:net'
import { format } from 'node:util'
import { serve } from '@hono/node-server'
import { serveStatic } from '@hono/node-server/serve-static'
import { chromium, type BrowserContext, type FrameLocator, type Page } from 'playwright-core'
import { expect, inject, test as base } from 'vitest'

/** The people of the demo company, by what they do there. */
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
  newcomer: '13800000009',
}
const PASSWORD = 'quorvel1'

export type Role = keyof typeof people

async function startServer() {
  const probe = createServer().listen(0, '127.0.0.1')
  await once(probe, 'listening')
  const { port } = probe.address() as AddressInfo
  await new Promise((done) => probe.close(done))
  // The server reads its settings when it is loaded. Each test file loads one of its own, with fresh demo data.
  Object.assign(process.env, { PORT: String(port), TEST_AIDS: '1' })
  const { app } = await import('../server/app')
  app.use('/*', serveStatic({ root: inject('site') }))
  serve({ fetch: app.fetch, port, hostname: '127.0.0.1' })
  return `http://127.0.0.1:${port}`
}

export const origin = await startServer()
export const browser = await chromium.connect(inject('browser'))

export const phone = { viewport: { width: 375, height: 812 }, hasTouch: true, isMobile: true, locale: 'zh-CN' }

export interface Options {
  /** Who has signed in; nobody, if left out. */
  as?: Role
  /** The address within the app: `/orderInfo/12`. */
  at?: string
  /** Where the app is found, if not on the server's own site. */
  page?: string
  width?: number
}

/** What a user does and sees, on a page or in a frame of it. */
export function hands(page: Page | FrameLocator) {
  // What lies beneath a panel can be seen by a test, but not by a user.
  const onTop = page.locator(':not(.covered *)')
  const shown = (text: string | RegExp) => page.getByText(text, { exact: true }).and(onTop).filter({ visible: true })
  return {
    /** Taps the text; of several, the one that lies on top. */
    tap: (text: string | RegExp) => shown(text).last().click(),
    /** Waits until the text, or a text that holds it, is there to be read. */
    see: (text: string | RegExp) => page.getByText(text).filter({ visible: true }).first().waitFor(),
    /** Types into the field with this placeholder. */
    type: (placeholder: string, text: string) =>
      page.getByPlaceholder(placeholder).filter({ visible: true }).last().fill(text),
  }
}

/** Anything that hands cannot do goes through `page`. */
const user = (page: Page) => ({ page, ...hands(page), open: (path: string) => page.goto(`${origin}/#${path}`) })

export type User = ReturnType<typeof user>

/** Each running test hears of all faults of the server, which runs in this very process. */
const listeners = new Set<string[]>()
console.error = (...details) => listeners.forEach((faults) => faults.push(format(...details)))

const sessions = new Map<Role, ReturnType<BrowserContext['storageState']>>()

/** Signs in on the login screen. */
export async function enter({ page, tap, type }: User, role: Role) {
  await type('请输入手机号', people[role])
  await type('请输入密码', PASSWORD)
  await page.getByRole('checkbox').first().click()
  await tap('登录')
  await page.waitForFunction(() => !!localStorage.getItem('token'))
}

async function signIn(role: Role) {
  const page = await browser.newPage(phone)
  await page.goto(origin)
  await enter(user(page), role)
  const session = await page.context().storageState()
  await page.close()
  return session
}

/** What the phone of somebody keeps who has signed in. The road through the login screen is taken once. */
export function signedIn(role: Role) {
  const session = sessions.get(role) ?? signIn(role)
  sessions.set(role, session)
  return session
}

interface Fixtures {
  /** Whatever went wrong behind the screens. A test that provokes faults takes them out again. */
  faults: string[]
  openApp: (options?: Options) => Promise<User>
}

export const test = base.extend<Fixtures>({
  // eslint-disable-next-line no-empty-pattern
  faults: async ({}, use) => {
    const faults: string[] = []
    listeners.add(faults)
    await use(faults)
    listeners.delete(faults)
    expect(faults).toEqual([])
  },

  openApp: async ({ faults }, use) => {
    const contexts: BrowserContext[] = []
    await use(async ({ as, at = '/', page: address = `${origin}/`, width = 375 } = {}) => {
      const context = await browser.newContext({
        ...phone,
        viewport: { width, height: 812 },
        storageState: as && (await signedIn(as)),
      })
      contexts.push(context)
      context.setDefaultTimeout(20_000)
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
