/*
 * Checks deliveries, returns and monthly reports by sending requests as different users, and
 * compares the answers with stock, contract progress and ledger as the server's own functions
 * report them. A typical test adds a contract, then submits, approves and confirms a document,
 * each step by the user whose role it needs. The tests share one company whose data lasts for the
 * whole run. Expectations about stock and projects are therefore relative to an earlier reading,
 * and a changed company option has to be set back.
 */
import dayjs from 'dayjs'
import { beforeAll, expect, test } from 'vitest'
import {
  CONFIRMED, DRAFT, MONTH_CONFIRMED, MONTH_REJECTED, REJECTED, REPORTED, TO_REPORT, WAITING, type Delivery, type DeliveryLine,
  type MonthRow, type MonthStatus,
} from '../../src/delivery/records'
import { booked, cents, entries, newId, now, sum, type Body, type Company, type Kind } from '../core'
import { companies, companyOf } from '../core/people'
import { fulfilled, lotsAt, onHand, refuseLessThanTaken, stockValue } from '../goods'
import { products, warehouses } from '../masterdata'
import { projects } from '../projects'
import { contracts, DONE, progressOf, RUNNING, SALES } from '../sales'
import { signIn } from '../testing'

type Ask = Awaited<ReturnType<typeof signIn>>
let [sell, keep, approve, boss]: Ask[] = []
let company: Company
let whId: number

// The order of the sign-ins decides which variable gets which user. The variables are empty until
// this has run, so only code inside tests and helpers may use them.
beforeAll(async () => {
  [sell, keep, approve, boss] = await Promise.all(['13800000003', '13800000006', '13800000008', '13800000001'].map(signIn))
  company = companyOf(sell.user.orgId)!
  whId = warehouses.of(company)[1]!.id
})

const product = (serviceNo: string) => products.of(company).find((one) => one.serviceNo === serviceNo)!

/** Adds a running contract with the given products, quantities and amounts. */
function contractOver(...wanted: [serviceNo: string, quantity: number, amount: number][]) {
  // Fields that are not set below come from an existing running sales contract. Tests also change
  // the returned record directly, to imitate a contract that was edited after its deliveries.
  const like = contracts.of(company).find(({ docType, status }) => docType === SALES && status === RUNNING)!
  const amount = sum(wanted, ([, , one]) => one)
  const devo = wanted.map(([serviceNo, quantity, whole]) => {
    const { serviceId, serviceName } = product(serviceNo)
    return { ...like.devo[0]!, detailId: newId(), serviceId, serviceName, serviceNo, quantity, amount: whole, createTime: now() }
  })
  return contracts.add(company, {
    ...like, sellsOrderNo: `T${newId()}`, devo, sevo: [], amount, signed: amount, suserId: sell.user.id, projectId: undefined,
  })
}

const load = async (deliverId: number, ask = sell): Promise<Delivery> => (await ask('/api/rs/getDeliverOne', { deliverId })).data
const openLines = async (sellsOrderId: number): Promise<DeliveryLine[]> =>
  (await sell('/api/rs/getDeliverSellsOrderDetails', { sellsOrderId })).data

/**
 * The body comes last, so a test can replace the default warehouse and date, even by an empty
 * value. A refusal arrives as an answer with a `message`, not as an exception, and `id` only means
 * something if the request succeeded.
 */
async function submit(body: Body, ask = sell) {
  const answer = await ask('/api/rs/submitDeliver', { whId, oparateTime: now(), ...body })
  return { ...answer, id: Number(answer.data) }
}

/**
 * Approval refers to the workflow step and not to the delivery, so the step's `wfvtId` is loaded
 * first. What follows depends on the company: the delivery either waits for `confirm` or is
 * confirmed at once.
 */
async function agree(deliverId: number) {
  const { verifierUser } = await load(deliverId)
  expect(await approve('/api/sys/modifyStatus', { wfvtId: verifierUser!.wfvtId, status: 1 })).toMatchObject({ status: 200 })
}

