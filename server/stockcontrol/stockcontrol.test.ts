/*
 * Tests stock counts, locks and assembly orders through the same requests that users send, with
 * stock read directly from the server's modules to check the effect. The tests follow documents
 * from submission through approval to the keeper's confirmation, rejection or cancellation, and
 * compare quantities and values before and after. They rely on the demo data for products, stock
 * and messages, and choose goods by position from the list that `setUp` returns.
 */
import { expect, test } from 'vitest'
import { SERIAL } from '../../src/kits/attributes/records'
import { IN, OUT } from '../../src/kits/goods/records'
import { CONFIRMED } from '../../src/stock/records'
import {
  ASSEMBLED, ASSEMBLY_REJECTED, CHECK_CONFIRMED, CHECK_REJECTED, CHECK_TO_CONFIRM, CHECK_WAITING,
} from '../../src/stockcontrol/records'
import { booked as total, daysAgo } from '../core'
import { messages } from '../core/messages'
import { companyOf } from '../core/people'
import { lotsAt, onHand, stockDocumentsOf, stockValue } from '../goods'
import { products, warehouses } from '../masterdata'
import { signIn } from '../testing'
import { approval, assemblies } from './assemblies'

const keeper = '13800000006'
const buyer = '13800000004'

const lock = (name: string) => `/api/wareHouse/lockWarehouse/${name}`
const check = (name: string) => `/api/wareHouse/whInventoryCheckAll/${name}`
const stock = (name: string) => `/api/wareHouse/whInventoryAll/${name}`
const order = (name: string) => `/api/sys/whManufactureAll/${name}`

/**
 * Signs in the keeper and picks goods from the first warehouse. `made` looks up the stock
 * documents anew on each call, as rejection and cancellation remove them from the result.
 */
async function setUp() {
  const keep = await signIn(keeper)
  const company = companyOf(keep.user.orgId)!
  const [whId = 0, elsewhere = 0] = warehouses.of(company).map(({ id }) => id)
  // More than 5 in stock leaves room for the tests that count up to 4 pieces too few or take out 4
  // parts.
  const inStock = (tracked: number) => products.of(company).filter(({ serviceId, openAttri }) =>
    openAttri === tracked && onHand(company, { serviceId, whId }) > 5).map(({ serviceId }) => serviceId)
  const made = (id: number) => stockDocumentsOf(company, id)
  return { keep, company, whId, elsewhere, loose: inStock(0), tracked: inStock(1), made }
}

