/*
 * Checks sign-in, the choice of company and role changes by sending requests and comparing the
 * status in the answers. The tests build on shared data: the user whose number ends in 9 has no
 * company until the registration test founds one, and the last test needs that user to be its only
 * administrator. They therefore have to run in the order given.
 */
import { expect, test } from 'vitest'
import { request, signIn } from '../testing'

test('requests with an invalid token, another company id or without permission are refused', async () => {
  const ask = await signIn('13800000005')
  const { token, orgId } = ask.user

  // Only status 401 also changes the HTTP status. Other refusals arrive with HTTP 200 and carry
  // their code in the envelope.
  expect(await request('/api/sys/getRole', { token: 'gone' }, orgId)).toMatchObject({ http: 401, status: 401 })
  expect(await request('/api/sys/getRole', { token }, orgId + 1)).toMatchObject({ http: 200, status: 218 })
  expect(await request('/api/sys/getRole', { token })).toMatchObject({ status: 218 })
  expect(await ask('/api/sys/entitle', { roleCode: 'cjgly', upgradeList: String(ask.user.id) })).toMatchObject({
    status: 500, message: '您无此权限',
  })
})

test('after a company switch, requests for the previous company are refused', async () => {
  const ask = await signIn('13800000001')
  const other = (await ask('/api/sys/selectOrg')).data.list.find(({ orgId }: { orgId: number }) => orgId !== ask.user.orgId)
  const { data } = await ask('/api/sys/switchOrg', { orgId: other.orgId })

  // The token stays the same, because a switch changes the person's selected company and opens no
  // new session.
  expect(data).toMatchObject({ orgId: other.orgId, token: ask.user.token })
  expect((await ask('/api/sys/getRole')).status).toBe(218)
  // These two still accept the previous company id.
  expect((await ask('/api/sys/selectSignOrg')).data.orgId).toBe(other.orgId)
  // This also restores the company with which the test began, from which later sign-ins of this
  // user start.
  expect((await ask('/api/sys/switchOrg', { orgId: ask.user.orgId })).status).toBe(200)
})

test('users cannot switch to a company that they do not belong to', async () => {
  const seller = await signIn('13800000003')
  const admin = await signIn('13800000001')
  const { list } = (await admin('/api/sys/selectOrg')).data
  // The id comes from the administrator's own list, so the company exists and the refusal is about
  // the seller's membership.
  const foreign = list.find(({ orgId }: { orgId: number }) => orgId !== seller.user.orgId)
  expect((await seller('/api/sys/switchOrg', { orgId: foreign.orgId })).status).toBe(500)
})

test('registering a company needs a recent check of the password', async () => {
  const found = (mobile: string) => request('/api/register/addOrgRegister', {
    mobile, orgName: '青禾工作室', startPeriod: '2024年08月',
  })
  // No password or code has been checked for this number yet, so there is no recent verification
  // to rely on.
  expect((await found('13800000009')).status).toBe(500)
  const check = await request('/api/register/selectActiveOrgByUser', { mobile: '13800000009', pwd: 'quorvel1' })
  // 2 means that the password is right but the user has no active company. The check is still
  // enough for the founding that follows.
  expect(check.data).toEqual({ selectLogin: 2 })
  expect((await found('13800000009')).status).toBe(200)
  const { data } = await request('/api/login/loginByMobile', { mobile: '13800000009', pwd: 'quorvel1' })
  expect(data).toMatchObject({ roleName: 'cjgly', orgAbbrName: '青禾工作室' })
})

test('changed roles and options apply from the next sign-in, and a message asks for it', async () => {
  const admin = await signIn('13800000001')
  const { id } = (await signIn('13800000005')).user
  const { list } = (await admin('/api/sys/getCustomOptionsList')).data
  const required = list.find(({ type }: { type: number }) => type === 9)
  await admin('/api/sys/updateCustomOption', { id: required.id, action: 0 })
  // This session starts after the option was changed and before the role is, yet both messages
  // reach it, the newest first.
  const staff = await signIn('13800000005')
  await admin('/api/sys/entitle', { roleCode: 'xsry', upgradeList: String(id), downgradeList: '' })
  const { data: { list: told } } = await staff('/api/sys/getmessage', { msgType: 2, page: 1, rows: 2 })
  expect(told.map(({ title }: { title: string }) => title)).toEqual(['您的角色已改为“销售人员”', '管理员已开启“项目必填”'])

  expect((await signIn('13800000005')).user).toMatchObject({
    roleName: 'xsry',
    permissions: expect.arrayContaining(['om:sale:add']),
    customOptions: expect.arrayContaining([{ type: 9, action: 0 }]),
  })
})

test('the last administrator cannot lose the role', async () => {
  const ask = await signIn('13800000009')
  const self = String(ask.user.id)
  // Removing this user from cjgly would leave the company without an administrator.
  expect((await ask('/api/sys/entitle', { roleCode: 'cjgly', downgradeList: self })).status).toBe(500)
  expect((await ask('/api/sys/user')).data.jsList).toHaveLength(1)
})