/** Sends the loaded document and its lines back unchanged, as the app does. */
async function confirm(deliverId: number) {
  // The keeper may not see amounts, so the loaded lines carry null as amount, and that is sent
  // back too. The answer is returned unchecked, because some callers expect a refusal.
  const delivery = await load(deliverId, keep)
  const records = delivery.records.map(({ recordId, recordUnit, recordAmount, detailId, serviceId }) =>
    ({ recordId, trueRecordUnit: recordUnit, trueRecordAmount: recordAmount, detailId, serviceId }))
  return keep('/api/rs/confirmDeliver', { ...delivery, records, rejectReason: '已送达' })
}

test('stock, contract and ledger agree at each step of two partial deliveries and a return', async () => {
  const { serviceId } = product('BJ-3001')
  const contract = contractOver(['BJ-3001', 3, 100])
  const { sellsOrderId, devo: [{ detailId } = { detailId: 0 }] } = contract
  const total = (kind: Kind) => booked(company, kind, {}, { contractId: sellsOrderId })
  // One reading of everything a delivery may change. Comparing whole readings also reveals side
  // effects, such as a cost entry that survives a cancellation.
  const state = () => ({
    stock: onHand(company, { serviceId }), value: stockValue(company, serviceId), done: fulfilled(company, detailId),
    earned: total('delivered'), cost: total('expense'), left: progressOf(company, contract).undelivered,
  })
  const before = state()
  // The average price of one piece, rounded to cents. Costs derived from it can differ slightly
  // from the booked ones, so they are compared with a tolerance of half a unit below.
  const piece = cents(before.value / before.stock)
  const part = (recordUnit: number, recordAmount: number) =>
    ({ sellsOrderId, records: [{ detailId, serviceId, recordUnit, recordAmount }] })

  const other = contractOver(['BJ-3001', 1, 1])
  const counted = { quantityFlag: true, recordUndeliverUnitFlag: true }
  const available = async () =>
    (await boss('/api/om/changePurchase', { ...counted, sellsOrderId: other.sellsOrderId })).data[0].inTransit
  const free = await available()

  const first = await submit({ ...part(2, 66.67), workflowInfo: { ccTabs: [{ userId: keep.user.id }] } })
  // The goods are still in stock, but reserved for the delivery.
  expect(await available()).toBe(free)
  // The approver sees the value of the delivery in the inbox, while the keeper, who gets a copy,
  // sees the same document with null as its amount.
  for (const [ask, amount] of [[approve, 66.67], [keep, null]] as const) {
    const { data: inbox } = await ask('/api/sys/getBillAll', { billType: 15, page: 0, rows: 0 })
    expect(inbox.list.find(({ billId }: { billId: number }) => billId === first.id)).toMatchObject({ amount })
  }
  // What the contract line has left beside this delivery: 3 - 2 = 1 piece and 100 - 66.67 = 33.33.
  const left = [{ recordUndeliverUnit: 1, recordUndeliverAmount: 33.33 }]
  expect(await load(first.id)).toMatchObject({ status: WAITING, records: left })
  expect(await openLines(sellsOrderId)).toMatchObject(left)
  // A delivery that waits for approval already holds its quantity, so a second one for 2 pieces
  // finds only 1. Stock, fulfilled quantity and ledger stay untouched until the confirmation,
  // which is also refused before the approval.
  expect((await submit(part(2, 50))).message).toContain('只有 1')
  expect(state()).toEqual(before)
  expect((await confirm(first.id)).message).toContain('待确认')
  await agree(first.id)
  expect(await confirm(first.id)).toMatchObject({ status: 200 })
  expect(state()).toMatchObject({ stock: before.stock - 2, done: 2, earned: 66.67, left: 33.33 })
  expect(state().cost).toBeCloseTo(piece * 2, 0)
  // The contract line may not become worth less than what was delivered on it: 66.66 is one cent
  // too little, 66.67 is just enough. Only a copy of the line is changed, so the contract keeps
  // its amount.
  const worth = (amount: number) => () => refuseLessThanTaken(company, [{ ...contract.devo[0]!, amount }], contract.devo)
  expect(worth(66.66)).toThrow('已交付66.67元')
  expect(worth(66.67)).not.toThrow()

  // The 20 asked for here does not last: this is the last piece, which ends up with the remaining
  // 33.33, so that the contract reaches exactly 100 below.
  const second = await submit({ ...part(1, 20), fjList: [{ attaName: '签收单.png', url: 'https://example.com/1.png' }] })
  await agree(second.id)
  const [file] = (await load(second.id)).fjList
  // Attachments are locked once the delivery is approved. The keeper's rejection unlocks them, so
  // the same request succeeds afterwards.
  const removeFile = () => sell.get('/api/public/deleteattach', { attachId: file!.attachmentId })
  expect((await removeFile()).message).toContain('已审批')
  const refusal = { deliverIds: [second.id], rejectReason: '请改期' }
  expect(await keep('/api/rs/rejectDeliver', refusal)).toMatchObject({ status: 200 })
  expect(await load(second.id)).toMatchObject({ status: REJECTED, rejectReason: '请改期' })
  expect(await removeFile()).toMatchObject({ status: 200 })
  // The last piece gets the whole remaining amount.
  expect(await submit(await load(second.id))).toMatchObject({ status: 200, id: second.id })
  // Submitting the rejected delivery again kept its number but started a new approval, so it has
  // to be approved once more before the keeper can confirm it.
  await agree(second.id)
  expect(await confirm(second.id)).toMatchObject({ status: 200 })
  expect(state()).toMatchObject({ stock: before.stock - 3, done: 3, earned: 100, left: 0 })
  expect(await openLines(sellsOrderId)).toEqual([])

  const source = { sellsOrderId, deliverId: first.id }
  const { data: [line] } = await sell('/api/rs/getReverseDeliverOrderDetails', source)
  expect(line).toMatchObject({ recordUnit: 0, recordUndeliverUnit: 2, recordUndeliverAmount: 66.67 })
  // Returns carry negative quantities and name the delivery they belong to. The amount is left
  // out, so the server derives it from the returnable part.
  const goingBack = (recordUnit: number) => ({ referDeliverId: first.id, records: [{ detailId, serviceId, recordUnit }] })
  expect((await submit(goingBack(-3))).message).toContain('只有 2')
  const back = await submit(goingBack(-1))
  // The first return is still pending but already counts: of the 2 delivered pieces only 1 can
  // still go back.
  expect((await submit(goingBack(-2))).message).toContain('只有 1')
  expect(await load(back.id)).toMatchObject({ referDeliverId: first.id, records: [{ recordUnit: -1, recordUndeliverUnit: -1 }] })
  await agree(back.id)
  expect(await confirm(back.id)).toMatchObject({ status: 200 })
  // Half of 66.67 is 33.335, which rounds to 33.34. The earned amount falls from 100 to 66.66, and
  // the same 33.34 is open again on the contract.
  expect(state()).toMatchObject({ stock: before.stock - 2, done: 2, earned: 66.66, left: 33.34 })
  expect(await load(first.id)).toMatchObject({ records: [{ recordUndeliverUnit: 1 }] })

  const cancel = (deliverId: number) => boss('/api/rs/cancelDeliver', { deliverId })
  expect((await cancel(first.id)).message).toContain('请先取消逆交付')
  // The return has to go first, as the delivery it belongs to cannot be cancelled while it exists.
  // Afterwards the whole reading, including stock value and cost, must equal the one from the
  // start.
  for (const { id } of [back, second, first]) expect(await cancel(id)).toMatchObject({ status: 200 })
  expect(state()).toEqual(before)
  expect(await sell('/api/rs/delDeliver', { deliverId: first.id })).toMatchObject({ status: 200 })
})

