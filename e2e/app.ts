import { once } from 'node:events'
import { createServer, type AddressInfo } from 'node:net'
import { format } from 'node:util'
import { serve } from '@hono/node-server'
import { serveStatic } from '@hono/node-server/serve-static'
import { expect, test as base, type BrowserContext, type FrameLocator, type Locator, type Page } from '@playwright/test'
import { entriesOf, type LoginUser } from '../src/shell/sessionEntries'

export { expect }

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
  productionHead: '13800000020',
  boss: '13800000027',
  newcomer: '13800000009',
  /** Comes by 同步员工 into the first company that somebody registers. */
  recruit: '13800001000',
}
const PASSWORD = 'quorvel1'

export type Role = keyof typeof people

export interface Options {
  /** Who has signed in; nobody, if left out. */
  as?: Role
  /** The address within the app: `/orderInfo/12`. */
  at?: string
  /** Where the app is found, if not on the server's own site. */
  page?: string
  width?: number
}

/** The number that the pattern finds there, once an answer has brought it. */
export async function numberIn(place: Locator, pattern: RegExp) {
  let number: string | undefined
  await expect.poll(async () => (number = pattern.exec(await place.innerText())?.[1])).toBeDefined()
  return Number(number!.replace(/,/g, ''))
}

/** What Home says of this month, in units of ten thousand. A card that waits for the server shows what it last said. */
export async function onHome({ page, openAfresh }: User, ...labels: string[]) {
  await openAfresh('/Home')
  const figures = page.locator('dl > div:not(.former *)')
  return Promise.all(labels.map((label) => numberIn(figures.filter({ hasText: label }), /([\d.]+)万/)))
}

/** What a user does and sees, on a page or in a frame of it. */
export function hands(page: Page | FrameLocator) {
  // What lies beneath a panel can be seen by a test, but not by a user; and nobody taps a sheet that slides out.
  const onTop = page.locator(':not(.covered *, [class*="leave-active"] *)')
  const shown = (text: string | RegExp) => page.getByText(text, { exact: true }).and(onTop).filter({ visible: true })
  const cards = page.locator('.doc-card')
  /** The first card of a list that holds this text: of documents, the newest. */
  const card = (text: string) => cards.filter({ hasText: text }).first()
  /** Types into the field with this placeholder. */
  const type = (placeholder: string, text: string) =>
    page.getByPlaceholder(placeholder).filter({ visible: true }).last().fill(text)
  /** Taps the text; of several, the one that lies on top. */
  const tap = (text: string | RegExp) => shown(text).last().click()
  /** Waits until the text, or one that holds it, can be read. A message that was read goes: the next may say the same. */
  async function see(text: string | RegExp) {
    await page.getByText(text).filter({ visible: true }).first().waitFor()
    const messages = page.getByRole('status').filter({ visible: true, hasText: text })
    await messages.evaluateAll((read) => read.length && (window as Patient).endMessage?.())
  }
  /** Taps a button on that card. */
  const press = (text: string, button: string) => card(text).getByText(button, { exact: true }).click()
  return {
    tap,
    see,
    type,
    /** Searches a list that is there already, and waits until it holds nothing else. */
    async search(placeholder: string, text: string) {
      await cards.first().waitFor()
      await type(placeholder, text)
      await expect(cards.filter({ hasNotText: text })).toHaveCount(0)
      await cards.first().waitFor()
    },
    /** Puts a number into the field with this label, which then shows what it holds. */
    async fill(label: string, number: string) {
      const field = page.getByLabel(label, { exact: true }).last()
      await field.focus()
      await field.fill(number)
      await field.blur()
    },
    card,
    press,
    /** Agrees to the newest document of a list with this text, from its card. */
    async agree(text: string) {
      await press(text, '同意')
      await tap('确定')
      await see('审批成功！')
    },
    /** What was agreed to moves once the keeper of the warehouse confirms it. */
    async confirm(text: string) {
      await card(text).getByRole('heading').click()
      await tap('确认')
      await tap('确定')
      await see('确认成功')
    },
  }
}

/** Anything that hands cannot do goes through `page`. */
function user(page: Page) {
  const open = (path: string) => page.goto(`/#${path}`)
  return {
    page,
    ...hands(page),
    open,
    /** Holds the answers of an operation back until what it gives is called. */
    async hold(path: string) {
      let answer = () => {}
      const held = new Promise<void>((done) => (answer = done))
      await page.route(`**${path}**`, (route) => held.then(() => route.continue()))
      return answer
    },
    /** The server does what an operation asks for, and its answer is lost, once. */
    lose: (path: string) =>
      page.route(`**${path}**`, async (route) => {
        await route.fetch()
        await route.abort()
      }, { times: 1 }),
    /** The next answer of an operation is a refusal, or has another fault. */
    spoil: (path: string, fault: object = { mode: 'refused' }) =>
      page.request.post('/test/fault', { data: { path, ...fault } }),
    /** Loads the app again, with this address. */
    openAfresh: (path: string) => page.goto(`/?${Date.now()}#${path}`),
    /** The same by way of a tab, from where every screen can be reached. Some screens lead to Home in its place. */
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

/** The server, in the process of the tests. One test file after another has it to itself. */
async function startServer() {
  const probe = createServer().listen(0, '127.0.0.1')
  await once(probe, 'listening')
  const { port } = probe.address() as AddressInfo
  await new Promise((done) => probe.close(done))
  // It reads its settings when it is loaded.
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
    /** What somebody's phone keeps after the login screen, also of the guides for new users that have been seen. */
    async signIn(role: Role) {
      const known = sessions.get(role)
      if (known) return known
      const answer = await post('/api/login/loginByMobile', { mobile: people[role], pwd: PASSWORD })
      const { data } = (await answer.json()) as { data: LoginUser }
      const kept = [...entriesOf(data), ...['newerStep', 'newerListStep', 'deliverCT'].map((key) => [key, '1'] as const)]
      const localStorage = kept.flatMap(([name, value]) => (value === undefined ? [] : [{ name, value }]))
      const session = { cookies: [], origins: [{ origin, localStorage }] }
      sessions.set(role, session)
      return session
    },
    /** Gives each test file fresh demo data: the first one has it from the start. */
    async serve(file: string) {
      if (served && file !== served) {
        await post('/test/begin')
        sessions.clear()
      }
      served = file
    },
  }
}

type Patient = typeof window & { endMessage?: () => void }

/**
 * On a busy machine a test would come too late to read a message that passes after two seconds, and the app would give up an
 * answer after fifteen.
 */
function patientApp() {
  const wait = window.setTimeout
  window.setTimeout = ((run: () => void, time = 0, ...rest: unknown[]) => {
    if (time !== 2000 && time !== 2001) return wait(run, time === 15_000 ? 600_000 : time, ...rest)
    ;(window as Patient).endMessage = run
    return wait(run, 4 * time)
  }) as typeof window.setTimeout
}

/** Screens that have just opened take no tap for a moment, and panels slide: a test would wait for each of them. */
function nimbleScreens() {
  const style = document.createElement('style')
  style.textContent = '*, ::before, ::after { animation-duration: 1ms !important; transition-duration: 1ms !important }'
  document.addEventListener('DOMContentLoaded', () => document.head.append(style))
}

interface Fixtures {
  /** Whatever went wrong behind the screens. A test that provokes faults takes them out again. */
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
    // The server runs in this very process.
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
      await context.addInitScript(patientApp)
      await context.addInitScript(nimbleScreens)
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