test('locked goods cannot be moved, and a confirmed stock count corrects the stock', async () => {
  const { keep, company, whId, elsewhere, loose: [a = 0, b = 0], tracked: [c = 0], made } = await setUp()
  const chosen = [a, b, c]
  // Tries to move a single piece, so the lock is the only thing that changes between the refusal
  // here and the success at the end.
  const move = (serviceId: number) => keep('/api/wareHouse/whInventoryTransfer/add', {
    transferInWh: elsewhere, transferOutWh: whId, transferDetails: [{ serviceId, transferQuantity: 1 }],
  })
  await keep(lock('addLockServices'), { locked: '1', warehouseId: String(whId), lockServiceIds: chosen.map(String) })
  expect((await move(a)).message).toContain('已锁定盘点')
  // The answer also holds the quantity on hand, so these lines can be sent back as a stock count
  // once the counted numbers are added.
  const { data: lines } = await keep(lock('getLockServicesByWareHouse'), { lockWarehouseId: whId })
  expect(lines.map(({ serviceId }: { serviceId: number }) => serviceId).sort()).toEqual([...chosen].sort())

  // Quantities and values are noted before the count, since cancelling it must restore exactly
  // these.
  const booked = chosen.map((serviceId) => onHand(company, { serviceId, whId }))
  const there = lotsAt(company, { serviceId: c, whId }).filter(({ quantity }) => quantity)
  const value = stockValue(company, a)
  // The value of the stock according to the bookings: all that came in less all that went out.
  const worth = () => total(company, 'stockIn') - total(company, 'stockOut')
  const spent = () => total(company, 'expense')
  const before = [worth(), spent()] as const
  // One serial number is missing and a new one was found, so the total is correct.
  const rows = there.map(({ quantity, values }, index) =>
    ({ quantity, list: values.map((value) => (index || value.fieldType !== SERIAL ? value : { ...value, valueName: 'NEW' })) }))
  const bookedOf = (serviceId: number) => booked[chosen.indexOf(serviceId)]!
  // The three cases: 3 pieces of `a` missing, 2.5 of `b` too many, and `c` with the right total
  // but one serial number exchanged. The stock-out therefore covers `a` and `c`, and the stock-in
  // covers `b` and `c`.
  const counts: Record<number, object> = {
    [a]: { checkNum: bookedOf(a) - 3 },
    [b]: { checkNum: bookedOf(b) + 2.5 },
    [c]: { checkNum: bookedOf(c), attributeList: rows },
  }
  const inventoryCheckDetails = lines.map((line: { serviceId: number }) => ({ ...line, ...counts[line.serviceId] }))
  const inventoryCheckTime = daysAgo(1)
  // No approver is named, so the count goes straight on to the keeper.
  const { data: checkId, message } = await keep(check('save'), { whId, status: '1', inventoryCheckTime, inventoryCheckDetails })
  expect(message).toBe('提交成功！')

  const read = async () => (await keep(check('getInventoryCheckDetail'), { checkId })).data
  expect(await read()).toMatchObject({ status: CHECK_TO_CONFIRM })
  // The first count is still unconfirmed and includes the same products, so a second one is
  // refused.
  expect((await keep(check('save'), { whId, status: '1', inventoryCheckDetails })).message).toContain('正在盘点单')
  const { data: { list } } = await keep(stock('list'), { checkId })
  // Both stock documents carry the time of the count, which was yesterday, not the time of
  // approval.
  expect(list.map(({ createTime }: { createTime: string }) => createTime)).toEqual([inventoryCheckTime, inventoryCheckTime])
  // One confirmation is not enough: the count stays open until the second document is confirmed
  // too.
  await keep(stock('confirm'), { id: list[0].id })
  expect(await read()).toMatchObject({ status: CHECK_TO_CONFIRM })
  await keep(stock('confirm'), { id: list[1].id })
  expect(await read()).toMatchObject({ status: CHECK_CONFIRMED })
  // The lost stock value is booked as an expense.
  expect(worth()).not.toBe(before[0])
  // What the stock loses in value appears as an expense, so the sum of both stays the same.
  expect(worth() + spent()).toBeCloseTo(before[0] + before[1], 2)
  expect(onHand(company, { serviceId: a, whId })).toBe(bookedOf(a) - 3)
  expect(onHand(company, { serviceId: b, whId })).toBe(bookedOf(b) + 2.5)
  // `there` was read before the count, yet its first lot is now 0 and the others are still 1. This
  // holds only because `lotsAt` hands out the stored lots themselves and not copies.
  expect(there.map(({ quantity }) => quantity)).toEqual(there.map((_, index) => Math.sign(index)))

  // A stock count cannot be cancelled while a pending one relies on the corrected stock.
  const again = { serviceId: a, quantity: bookedOf(a) - 3, checkNum: bookedOf(a) - 4 }
  const { data: next } = await keep(check('save'), { whId, status: '1', inventoryCheckDetails: [again] })
  expect((await keep(check('cancel'), { checkId })).message).toContain('正在盘点单')
  // The rejection makes the second count `CHECK_REJECTED`, which no longer blocks cancelling the
  // first.
  await keep(stock('reject'), { id: made(next)[0]!.id, rejectReason: '数错了' })
  expect(await keep(check('cancel'), { checkId })).toMatchObject({ status: 200 })
  expect(chosen.map((serviceId) => onHand(company, { serviceId, whId }))).toEqual(booked)
  // The value of `a` is back as well, and no stock documents are left for the count.
  expect([stockValue(company, a), made(checkId)]).toEqual([value, []])
  expect([worth(), spent()]).toEqual(before)
  // Any value of `locked` other than '1' only removes the locks of the chosen products.
  await keep(lock('addLockServices'), { locked: '-1', warehouseId: whId, lockServiceIds: chosen })
  expect((await move(a)).status).toBe(200)
})

