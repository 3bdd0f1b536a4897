/*
 * Tests bills, orders, job bookings and wage totals through the routes, signed in as four users
 * with different rights. Each test picks existing data by a query, remembers the values it finds
 * and compares later answers with them, so few figures are written down. Nothing here resets the
 * data between tests, so changes such as an approved dosage or a booking remain for the tests that
 * follow.
 */
import { beforeAll, expect, test } from 'vitest'
import {
  BY_PIECE, BY_TIME, type BillOfMaterials, type BookingRow, type PendingLine, type ProcessingOrder, type WageTotal,
} from '../../src/production/records'
import { sum } from '../core'
import { signIn } from '../testing'

type Ask = Awaited<ReturnType<typeof signIn>>
/**
 * The keeper edits bills and orders, the head decides approvals, the worker books jobs, and the
 * boss reads wage totals and manages partners.
 */
let keeper: Ask, head: Ask, worker: Ask, boss: Ask
beforeAll(async () => {
  ;[keeper, head, worker, boss] = await Promise.all(['13800000006', '13800000020', '13800000021', '13800000001'].map(signIn))
})

/**
 * Status 1 approves and 2 rejects. The record must be waiting for approval, since `verifierUser`
 * supplies the id of the pending decision.
 */
const decide = (verifierUser: BillOfMaterials['verifierUser'], status: 1 | 2) =>
  head('/api/sys/modifyStatus', { wfvtId: verifierUser!.wfvtId, status, backMessage: '请核对' })

const detail = async (processId: number) =>
  (await keeper<ProcessingOrder>('/api/sys/whManufactureAll/detail', { processId })).data

test('a bill stays in force while a change waits for approval, and after its rejection', async () => {
  const { list } = (await keeper('/api/whMaterialsAll/list', { billStatus: 0 })).data
  const { billId, serviceId } = list[0]
  // `billStatus` selects the version: 0 reads the content in force, 2 the latest content,
  // including a change that still waits.
  const read = async (billStatus: number) =>
    (await keeper<BillOfMaterials>('/api/whMaterialsAll/one', { billId, billStatus })).data
  // Asks by product instead of by bill, which gives the materials that production would use now.
  const dosages = async () =>
    (await keeper('/api/whMaterialsAll/one', { serviceId })).data.detailVOList.map((line: { dosage: number }) => line.dosage)
  const former = await read(0)
  const before = await dosages()
  // Every change starts from the bill as first read and gives all its lines the same dosage.
  const change = (dosage: number | string) => keeper('/api/whMaterialsAll/update', {
    ...former, detailList: former.detailVOList.map((line) => ({ ...line, dosage })), workflowInfo: {},
  })

  expect((await change('0.125')).message).toContain('用量')
  // Each row holds the new dosage, the decision, the bill status afterwards and the dosages then
  // in force. The rejected 77 must leave the old values, so the second row can still compare with
  // `before`; the approved 88 replaces them on every line.
  for (const [dosage, decision, status, after] of [[77, 2, 0, before], [88, 1, 0, before.map(() => 88)]] as const) {
    expect((await change(dosage)).status).toBe(200)
    // While the change waits, the two versions differ: the old dosage is in force and the new one
    // is only in the latest content.
    expect([(await read(0)).detailVOList[0].dosage, (await read(2)).detailVOList[0].dosage]).toEqual([before[0], dosage])
    expect(await dosages()).toEqual(before)
    expect((await keeper('/api/whMaterialsAll/delete', { billId })).message).toContain('不能删除')
    await decide((await read(2)).verifierUser, decision)
    expect((await read(2)).billStatus).toBe(status)
    expect(await dosages()).toEqual(after)
  }
})

test('a rejected change leaves an order unchanged, and steps with job bookings cannot be deleted', async () => {
  const [line] = (await worker<{ list: PendingLine[] }>('/api/work/getWaitWorkOrder')).data.list
  const before = await detail(line.processId)
  // Status 0 submits the change. Sending -1 asks for a draft, which is refused because the order
  // is in production.
  const change = (fields: object) => keeper('/api/sys/whManufactureAll/modify', { ...before, status: 0, ...fields })
  expect((await change({ status: -1 })).message).toContain('草稿')
  // The request succeeds although the planned quantity is fixed by now: the new quantity is
  // ignored, and only the remark changes.
  expect((await change({ remarks: '先做一半', plannedQuantity: 1e6 })).status).toBe(200)
  const changed = await detail(line.processId)
  expect(changed).toMatchObject({ status: 0, remarks: '先做一半', plannedQuantity: before.plannedQuantity })
  await decide(changed.verifierUser, 2)
  // Comparing the whole step list also shows that ids and statuses of steps survive the rejected
  // change.
  expect(await detail(line.processId)).toMatchObject({ status: 4, remarks: before.remarks, procedureList: before.procedureList })

  await worker('/api/work/addWorkOrder', { pmanId: line.pmanId, principal: worker.user.id, quantity: 1, status: 1 })
  expect((await keeper('/api/work/delProcedureCheck', { pmanId: line.pmanId })).status).not.toBe(200)
  // The rejection has restored the order, so `before` is still a valid base. Leaving out the
  // booked step is the only reason for the refusal.
  const others = before.procedureList.filter(({ pmanId }) => pmanId !== line.pmanId)
  expect((await change({ procedureList: others })).message).toContain('已关联报工单')
})

