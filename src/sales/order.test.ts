/*
 * Checks the parts of the contract screens that turn data into display: card buttons, ring labels,
 * the receipt margin and foldable sections. The button cases depend on a session that is set up
 * first, because user and permissions reach `contractButtons` through it and not as arguments. The
 * other tests need no sign-in of their own.
 */
import { expect, test } from 'vitest'
import { useSections } from '@/components/document/useSections'
import type { ContractRow } from '@/kits/contract/records'
import { ratioOf, ringLabel } from '@/kits/contract/figures'
import { applySession, type LoginUser } from '@/shell/session'
import { panelFigures } from './figures'
import { contractButtons } from './contractButtons'
import type { SaleFigures } from './records'

const ME = 5
/**
 * Used for rows without a third element; the row with `[]` shows that a running contract then has
 * no buttons.
 */
const all = [
  'rs:deliver:add', 'rs:sale:add', 'om:sale:finish', 'om:sale:pause', 'om:sale:resume', 'om:sale:continue',
]
const signIn = (permissions: string[]) =>
  applySession({ id: ME, token: 'one', orgId: 1, permissions, customOptions: [] } as unknown as LoginUser)

test.each<[buttons: string, order: Partial<ContractRow>, permissions?: string[]]>([
  ['修改', { status: 1, userId: ME }],
  ['查看', { status: 4, userId: 6 }],
  ['驳回 同意 查看', { status: 2, verifierUserId: ME }],
  ['查看', { status: 2, verifierUserId: null }],
  ['交付 结算', { status: 3, jsFlag: false, jfFlag: false }],
  ['完成', { status: 3, jsFlag: true, jfFlag: true }],
  ['交付 中止', { status: 6, jsFlag: true, jfFlag: false }],
  ['中止 结算', { status: 3, jsFlag: false, jfFlag: true }],
  ['', { status: 3, jsFlag: false, jfFlag: true }, []],
  ['开启', { status: 7 }],
  ['续费', { status: 8 }],
])('the card of a contract has the buttons "%s"', (buttons, order, permissions = all) => {
  signIn(permissions)
  expect(contractButtons(order as ContractRow, () => {}).map(({ label }) => label).join(' ')).toBe(buttons)
})

// The ratio keeps two decimals (1 of 3 is 33.00%), stops at 100%, may be negative, and is 0 when
// the whole is 0.
test.each([
  [1, 3, '33.00%'],
  [200, 200, '100.00%'],
  [300, 200, '100.00%'],
  [0, 0, '0.00%'],
  [-500, 1000, '-50.00%'],
  [-500, 0, '0.00%'],
])('the ring for %d out of %d shows %s', (part, whole, label) => {
  expect(ringLabel(ratioOf(part, whole))).toBe(label)
})

test('the receipt margin excludes tax', () => {
  // 1130 / 1.13 is 1000 without tax, and 1000 - 400 gives the expected 600; with the tax left in
  // it would be 730.
  const figures = { yjf: 1000, ybx: 400, dbx: 100, ykp: 1130, sl: 0.13 } as SaleFigures
  const margin = panelFigures(figures, true)[7]!
  expect(margin.figures.map(([, amount]) => amount)).toEqual([600, 600])
  expect(margin.ratio).toBe(0.5)
})

test('a tap toggles a section, and only one of the exclusive sections is open at a time', () => {
  const sections = useSections(['settled', 'received'])
  const open = () => ['settled', 'received', 'bought'].filter((key) => sections.of(key).open)
  // 'received' closes 'settled', then 'settled' closes 'received'; 'bought' is outside the
  // exclusive list and stays open.
  for (const key of ['settled', 'bought', 'received', 'settled']) sections.of(key).onToggle()
  expect(open()).toEqual(['settled', 'bought'])
  sections.of('settled').onToggle()
  expect(open()).toEqual(['bought'])
})
