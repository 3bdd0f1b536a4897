/*
 * Tests the approval endpoints with a small kind of document of its own, for which it registers
 * one endpoint to submit and one to read. In each test the seller submits a contract, then others
 * decide, hand over or comment, and the replies, inboxes and trail are checked. The tests share
 * the contracts, the flows and `stock`, so a test that sets `stock` to 0 has to set it back.
 */
import { beforeAll, expect, test } from 'vitest'
import { approvable, employees, post, refuse, refuseWithoutAccess, table } from '../core'
import { flows, SLOT } from '../core/approval/flows'
import { companies } from '../core/people'
import { signIn } from '../testing'

interface Contract {
  soId: number
  no: string
  partner: string
  amount: number
  userId: number
  status: number
}

const contracts = table<Contract, 'soId'>('soId')
let stock = 1

/**
 * Tells the approval which fields of a contract to read and which status to write. `approved` runs
 * with the last agreement: its text becomes the data of the reply, and a refusal in it keeps the
 * step pending.
 */
const approval = approvable('budget', contracts, {
  number: 'no', title: 'partner', amount: 'amount', creator: 'userId',
  status: { waiting: 2, approved: 3, rejected: 4 },
  approved: () => (stock ? '已出库' : refuse('库存不足')),
  readers: () => ['bg:bg:view'],
})

post('/api/test/submit', (call) => {
  const { company, user, body } = call
  // The row is added before `submit`, which may still refuse. The last test checks that no row
  // remains in that case.
  const row = contracts.add(company, { no: 'T1', partner: '甲', amount: body.amount, userId: user.id, status: 1 })
  approval.submit(call, row, body.workflowInfo)
  return row.soId
})
post('/api/test/detail', (call) => {
  const row = contracts.get(call.company, call.body.id)
  refuseWithoutAccess(call, row.soId)
  return { ...row, ...approval.of(call, row) }
})

type Ask = Awaited<ReturnType<typeof signIn>>
let seller: Ask
let approver: Ask
let finance: Ask

beforeAll(async () => {
  ;[seller, approver, finance] = await Promise.all(['13800000003', '13800000008', '13800000002'].map(signIn))
})

const stepOf = async (ask: Ask, id: number) => (await ask('/api/test/detail', { id })).data.wfvtId
const inInbox = async (ask: Ask, getType: number, id: number) =>
  (await ask('/api/sys/getBillAll', { getType })).data.list.some(({ billId }: { billId: number }) => billId === id)

test('only the approver of the pending step can decide', async () => {
  const { data: id } = await seller('/api/test/submit', {
    amount: 10,
    workflowInfo: { verifierTabs: [{ userId: approver.user.id }], ccTabs: [{ userId: finance.user.id }] },
  })
  const boss = await signIn('13800000027')
  // The boss comes first although the seller named only the approver: the flow puts its own step
  // before the approvers added on submission.
  const first = await stepOf(boss, id)

  expect((await approver('/api/sys/modifyStatus', { wfvtId: first, status: 1 })).message).toBe('当前不是由您审批')
  expect((await boss('/api/sys/modifyStatus', { wfvtId: first, status: 1 })).status).toBe(200)
  expect((await boss('/api/sys/modifyStatus', { wfvtId: first, status: 1 })).status).toBe(500)
  // The types stand for documents that await the user (1), that they decided (2), submitted (3) or
  // got a copy of (4). After the first step the document has moved from the boss's type 1 to the
  // approver's.
  expect(await Promise.all([
    inInbox(boss, 2, id), inInbox(approver, 1, id), inInbox(seller, 3, id), inInbox(finance, 4, id), inInbox(boss, 1, id),
  ])).toEqual([true, true, true, true, false])

  const last = await stepOf(approver, id)
  expect(await approver('/api/sys/modifyStatus', { wfvtId: last, status: 1 })).toMatchObject({ status: 200, data: '已出库' })
  expect((await seller('/api/test/detail', { id })).data).toMatchObject({ status: 3, verifierUser: null })
  expect((await seller('/api/public/orderRecords', { docType: 34, docId: id })).data.list).toMatchObject([
    { operationTypeName: '提交' }, { operationType: 6, userName: '魏子谦' }, { operationType: 6, userName: '韩雪松' },
  ])
})