test('deliveries never exceed the approved contract, neither by a cancelled return nor by a pending change', async () => {
  const contract = contractOver(['BJ-3002', 2, 100])
  const { sellsOrderId, devo: [line] } = contract
  const { detailId } = line!
  const move = async (body: Body) => {
    const { id } = await submit(body)
    await agree(id)
    expect(await confirm(id)).toMatchObject({ status: 200 })
    return id
  }
  const out = await move({ sellsOrderId, records: [{ detailId, recordUnit: 2, recordAmount: 100 }] })
  const back = await move({ referDeliverId: out, records: [{ detailId, recordUnit: -1, recordAmount: -50 }] })
  // After the return, 50 of the contract is delivered. Cancelling the return would raise that to
  // 100 again, more than the 90 the line is worth now, so the request is refused.
  line!.amount = 90
  expect((await boss('/api/rs/cancelDeliver', { deliverId: back })).message).toContain('不能取消')
  // `agreed` holds the approved state while the contract itself carries a pending change. The deep
  // copy matters: a shallow one would share the line with the contract and take over the 5 pieces
  // and 500 set next.
  contract.agreed = { ...structuredClone(contract), attributes: [] }
  Object.assign(line!, { quantity: 5, amount: 500 })
  // Counted from the approved 2 pieces and 90, not from the pending 5 and 500: 2 - 1 = 1 piece and
  // 90 - 50 = 40 are open.
  expect(await openLines(sellsOrderId)).toMatchObject([{ recordUndeliverUnit: 1, recordUndeliverAmount: 40 }])
})