test('a stock count goes to the chosen approver, and is rejected if the keeper rejects its stock document', async () => {
  // Takes the fourth product, which the first test does not touch.
  const { keep, company, whId, loose: [, , , serviceId = 0], made } = await setUp()
  const buy = await signIn(buyer)
  await keep(lock('addLockServices'), { locked: '1', warehouseId: whId, lockServiceIds: [serviceId] })
  const quantity = onHand(company, { serviceId, whId })
  // Names the buyer as approver, so unlike in the first test the count waits for a decision.
  const body = (checkNum: number) => ({
    whId, status: '1', inventoryCheckDetails: [{ serviceId, quantity, checkNum }],
    workflowInfo: { verifierTabs: [{ userId: buy.user.id }] },
  })
  // One missing piece is enough to give the keeper a stock-out to reject later.
  const { data: checkId } = await keep(check('save'), body(quantity - 1))
  const agree = async () => {
    // The id of the pending decision is read each time, because this function serves two rounds of
    // approval.
    const { data: { status, verifierUser } } = await buy(check('getInventoryCheckDetail'), { checkId })
    expect(status).toBe(CHECK_WAITING)
    return buy('/api/sys/modifyStatus', { wfvtId: verifierUser.wfvtId, status: 1 })
  }
  await agree()
  // Approvers see the stock counts that they have decided on, even without the permission to count.
  const { data: { list } } = await buy(check('getInventoryCheckList'))
  expect(list).toMatchObject([{ checkId, status: CHECK_TO_CONFIRM }])
  // The keeper rejects after the approver has agreed, and the count still returns to its creator
  // as rejected.
  await keep(stock('reject'), { id: made(checkId)[0]!.id, rejectReason: '数错了' })
  const { data: refused } = await keep(check('getInventoryCheckDetail'), { checkId })
  expect([refused.status, made(checkId)]).toEqual([CHECK_REJECTED, []])
  // The keeper's reason must reach the history of the count, not only that of the stock document.
  const { data: trail } = await keep('/api/public/orderRecords', { docType: 43, docId: checkId })
  expect(JSON.stringify(trail)).toContain('数错了')

  // Without differences, the keeper has nothing to confirm.
  expect((await keep(check('save'), { ...refused, ...body(quantity) })).status).toBe(200)
  await agree()
  expect((await keep(check('getInventoryCheckDetail'), { checkId })).data.status).toBe(CHECK_CONFIRMED)
  await keep(lock('addLockServices'), { locked: '-1', warehouseId: whId, lockServiceIds: [serviceId] })
})

