/*
 * Compares amounts between screens that show the same money in different ways. The tests read a
 * figure from one screen, move to the next and expect the same text or the same sum there. Amounts
 * are compared as formatted texts where both sides show one figure, and as whole cents where a
 * list has to be added up.
 */
import { expect, test, type User } from './app'

/** The amount beside a label, once it has loaded. */
async function amountOf({ page }: User, label: string) {
  const amount = page.locator('dl > div:not(.former *)', { hasText: label }).filter({ visible: true }).last().locator('dd')
  // Retries until the text ends in two decimals, so a placeholder shown during loading is not
  // returned as the amount.
  await expect(amount).toHaveText(/\d\.\d\d$/)
  return amount.innerText()
}

test('the inflow of a month is the same on Home, in the report and in the journal', async ({ openApp }) => {
  const user = await openApp({ as: 'finance', at: '/home' })
  const { open, tap, see } = user
  const received = await amountOf(user, '流入金额')
  // Without any inflow the comparisons below would hold for 0.00 everywhere and prove nothing.
  expect(received).not.toBe('0.00')

  await open('/capitalFlows/1')
  await see('占比')
  await tap(/^合计/)
  expect(await amountOf(user, '流入合计')).toBe(received)
  await open('/businessaccounts')
  await see('收付款日期')
  await tap(/^合计/)
  expect(await amountOf(user, '流入')).toBe(received)
})

test('the inflow of a partner opens its receipts, and steps back restore the report', async ({ openApp }) => {
  const { page, tap, see } = await openApp({ as: 'finance', at: '/capitalFlows/1' })
  await tap('按类别')
  await page.getByRole('option', { name: '按往来单位' }).or(page.getByText('按往来单位', { exact: true })).first().click()
  await tap('确定')
  await see('按往来单位')
  const partner = page.locator('.ranked h2').first()
  const name = await partner.innerText()
  await partner.click()
  await see('合计金额')
  await page.locator('.doc-card').first().click()
  await see('核销对象')
  await page.goBack()
  await see('合计金额')
  await page.goBack()
  await see('按往来单位')
  await expect(partner).toHaveText(name)
})

test('the receivables of a customer equal the sum of the listed settlements, also after a reload', async ({ openApp }) => {
  const { page, tap, see } = await openApp({ as: 'finance', at: '/contactInfo' })
  const first = page.locator('.ranked').first()
  const [name, owed] = [await first.getByRole('heading').innerText(), await first.locator('dd').first().innerText()]
  await first.click()
  await see(`${name} (`)
  await page.reload()
  await tap('应收余额')
  await see(/YSJS\d+/)
  const amounts = await page.locator('.doc-card .amount').allInnerTexts()
  // Adds in cents, since sums of decimal fractions drift: 0.1 + 0.2 is not exactly 0.3. Here
  // "1,234.56" becomes 123456, and a minus sign is kept.
  const cents = amounts.map((text) => Math.round(Number(text.replace(/[^\d.-]/g, '')) * 100))
  expect(cents.reduce((sum, one) => sum + one, 0)).toBe(Math.round(Number(owed.replace(/,/g, '')) * 100))
})