test('a delivery and its return are booked on the approved project, even if the contract has another one since', async () => {
  const [agreed, wanted, later] = projects.of(company).map(({ projectId }) => projectId)
  // Revenue per project. The demo data may have entries there already, so the test compares with
  // `before` and not with zero.
  const earned = () => [agreed, wanted, later].map((projectId) => booked(company, 'delivered', {}, { projectId }))
  const before = earned()
  const contract = contractOver(['BJ-3002', 1, 100])
  // The contract is approved with the first project and then changed to the second, without
  // approval. The delivery must be booked on the first.
  contract.projectId = agreed
  contract.agreed = { ...structuredClone(contract), attributes: [] }
  contract.projectId = wanted
  const { sellsOrderId, devo: [{ detailId } = { detailId: 0 }] } = contract
  const move = async (recordUnit: number, referDeliverId?: number) => {
    const { id } = await submit({ sellsOrderId, referDeliverId, records: [{ detailId, recordUnit }] })
    await agree(id)
    expect(await confirm(id)).toMatchObject({ status: 200 })
    return id
  }
  const deliverId = await move(1)
  expect(earned()).toEqual([cents(before[0]! + 100), before[1], before[2]])
  // Now the third project applies without any approved state to fall back on. The return must
  // still be booked on the first project, because it takes project, department and employee from
  // the entries of its delivery.
  delete contract.agreed
  contract.projectId = later
  const back = await move(-1, deliverId)
  expect(earned()).toEqual(before)
  // The request for the return is sent first, since a delivery with a return cannot be cancelled.
  // Delivery and return had already balanced, so removing both leaves the revenue as it was.
  const cancelled = [back, deliverId].map((id) => boss('/api/rs/cancelDeliver', { deliverId: id }))
  expect((await Promise.all(cancelled)).map(({ status }) => status)).toEqual([200, 200])
  expect(earned()).toEqual(before)
})

test('a return only accepts serial numbers of its delivery that were not returned before', async () => {
  const { serviceId } = product('CP-1002')
  const { sellsOrderId, devo: [line] } = contractOver(['CP-1002', 2, 1000])
  const { detailId } = line!
  // Each serial number in stock is a lot of its own with one piece. Lots without stock are left
  // out, so a delivered serial number disappears from this list.
  const free = () => lotsAt(company, { serviceId, whId }).filter(({ quantity }) => quantity > 0)
  const before = free()
  const attributeList = before.slice(0, 2).map(({ values: list }) => ({ quantity: 1, list }))
  const records = [{ detailId, serviceId, recordUnit: 2, attributeList }]
  // Goods with serial numbers need one for each piece: no serial numbers for 2 pieces is refused,
  // and so are two serial numbers for 1 piece.
  expect((await submit({ sellsOrderId, records: [{ ...records[0], attributeList: [] }] })).message).toContain('属性')
  expect((await submit({ sellsOrderId, records: [{ ...records[0], recordUnit: 1 }] })).message).toContain('不一致')
  const { id } = await submit({ sellsOrderId, records })
  await agree(id)
  await confirm(id)
  expect(free()).toEqual(before.slice(2))
  const question = { serviceId, inventoryId: id, detailId, direction: 2, type: 2 }
  const { data: { pageInfo } } = await keep('/api/attri/selectByWhDetail', question)
  expect(pageInfo).toHaveLength(2)
  const returned = { detailId, serviceId, recordUnit: -1, attributeList: attributeList.slice(0, 1) }
  // A serial number that looks like the delivered one but has another value. It must be refused
  // because it is not part of the delivery, and the message names it.
  const made = { ...attributeList[0]!, list: [{ ...attributeList[0]!.list[0]!, valueId: '', valueName: 'X1' }] }
  const foreign = { referDeliverId: id, records: [{ ...returned, attributeList: [made] }] }
  expect((await submit(foreign)).message).toContain('X1')
  const back = await submit({ referDeliverId: id, records: [returned] })
  // The first return is not even approved yet, but its serial number already counts as returned.
  // Otherwise two returns could bring back the same piece.
  expect((await submit({ referDeliverId: id, records: [returned] })).message).toContain('已退回')
  await agree(back.id)
  expect(await confirm(back.id)).toMatchObject({ status: 200 })
  // The first serial number is back in its old lot, and the second is still delivered, so only the
  // lot at position 1 is missing.
  expect(free().map(({ lotId }) => lotId)).toEqual(before.filter((_, at) => at !== 1).map(({ lotId }) => lotId))
})