test('invalid stock counts and assembly orders are refused with a reason', async () => {
  const { keep, company, whId, loose: [a = 0, b = 0], tracked: [c = 0] } = await setUp()
  const buy = await signIn(buyer)
  // `b` stays unlocked on purpose. It serves both for the count that needs a lock and for the
  // assembly orders that must not meet one.
  await keep(lock('addLockServices'), { locked: '1', warehouseId: whId, lockServiceIds: [a, c] })
  // The quantity matches the stock by default, so each case fails only for what it changes.
  const line = (serviceId: number, more: object = {}) =>
    ({ serviceId, quantity: onHand(company, { serviceId, whId }), checkNum: 1, ...more })
  const counted = (...inventoryCheckDetails: object[]) => ({ whId, status: '1', inventoryCheckDetails })
  // A valid order apart from `more`, so the expected reason can come only from the overridden
  // field.
  const assembled = (more: object) => ({
    status: 1, processSummary: '组装', inWhId: whId, outWhId: whId, inService: [{ serviceId: b, quantity: 1, price: 1 }],
    outService: [{ serviceId: b, quantity: 1, price: 1 }], ...more,
  })
  // Each case holds the user who asks, the path, the body and a part of the expected message. The
  // count of `c` fails because it has no attribute rows: these add up to 0, while 1 was counted.
  const cases: [typeof keep, string, object, string][] = [
    [keep, check('save'), counted(), '不能为空'],
    [keep, check('save'), { ...counted(line(a)), whId: '' }, '请选择盘点仓库'],
    [keep, check('save'), counted(line(a, { checkNum: null })), '盘点数量不能为空'],
    [keep, check('save'), counted(line(a, { quantity: 1 })), '库存已变化'],
    [keep, check('save'), counted(line(a), line(a)), '只能盘点一次'],
    [keep, check('save'), counted(line(b)), '未锁定'],
    [keep, check('save'), counted(line(c)), '行明细不一致'],
    [buy, check('save'), counted(line(a)), '无此权限'],
    [buy, lock('add'), { lockWarehouseId: whId }, '无此权限'],
    [keep, order('addAssembler'), assembled({ inService: [] }), '入库明细不能为空'],
    [keep, order('addAssembler'), assembled({ processSummary: '' }), '摘要'],
    [keep, order('addAssembler'), assembled({ outWhId: '' }), '出库仓库'],
    [keep, order('addAssembler'), assembled({ outService: [{ serviceId: b, quantity: 1e6, price: 1 }] }), '库存不足'],
    [keep, order('addAssembler'), assembled({ outService: [{ serviceId: a, quantity: 1, price: 1 }] }), '已锁定盘点'],
    [keep, order('addAssembler'), assembled({ inService: [{ serviceId: a, quantity: 1, price: 1 }] }), '已锁定盘点'],
    [buy, order('addAssembler'), assembled({}), '无此权限'],
  ]
  for (const [ask, path, body, reason] of cases) {
    const { status, message } = await ask(path, body)
    // The reason is compared with itself so that a failure shows which case it was.
    expect([reason, status === 200, message]).toEqual([reason, false, expect.stringContaining(reason)])
  }
  // Lock the whole warehouse, and unlock it again.
  await keep(lock('add'), { lockWarehouseId: whId })
  // Single products cannot be unlocked while the whole warehouse is locked.
  const { message } = await keep(lock('addLockServices'), { locked: '-1', warehouseId: whId, lockServiceIds: [a] })
  expect(message).toContain('整体锁定')
  // The second call unlocks the warehouse. The locks on `a` and `c` do not return, because locking
  // the whole warehouse had already replaced them, so no locked products are left.
  await keep(lock('add'), { lockWarehouseId: whId })
  expect((await keep(lock('getLockServicesByWareHouse'), { lockWarehouseId: whId })).data).toEqual([])
})

test('only messages to the pending approver of an assembly order refer the user to a computer', async () => {
  // Makes no order of its own, so it needs stored messages about orders both waiting and already
  // decided.
  const { keep, company } = await setUp()
  const approver = await signIn('13800000020')
  // Collects the different answers for all of a user's messages whose title matches.
  const assemblerFlags = async (ask: typeof keep, title: RegExp) => {
    const about = messages.of(company).filter((one) => one.userId === ask.user.id && title.test(one.title))
    const answers = about.map(({ msgId }) => ask('/api/sys/getMessageIsbudget', { msgId }))
    return new Set((await Promise.all(answers)).map(({ data }) => data.assembler))
  }
  // The approver gets 'Y' for an order that still waits for a decision and 'N' for those already
  // decided, although the titles are alike.
  expect(await assemblerFlags(approver, /组装拆卸单.*待您审批/)).toEqual(new Set(['N', 'Y']))
  // The creator is only told of the result and has nothing to approve, so the answer is 'N'
  // throughout.
  expect(await assemblerFlags(keep, /组装拆卸单.*已通过审批/)).toEqual(new Set(['N']))
})