test('users without the permission can see and comment on a document only if it concerns them', async () => {
  const [clerk, stranger] = await Promise.all(['13800000005', '13800000020'].map(signIn))
  const { data: id } = await seller('/api/test/submit', {
    amount: 10, workflowInfo: { verifierTabs: [{ userId: clerk.user.id }] },
  })
  const comment = { docType: 34, docId: id, recordText: '请尽快处理' }
  // The trail answers a stranger with an empty list instead of an error, so its length is compared
  // and not its status.
  const tries = async (ask: Ask) => [
    (await ask('/api/test/detail', { id })).status, (await ask('/api/public/addComment', comment)).status,
    (await ask('/api/public/orderRecords', comment)).data.list.length > 0,
  ]
  expect([await tries(clerk), await tries(stranger)]).toEqual([[200, 200, true], [500, 500, false]])
})

test('if the document cannot take effect, the approval is refused and its step stays pending', async () => {
  const { data: id } = await seller('/api/test/submit', { amount: 10 })
  const boss = await signIn('13800000027')
  const wfvtId = await stepOf(boss, id)
  stock = 0
  expect((await boss('/api/sys/modifyStatus', { wfvtId, status: 1 })).message).toBe('库存不足')
  // The message of a batch decision names the document.
  expect((await boss('/api/sys/modifyStatusBatch', { wfvtIdList: [wfvtId], status: 1 })).message).toMatch(/T1：库存不足$/)
  // Neither refusal left a trace: the contract still has status 2 and the same step, which can now
  // be handed over.
  expect((await boss('/api/test/detail', { id })).data).toMatchObject({ status: 2, wfvtId })
  stock = 1

  expect((await boss('/api/sys/transferApprover', { userId: approver.user.id, wfvtIdList: [wfvtId] })).status).toBe(200)
  expect((await boss('/api/sys/modifyStatus', { wfvtId, status: 1 })).status).toBe(500)
  // A rejection needs a reason. Without `backMessage` the only decision of the batch is refused,
  // so the whole call fails. With it, the contract gets status 4.
  expect((await approver('/api/sys/modifyStatusBatch', { wfvtIdList: [wfvtId], status: 2 })).status).toBe(500)
  await approver('/api/sys/modifyStatusBatch', { wfvtIdList: [wfvtId], status: 2, backMessage: '超出计划' })
  expect((await seller('/api/test/detail', { id })).data.status).toBe(4)
})

test('the amount selects the flow, its slots must be filled, and a refused submission stores nothing', async () => {
  const [company] = companies
  const [{ id: chosen }] = employees(company)
  const verifierId = 1
  // From an amount of 1000 this flow applies, with one slot that the submitter has to fill. 999
  // still selects the earlier flow, so the `flowId` fetched for it is outdated for a submission of
  // 1000.
  flows.add(company, { category: 10, from: 1000, nodes: [{ verifierId, type: SLOT, roles: ['cjgly'] }], copies: [] })
  const { flowId } = (await seller('/api/sys/getVerifierAndCCList', { category: 10, amount: 999 })).data
  const submit = (workflowInfo: object) => seller('/api/test/submit', { amount: 1000, workflowInfo })
  const before = contracts.of(company).length

  // An outdated flow, an empty slot and a person whom the slot does not accept are refused in
  // turn, and the number of rows stays the same.
  expect((await submit({ flowId })).message).toBe('审批流程已变化，请刷新审批人后再提交')
  expect((await submit({})).message).toBe('请先选择审批人')
  expect((await submit({ verifierMaker: [{ verifierId, userList: [finance.user.id] }] })).message).toBe('请先选择审批人')
  expect(contracts.of(company)).toHaveLength(before)
  const sent = await submit({ verifierMaker: [{ verifierId, userList: [chosen] }] })
  expect(sent.status).toBe(200)

  // After a handover, the original approver is suggested for the next submission.
  const [boss, id] = [await signIn('13800000001'), sent.data]
  await boss('/api/sys/transferApprover', { userId: approver.user.id, wfvtIdList: [await stepOf(boss, id)] })
  await approver('/api/sys/modifyStatus', { wfvtId: await stepOf(approver, id), status: 2, backMessage: '请核对' })
  expect((await seller('/api/test/detail', { id })).data.verifiers).toMatchObject([{ verifierId, userList: [chosen] }])
  const { list } = (await seller('/api/public/orderRecords', { docType: 34, docId: id })).data
  expect(list.pop()).toMatchObject({ userName: '韩雪松' })
})