test('saving a delivery unchanged keeps its amounts, even for users who may not see them', async () => {
  // Both users save their own draft. The salesperson may set an amount, while the keeper's 40 is
  // ignored and replaced by the share of the open amount: 100 × 3 / 7 = 42.86.
  for (const ask of [sell, keep]) {
    const { sellsOrderId, devo: [line] } = contractOver(['BJ-3002', 7, 100])
    const records = [{ detailId: line!.detailId, recordUnit: 3, recordAmount: 40 }]
    const { data: id } = await ask('/api/rs/saveDeliver', { sellsOrderId, whId, oparateTime: now(), records, note: '送货上门' })
    // Another delivery takes one piece at a different price.
    const other = [{ detailId: line!.detailId, recordUnit: 1, recordAmount: 1 }]
    expect(await submit({ sellsOrderId, records: other })).toMatchObject({ status: 200 })
    const before = await load(id)
    expect(before).toMatchObject({ status: DRAFT, records: [{ recordUnit: 3, recordAmount: ask === sell ? 40 : 42.86 }] })
    // The keeper gets null as amount and sends it back. The saved amount must survive that, which
    // is checked by loading the draft as the salesperson.
    const seen = await load(id, ask)
    expect(seen.records[0]!.recordAmount === null).toBe(ask === keep)
    expect(await ask('/api/rs/saveDeliver', seen)).toMatchObject({ status: 200 })
    expect(await load(id)).toEqual(before)
  }
})

test('invalid requests are refused with a reason and change nothing', async () => {
  const { sellsOrderId, devo: [line] } = contractOver(['BJ-3002', 7, 100])
  const { detailId } = line!
  const records = [{ detailId, recordUnit: 3, recordAmount: 40 }]
  const body = { sellsOrderId, whId, oparateTime: now(), records }
  const { data: draft } = await sell('/api/rs/saveDeliver', body)
  // Each case has the user, the path, the body and a part of the expected reason. The draft
  // belongs to the salesperson, so the keeper can neither save nor delete it. It also reserves
  // nothing, which is why 8 pieces are refused with 7 left and not with 4.
  const cases: [Ask, string, Body, string][] = [
    [approve, 'confirmDeliver', { deliverId: draft }, '待确认'],
    [await signIn('13800000004'), 'submitDeliver', body, '您无此权限'],
    [await signIn('13800000004'), 'getDeliverOne', { deliverId: draft }, '您无此权限'],
    [keep, 'saveDeliver', { ...body, deliverId: draft }, '仅单据创建人'],
    [keep, 'delDeliver', { deliverId: draft }, '仅单据创建人'],
    [sell, 'submitDeliver', { ...body, oparateTime: '' }, '交付日期'],
    [sell, 'submitDeliver', { ...body, whId: '' }, '仓库'],
    [sell, 'submitDeliver', { ...body, records: [] }, '不能为空'],
    [sell, 'submitDeliver', { ...body, records: [{ detailId, recordUnit: 0 }] }, '数量'],
    [sell, 'submitDeliver', { ...body, records: [{ detailId, recordUnit: -1 }] }, '负数'],
    [sell, 'submitDeliver', { ...body, records: [{ detailId, recordUnit: 8 }] }, '只有 7'],
    [sell, 'submitDeliver', { ...body, records: [{ detailId, recordUnit: 1, recordAmount: 101 }] }, '金额'],
    [sell, 'submitDeliver', { ...body, records: [...records, ...records] }, '一次'],
    [sell, 'submitDeliver', { ...body, oparateTime: dayjs().subtract(10, 'month') }, '会计期'],
    [sell, 'submitDeliver', { referDeliverId: draft, ...body }, '已确认'],
    [boss, 'cancelDeliver', { deliverId: draft }, '不能取消'],
  ]
  // Drafts and open lines are compared as text before and after, so that a refused request that
  // still changed something is noticed.
  const before = JSON.stringify([await load(draft), await openLines(sellsOrderId)])
  for (const [ask, path, sent, reason] of cases) {
    // The path is part of both sides, so a failed comparison shows which request caused it.
    expect([path, (await ask(`/api/rs/${path}`, sent)).message]).toEqual([path, expect.stringContaining(reason)])
  }
  // Even a draft keeps its contract from being deleted.
  expect((await boss('/api/om/deleteSellsorder', { sellsOrderId })).message).toBe('已被“合同交付”使用')
  expect(JSON.stringify([await load(draft), await openLines(sellsOrderId)])).toBe(before)
})

