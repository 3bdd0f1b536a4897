/*
 * Checks who may change companies, personal data, service roles, bank accounts and attachments,
 * using demo users with different roles in the two demo companies. Refusals are recognised by
 * their message, successes mostly by status 200. Where a refusal and a success use the same data,
 * the refusal comes first, so the success also shows that the data itself was valid.
 */
import { beforeAll, expect, test } from 'vitest'
import { app } from '../app'
import { flows } from '../core/approval/flows'
import { companies } from '../core/people'
import { contracts } from '../sales'
import { signIn } from '../testing'

/**
 * Destructuring the empty array leaves both clients undefined until `beforeAll` has signed them
 * in, so they can be used inside tests but not while tests are being declared.
 */
let [admin, sales]: Awaited<ReturnType<typeof signIn>>[] = []
beforeAll(async () => {
  admin = await signIn('13800000001')
  sales = await signIn('13800000003')
})

test('changing a company needs the permission in that company', async () => {
  const fields = { orgName: '别家公司', orgAbbrName: '别家', business: 'trade', startPeriod: '2026年01月' }
  await admin('/api/sys/org', fields)
  // A retry after a lost response succeeds.
  expect((await admin('/api/sys/org', fields)).status).toBe(200)
  // The phone number differs from the stored empty one, so this is no longer a retry but a second
  // company of the same name.
  expect((await admin('/api/sys/org', { ...fields, phone: '1' })).message).toBe('该公司已存在')
  const own = (await admin('/api/sys/selectOrg')).data.list.filter(({ orgName }: typeof fields) => orgName === fields.orgName)
  expect(own).toHaveLength(1)
  const [{ orgId }] = own
  // The new company is a subsidiary of the administrator's. The salesperson is not a member there,
  // and the sales role in the parent company lacks the permission as well.
  expect((await sales('/api/sys/updateOrg', { ...fields, orgId, phone: '1' })).message).toBe('您无此权限')
  expect((await admin('/api/sys/updateOrg', { ...fields, orgId, phone: '1' })).status).toBe(200)
})

test('administrators cannot change personal data of users who also work in other companies', async () => {
  // This user is an administrator of the second demo company and does not work in the first.
  const subsidiary = await signIn('13800000031')
  const rows: { id: number; userId: number; mobile: string }[] =
    (await subsidiary('/api/sys/app/getAppRoleList', { page: 1, rows: 99 })).data.list
  // The first number belongs to a user in both companies, the second to one who works in the
  // subsidiary alone.
  const [boss, own] = ['13800000001', '13800000032'].map((mobile) => rows.find((row) => row.mobile === mobile)!)
  // The spread row contributes the membership `id`, by which the route finds the employee.
  const save = (row: typeof boss, mobile: string) =>
    subsidiary('/api/sys/app/saveOrgAppRole', { roleVOList: [{ ...row, mobile, appRoleId: '2' }] })

  expect((await save(boss, '13912345678')).message).toContain('只能由本人修改')
  expect((await subsidiary('/api/sys/cguser', { id: boss.userId, bankAccount: '6222' })).message).toContain('只能由本人修改')
  // An unchanged mobile number is no change of personal data, so the service role can still be
  // saved for a user with two employers.
  expect((await save(boss, boss.mobile)).status).toBe(200)
  expect((await save(own, '13912345678')).status).toBe(200)
  // The owner of the data passes although this user, too, works in two companies.
  expect((await admin('/api/sys/cguser', { id: admin.user.id, bankAccount: '6222' })).status).toBe(200)
})

test('administrators of the invoice service can assign its roles, but not change mobile numbers', async () => {
  const rows: { userId: number; mobile: string }[] =
    (await admin('/api/sys/app/getAppRoleList', { page: 1, rows: 99 })).data.list
  const [own, colleague] = ['13800000003', '13800000011'].map((mobile) => rows.find((row) => row.mobile === mobile)!)
  const save = (ask: typeof admin, row: object) =>
    ask('/api/sys/app/saveOrgAppRole', { roleVOList: [{ ...row, appRoleId: '2' }] })
  // The salesperson joined with service role 1 and may not set roles. The next call raises it to
  // 2, after which the same client is accepted.
  expect((await save(sales, own)).message).toBe('您无此权限')
  await save(admin, own)
  expect((await save(sales, colleague)).status).toBe(200)
  // The colleague works in one company, so the message lacks the part about other employers and
  // can be compared in full.
  expect((await save(sales, { ...colleague, mobile: '13912345679' })).message).toBe('个人信息只能由本人修改')
})

test('users cannot enter a bank account for a colleague', async () => {
  // Clears what an earlier test may have saved, so that the last step enters an account into empty
  // fields.
  await admin('/api/sys/cguser', { id: admin.user.id, openingBank: '', bankAccount: '' })
  const account = { type: 1, relatedId: admin.user.id, relatedBankName: '建设银行', relatedBankAccount: '6222 0001' }
  expect((await sales('/api/sysRelatedBank/add', account)).message).toContain('只能由本人填写')
  expect((await admin('/api/sysRelatedBank/add', account)).status).toBe(200)
})

test('lists omit bank accounts of colleagues, and account balances that the user may not see', async () => {
  // `getVerifierUser` is asked in two ways below, by the node of a flow and by a pending bill, so
  // both ids are fetched first.
  const { verifierId } = flows.of(companies[0]!)[0]!.nodes[0]!
  const [{ wfvtId }] = (await (await signIn('13800000008'))('/api/sys/getBillAll', { getType: 1 })).data.list
  const lists: [path: string, body: object][] = [
    ['sys/userList', {}], ['sys/getVerifierUser', { verifierId }], ['sys/getVerifierUser', { wfvtId }],
    ['work/getRelatedanduser', {}],
  ]
  for (const [path, body] of lists) {
    const { data } = await sales(`/api/${path}`, body)
    // Some answers hold the list directly, others under `user`.
    const [colleague] = (data.user ?? data).list
    // The path is part of the comparison, so a failure names the list that leaked a field.
    expect([path, Object.keys(colleague).filter((key) => /bank/i.test(key))]).toEqual([path, []])
  }
  expect((await sales('/api/sys/selectSBS')).data.list[0].amount).toBeNull()
  expect((await admin('/api/sys/selectSBS')).data.list[0].amount).toEqual(expect.any(Number))
})

test('deleting an attachment needs the permission for its document, which must not be approved', async () => {
  const [company] = companies
  // `signed` is turned into a boolean, so a missing value counts as not approved.
  const files = (approved: boolean) =>
    contracts.of(company).filter(({ signed }) => !!signed === approved).flatMap(({ fjList }) => fjList)
  const staff = await signIn('13800000005')
  // The default is evaluated on each call and yields the first attachment of an unsigned contract
  // at that time. The token travels in the query string, hence the plain request instead of the
  // client.
  const remove = async (ask: typeof admin, [{ attachmentId }] = files(false)) => {
    const path = `/api/public/deleteattach?attachId=${attachmentId}&token=${ask.user.token}`
    const answer = await app.request(path, { headers: { orgId: String(ask.user.orgId) } })
    return ((await answer.json()) as { message: string }).message
  }
  expect(await remove(staff)).toBe('您无权删除该附件')
  expect(await remove(admin, files(true))).toBe('单据已审批，不能删除附件')
  // Comes last because it uses up the attachment that the first refusal was tried on.
  expect(await remove(admin)).toBe('操作成功')
})
