/*
 * Plays a registration through the HTTP routes, from a user without a company to a founder with
 * imported staff and shifted accounting periods. Both tests begin with `founder`, whose client
 * carries the session for the requests that follow. They compare lists read before and after a
 * change, so the reading helpers are functions that ask the server again on each call.
 */
import dayjs from 'dayjs'
import { expect, test } from 'vitest'
import type { AccountingPeriod } from '../../src/funds/records'
import { period } from '../core'
import { request, signIn } from '../testing'

/**
 * Negative values give future months: `beginning(-1)` is next month, `beginning(2)` the month
 * before last.
 */
const beginning = (months: number) => period(dayjs().startOf('month').subtract(months, 'month').format('YYYY-MM-DD'))

/** Signs in a new user with a new company, whose start period is next month. */
async function founder() {
  // The session returned below comes from a second sign-in, after registration, so its user
  // already has an `orgId`.
  await signIn('13800000009')
  const orgName = '青禾工作室'
  await request('/api/register/addOrgRegister', { mobile: '13800000009', orgName, startPeriod: beginning(-1) })
  return signIn('13800000009')
}

test('a new company can import its staff once, with departments, and assign roles to them', async () => {
  const ask = await founder()
  interface Row {
    id: number
    mobile: string
    deptName: string
  }
  const staff = async () => (await ask<{ list: Row[] }>('/api/sys/userList', { page: 1, rows: 99 })).data.list
  const [self] = await staff()
  await ask('/api/tb/ddtball', { orgId: ask.user.orgId })
  const all = await staff()
  // Without `orgId` the route falls back to the current company. `importStaff` finds more than one
  // member by now and adds nobody.
  await ask('/api/tb/ddtball')
  expect(await staff()).toEqual(all)
  expect(all.length).toBeGreaterThan(3)
  expect(all.every(({ deptName }) => deptName)).toBe(true)

  const { id, mobile } = all.find((one) => one.id !== self.id)!
  const applications = async () => {
    // Signs in anew on each call, so the list reflects the role held at that moment.
    const { data } = await (await signIn(mobile))<{ dmName: string }[]>('/api/index/getMySysFavorite')
    return data.map(({ dmName }) => dmName)
  }
  expect(await applications()).not.toContain('销售合同')
  await ask('/api/sys/entitle', { roleCode: 'xsry', upgradeList: String(id), downgradeList: '' })
  expect(await applications()).toContain('销售合同')
})

test('months added by an earlier start period are closed if the first month is closed', async () => {
  const ask = await founder()
  const ofYear = async (keyword: number) =>
    (await ask<{ list: AccountingPeriod[] }>('/api/sys/getAccountingPeriod', { keyword })).data.list
  // Reads two years because a start two months ago falls in the previous year when the test runs
  // in January or February.
  const months = async () => [...await ofYear(dayjs().year() - 1), ...await ofYear(dayjs().year())]
  const [first] = await months()
  await ask('/api/sys/updateAccountingPeriod', { periodId: first.periodId, status: 1 })
  const { data: company } = await ask('/api/oc/getUserOrg')
  await ask('/api/sys/updateOrg', { ...company, business: 'trade', startPeriod: beginning(2) })
  expect((await months()).map((month) => [month.period, month.status])).toEqual([2, 1, 0].map((ago) => [beginning(ago), 1]))
})