test('a service charged by time is reported monthly and cannot be delivered by documents', async () => {
  const contract = contractOver(['FW-9003', 3, 100], ['BJ-3002', 1, 10])
  const { sellsOrderId, sellsOrderNo, devo: [{ detailId } = { detailId: 0 }] } = contract
  const rows = async (status: number): Promise<MonthRow[]> =>
    (await sell('/api/rs/getDeliverByAnyField', { orgId: 1, status, keyword: sellsOrderNo, oparateTime: now() })).data.list
  const earned = () => booked(company, 'delivered', {}, { contractId: sellsOrderId })
  const [row] = await rows(TO_REPORT) as [MonthRow]
  expect(row).toMatchObject({ recordUnit: 0, recordUndeliverUnit: 3, recordUndeliverAmount: 100 })
  // The monthly service is missing among the lines that a delivery can take, and submitting it
  // directly is refused as well.
  expect(await openLines(sellsOrderId)).toMatchObject([{ serviceNo: 'BJ-3002' }])
  expect((await submit({ sellsOrderId, records: [{ detailId, recordUnit: 1 }] })).message).toContain('按期提报')

  const report = (fields: Body) =>
    sell('/api/rs/updateRsDeliverRecord', { ...row, recordUnit: 2, recordAmount: 66.67, ...fields })
  expect((await report({ recordUnit: 4 })).message).toContain('0 到 3')
  // With `bctag` the month is only saved: it keeps its values but stays on the list of months to
  // report. Without it, the month is reported and leaves that list.
  await report({ bctag: true, bz: '已上门' })
  expect(await rows(TO_REPORT)).toMatchObject([{ recordUnit: 2, recordUndeliverAmount: 33.33, bz: '已上门' }])
  await report({})
  expect(await rows(TO_REPORT)).toEqual([])
  const change = (status: MonthStatus, rejectReason = '') =>
    keep('/api/rs/RsDeliverChange', { records: [{ recordId: row.recordId }], status, rejectReason })
  expect((await change(MONTH_REJECTED)).message).toContain('理由')
  await change(MONTH_REJECTED, '数量不对')
  // A rejected month returns to the list of months to report, with its own status and the reason,
  // and can be reported again.
  expect(await rows(TO_REPORT)).toMatchObject([{ status: MONTH_REJECTED, rejectReason: '数量不对' }])
  await report({})
  // Finishing the contract must not hide a month that still waits for confirmation. Revenue is
  // booked only by the confirmation, which works once, and cancelling the month takes both revenue
  // and quantity back.
  contract.status = DONE
  expect(await rows(REPORTED)).toHaveLength(1)
  expect(earned()).toBe(0)
  await change(MONTH_CONFIRMED)
  expect((await change(MONTH_CONFIRMED)).message).toContain('已处理')
  expect([earned(), fulfilled(company, detailId)]).toEqual([66.67, 2])
  expect(await sell('/api/rs/cancelRsDeliverRecord', { recordId: row.recordId })).toMatchObject({ status: 200 })
  expect([earned(), fulfilled(company, detailId)]).toEqual([0, 0])
})