test('an assembly order is done once the keeper has confirmed both stock documents, and can be cancelled', async () => {
  // Skips the first five loose products, which keeps clear of those that the tests above count and
  // lock.
  const { keep, company, whId, elsewhere, loose: [, , , , , part = 0, product = 0], made } = await setUp()
  // The part leaves the first warehouse and the product arrives in the second, so each is read
  // where it changes.
  const there = () => [onHand(company, { serviceId: part, whId }), onHand(company, { serviceId: product, whId: elsewhere })]
  const [parts = 0, ready = 0] = there()
  const { data: processId, message } = await keep(order('addAssembler'), {
    status: 1, processSummary: '组装控制箱', inWhId: elsewhere, outWhId: whId,
    inService: [{ serviceId: product, quantity: 2, price: 30 }], outService: [{ serviceId: part, quantity: 4, price: 15 }],
  })
  expect(message).toBe('提交成功！')
  const read = async () => (await keep(order('detailAssembler'), { processId })).data
  const agree = () => approval.agree(company, assemblies.get(company, processId))
  // Approves directly instead of signing in as the approver, since only the steps after approval
  // matter here.
  agree()
  expect(made(processId).map(({ direction }) => direction)).toEqual([OUT, IN])
  const [out, into] = made(processId)
  // Confirms the stock-in first, so that there is a booked movement to reverse when the stock-out
  // is rejected.
  await keep(stock('confirm'), { id: into!.id })
  // Rejecting the stock-out also reverses the confirmed stock-in.
  await keep(stock('reject'), { id: out!.id, rejectReason: '缺件' })
  expect([(await read()).status, there()]).toEqual([ASSEMBLY_REJECTED, [parts, ready]])

  // Sends the rejected order back as it was read, with its `processId`, which submits the same
  // order again. New stock documents are made on the second approval.
  await keep(order('addAssembler'), { ...(await read()), status: 1 })
  agree()
  for (const { id } of made(processId)) await keep(stock('confirm'), { id })
  // Only now do both movements count: 4 parts fewer in one warehouse and 2 products more in the
  // other.
  expect([await read(), there()]).toMatchObject([
    { status: ASSEMBLED, inInventory: { status: CONFIRMED }, outInventory: { status: CONFIRMED } }, [parts - 4, ready + 2],
  ])
  expect((await keep(order('cancelAssembler'), { processId })).status).toBe(200)
  expect(there()).toEqual([parts, ready])
})

test('an assembly order can take out a machine and bring it back in with the same serial number', async () => {
  const { keep, company, whId, made } = await setUp()
  // Needs a lot that is in stock and has a serial number, since taking out and returning the same
  // piece must lead to the same lot.
  const [lot] = lotsAt(company, { whId }).filter(({ quantity, values }) =>
    quantity && values.some(({ fieldType }) => fieldType === SERIAL))
  const { serviceId, values: list } = lot!
  // Lists the quantity of each lot, so a returned machine that ended up in a new lot would show as
  // an extra entry.
  const there = () => lotsAt(company, { serviceId, whId }).map(({ quantity }) => quantity)
  const before = there()
  // The same line goes out and comes in, at the same price and in the same warehouse.
  const line = { serviceId, quantity: 1, price: 500, attributeList: [{ quantity: 1, list }] }
  const refit = { status: 1, processSummary: '改装', inWhId: whId, outWhId: whId, inService: [line], outService: [line] }
  // Runs once with the stock-out confirmed first and once with the stock-in first. In the second
  // run the serial number arrives while the machine is still in stock, and this must be accepted
  // too.
  for (const comesFirst of [false, true]) {
    const { data: processId, message } = await keep(order('addAssembler'), refit)
    expect(message).toBe('提交成功！')
    approval.agree(company, assemblies.get(company, processId))
    const documents = made(processId)
    for (const { id } of comesFirst ? documents.reverse() : documents) {
      expect((await keep(stock('confirm'), { id })).message).toBe('确认成功')
    }
    // One piece out and the same one in leave each lot as it was, both after confirmation and
    // after the order is cancelled.
    expect(there()).toEqual(before)
    expect((await keep(order('cancelAssembler'), { processId })).message).toBe('取消成功！')
    expect(there()).toEqual(before)
  }
})