test('the server computes wages, and booked quantities count from submission until cancellation', async () => {
  const waiting = async () => (await worker<{ list: PendingLine[] }>('/api/work/getWaitWorkOrder', { rows: 0 })).data.list
  // More than 3 pieces must be open, because 3 are booked below and the line should keep a
  // remainder.
  const byPiece = (await waiting()).find(({ billingType, workQuantity }) => billingType === BY_PIECE && workQuantity > 3)!
  const byTime = (await waiting()).find(({ billingType }) => billingType === BY_TIME)!
  // Sends an absurd wage on purpose; the checks below pass only if the server computes its own.
  const book = ({ pmanId, principalType, responseIdList }: PendingLine, fields: object) =>
    worker<number>('/api/work/addWorkOrder', {
      pmanId, principalType, principal: responseIdList[0], status: 4, salary: 1e6, ...fields,
    })
  // A line that is no longer listed counts as having nothing open.
  const open = async () => (await waiting()).find(({ pmanId }) => pmanId === byPiece.pmanId)?.workQuantity ?? 0
  const read = async (orderId: number) => (await worker<BookingRow>('/api/work/getWorkOrderInfo', { orderId })).data

  const day = (from: string, to: string) => ({ startTime: `2026-03-02 ${from}:00`, endTime: `2026-03-02 ${to}:00` })
  // In order: a fraction of a piece, two responsible people at once, an end before the start, and
  // hourly work without times.
  const refusals = [
    [byPiece, { quantity: 1.5 }, '请填写完成数量'],
    [byPiece, { quantity: 1, principal: '3,5' }, '请选择负责人'],
    [byPiece, { quantity: 1, ...day('10:00', '09:00') }, '请选择正确的起止时间'],
    [byTime, { quantity: 1 }, '请选择起止时间'],
  ] as const
  for (const [line, fields, message] of refusals) expect((await book(line, fields)).message).toBe(message)

  const timed = await book(byTime, { quantity: 1, ...day('08:00', '09:59') })
  // 08:00 to 09:59 is 119 minutes, or 1.98 hours, and is cut to 1.9 rather than rounded to 2. At a
  // price of 20, the wage is 20 × 190 = 3800, divided by 100: 38.
  expect(await read(timed.data)).toMatchObject({ userTime: 1.9, salary: Math.round(Number(byTime.price) * 190) / 100 })

  const { data: orderId } = await book(byPiece, { quantity: 3 })
  const booking = await read(orderId)
  expect(booking).toMatchObject({ status: 3, salary: Number(byPiece.price) * 3 })
  // The quantity is taken off at submission, before anyone has approved the booking.
  expect(await open()).toBe(byPiece.workQuantity - 3)
  // Read after the submission, so that the difference checked next comes from the approval alone.
  const cost = (await detail(byPiece.processId)).personCost
  await decide(booking.verifierUser, 1)
  expect((await detail(byPiece.processId)).personCost).toBe(cost + booking.salary)
  expect((await worker('/api/work/cancel', { orderId })).message).toBe('您无此权限')
  expect((await keeper('/api/work/cancel', { orderId })).status).toBe(200)
  // Cancelling an approved booking gives back both the open quantity and the labour cost.
  expect([await open(), (await detail(byPiece.processId)).personCost]).toEqual([byPiece.workQuantity, cost])
})

test('wage totals equal the sum of their procedures and job bookings, for every grouping', async () => {
  const [startTime, endTime] = ['2000-01-01', '2100-01-01']
  const totals = async (query: object) =>
    (await boss<WageTotal[]>('/api/work/getWorkOrderTotalMobile', { startTime, endTime, rows: 0, ...query })).data
  const total = (rows: { salary: number }[]) => sum(rows, ({ salary }) => salary)
  const all = total(await totals({ type: 1 }))
  // Without any wages, all the comparisons below would hold trivially as 0 = 0.
  expect(all).toBeGreaterThan(0)
  // The position of a key gives its grouping type: `principal` is type 1 and `serviceId` type 4.
  for (const [index, key] of ['principal', 'deptId', 'projectId', 'serviceId'].entries()) {
    const groups = await totals({ type: index + 1 })
    expect(total(groups)).toBe(all)
    for (const { hsId, rowsType: principalType, salary } of groups) {
      // Adding the id of a group under its key splits that group into procedures. `principalType`
      // goes along because employees and partners are told apart by it.
      const procedures = await totals({ type: index + 1, [key]: hsId, principalType })
      expect(total(procedures)).toBe(salary)
      const { proceId } = procedures[0]
      // Goes one level deeper, for the first procedure of each group only: its single bookings
      // must add up to its total.
      const query = { [key]: hsId, principalType, proceId, tableDetail: true, startTime, endTime }
      const { list } = (await boss<{ list: BookingRow[] }>('/api/work/getWorkOrderList', query)).data
      expect(total(list)).toBe(procedures[0].salary)
    }
  }
})

test('a partner who is responsible for a procedure cannot be deleted', async () => {
  const { data: partner } = await boss('/api/sys/addrc', { relatedName: '杭州富阳区新登热处理厂', relatedType: 3 })
  // The responsible id belongs to a partner, so `proceType` must be the kind for which partners
  // are looked up. Otherwise the id would be dropped and the procedure refused for lack of a
  // responsible party.
  const procedure = { proceNo: 'GX-RCL', proceName: '热处理', proceType: 2, responseIdList: [partner.relatedId], price: 9 }
  const { data: proceId } = await keeper('/api/sys/procedure/procedure', procedure)
  const remove = () => boss('/api/sys/delData', { value: partner.relatedId, sourceTable: 'sys_related_company_all' })
  expect((await remove()).message).toBe('已被单据 GX-RCL 使用')
  await keeper('/api/sys/procedure/delete', { proceId })
  // The same request succeeds once the procedure is gone, which shows that the procedure alone
  // blocked it.
  expect((await remove()).status).toBe(200)
})