test('a month in a closed period cannot be reported, so the first open one is selected by default', async () => {
  const { devo: [line], sellsOrderNo } = contractOver(['FW-9003', 3, 100])
  // The line now starts eight months ago, so its first months lie in closed periods.
  line!.createTime = dayjs().subtract(8, 'month').format('YYYY-MM-DD HH:mm:ss')
  const { list: [row] } = (await sell('/api/rs/getDeliverByAnyField', { orgId: 1, keyword: sellsOrderNo })).data
  const report = (recordId: number) => sell('/api/rs/updateRsDeliverRecord', { recordId, recordUnit: 1, recordAmount: 30 })
  expect((await report(row.recordId)).message).toContain('会计期')
  // With an empty date the server chooses the month itself. It must skip the closed ones and start
  // five months back, and reporting that month works.
  const { records: [first] } = (await sell('/api/rs/getDeliverOne', { deliverId: row.deliverId, oparateTime: '' })).data
  expect(first.oparateTime.slice(0, 7)).toBe(dayjs().subtract(5, 'month').format('YYYY-MM'))
  expect(await report(first.recordId)).toMatchObject({ status: 200 })
})

test('without the confirmation step, deliveries count when approved and months when reported', async () => {
  const contract = contractOver(['FW-9003', 3, 100], ['BJ-3002', 2, 10])
  const { sellsOrderId, sellsOrderNo, devo: [, goods] } = contract
  const earned = () => booked(company, 'delivered', {}, { contractId: sellsOrderId })
  const stock = () => onHand(company, { serviceId: goods!.serviceId })
  const before = stock()
  const option = company.options.find(({ type }) => type === 5)!
  // Action 0 makes `confirmsAtOnce` true for the company. The last line of the test has to undo
  // this, because the other tests share the company and expect a separate confirmation.
  await boss('/api/sys/updateCustomOption', { id: option.id, action: 0 })

  const { id } = await submit({ sellsOrderId, records: [{ detailId: goods!.detailId, recordUnit: 2 }] })
  expect([(await load(id)).status, earned()]).toEqual([WAITING, 0])
  // The approval itself confirms the delivery here, so revenue and stock change without a request
  // from the keeper. No amount was given, so both pieces get the full 10.
  await agree(id)
  expect([(await load(id)).status, earned(), stock()]).toEqual([CONFIRMED, 10, before - 2])

  const rows = async () =>
    (await sell('/api/rs/getDeliverByAnyField', { orgId: 1, keyword: sellsOrderNo, oparateTime: now() })).data.list
  const [{ recordId }] = await rows()
  const report = (bctag: boolean) =>
    sell('/api/rs/updateRsDeliverRecord', { recordId, recordUnit: 1, recordAmount: 30, bctag })
  await report(true)
  // A month that is only saved books nothing, so the revenue stays at 10. Reporting it confirms it
  // at once and adds 30, which makes 40.
  expect([await rows(), earned()]).toMatchObject([[{ status: TO_REPORT }], 10])
  await report(false)
  expect([await rows(), earned()]).toMatchObject([[{ status: MONTH_CONFIRMED }], 40])
  await boss('/api/sys/updateCustomOption', { id: option.id, action: 1 })
})

test('in the demo data, the revenue in the ledger equals the delivered amounts of the contract lines', () => {
  for (const each of companies) {
    for (const { sellsOrderId, sellsOrderNo, docType, devo } of contracts.of(each)) {
      if (docType !== SALES) continue
      // Adds up what the contract lines count as delivered, which is kept apart from the ledger.
      // The two must match for each sales contract, and the order number in the comparison shows
      // which one does not.
      const delivered = sum(devo, ({ detailId }) => fulfilled(each, detailId, 'amount'))
      expect([sellsOrderNo, booked(each, 'delivered', {}, { contractId: sellsOrderId })]).toEqual([sellsOrderNo, delivered])
    }
    expect(entries(each, 'delivered').every(({ serviceId }) => serviceId)).toBe(true)
  }
})
