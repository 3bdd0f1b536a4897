/*
 * Creates example stock counts and assembly orders for a company that uses stock, spread over past
 * days and ending in different statuses. Both kinds go through the ordinary requests and are then
 * approved, rejected, confirmed or cancelled as their `End` asks. The counts lock goods in the
 * third warehouse, while the assembly orders move goods between the first two, so the locks do not
 * get in their way.
 */
import { at, daysAgo, demoData, now, perform, stockOn, withRole, type Company } from '../core'
import { averagePrice, onHand, stockDocumentsOf } from '../goods'
import { documentTypes, products, warehouses } from '../masterdata'
import { approval as assemblyApproval, assemblies } from './assemblies'
import { approval as checkApproval, checks } from './checks'

/** The status in which a demo document ends. */
type End = 'done' | 'cancelled' | 'toConfirm' | 'waiting' | 'refused' | 'draft'

/**
 * Plays the keeper's part: once the last stock document is confirmed, the count or order that they
 * belong to is completed.
 */
function confirmAll(company: Company, id: number) {
  const [keeper] = withRole(company, 'kgry')
  for (const made of stockDocumentsOf(company, id)) {
    perform(company, keeper, '/api/wareHouse/whInventoryAll/confirm', { id: made.id })
  }
}

/** Adds stock counts of the spare parts, since few other demo documents move these. */
function count(company: Company) {
  const [keeper, other = keeper] = withRole(company, 'kgry')
  const whId = warehouses.of(company)[2].id
  // More than one piece must be in stock, so that a count of one piece fewer stays positive.
  const goods = products.of(company).filter(({ serviceId, openAttri }) => !openAttri && onHand(company, { serviceId, whId }) > 1)
  const lockServiceIds = goods.map(({ serviceId }) => serviceId)
  // Locks the goods a day before the first count, because submitting a count of unlocked goods is
  // refused. They stay locked for the later counts.
  at(daysAgo(36), () => perform(company, keeper, '/api/wareHouse/lockWarehouse/addLockServices', {
    locked: '1', warehouseId: whId, lockServiceIds,
  }))
  const path = (name: string) => `/api/wareHouse/whInventoryCheckAll/${name}`
  // `found` holds the difference for each product by position: [0, 1, 0, -1] means one extra piece
  // of the second and one missing of the fourth. An undefined or absent entry leaves the product
  // out, except in a draft, which lists it as not yet counted.
  const send = (days: number, end: End, found: (number | undefined)[], memo = '') => at(daysAgo(days), () => {
    const lines = goods.flatMap(({ serviceId }, index) => {
      // Read inside `at`, after the earlier counts have changed the stock, because a quantity that
      // differs from the stock is refused.
      const quantity = onHand(company, { serviceId, whId })
      const differs = found[index]
      if (differs !== undefined) return [{ serviceId, quantity, checkNum: quantity + differs }]
      return end === 'draft' ? [{ serviceId, quantity }] : []
    })
    // These three get no approver, so submission approves them at once. The others wait for the
    // second keeper.
    const approved = end === 'done' || end === 'cancelled' || end === 'toConfirm'
    const checkId = perform<number>(company, keeper, path('save'), {
      whId, memo, userId: other.id, status: end === 'draft' ? '0' : '1', inventoryCheckDetails: lines,
      workflowInfo: { verifierTabs: approved ? [] : [{ userId: other.id }] },
    })
    if (end === 'refused') checkApproval.reject(company, checks.get(company, checkId), '镀锌方管请复盘')
    if (end === 'done' || end === 'cancelled') confirmAll(company, checkId)
    if (end === 'cancelled') perform(company, keeper, path('cancel'), { checkId })
  })
  send(35, 'done', [0, 1, 0, -1], '季度盘点')
  send(20, 'cancelled', [0, 0, -1, 0], '抽盘')
  send(9, 'refused', [0, 0, 0, 2])
  // Without differences no stock documents are made, so approval already completes this count and
  // `confirmAll` finds nothing to do.
  send(4, 'done', [0, 0, 0, 0], '月末盘点')
  send(2, 'toConfirm', [0, 1])
  send(1, 'waiting', [undefined, undefined, -1, 0])
  send(0, 'draft', [0, 0])
}

type Part = [serviceNo: string, quantity: number]

function assemble(company: Company) {
  const [keeper] = withRole(company, 'kgry')
  const [{ id: raw }, { id: finished }] = warehouses.of(company)
  // Undefined if the company lacks this type, in which case the finished orders get no processing
  // expense.
  const spending = documentTypes.of(company).find(({ typeName }) => typeName === '外协加工费')
  const path = (name: string) => `/api/sys/whManufactureAll/${name}`
  const linesOf = (parts: Part[]) => parts.map(([serviceNo, quantity]) => {
    const { serviceId } = products.of(company).find((product) => product.serviceNo === serviceNo)!
    // Uses the average price at the time of the order, since `linesOf` is called within `at`.
    return { serviceId, quantity, price: averagePrice(company, serviceId) }
  })
  type Places = [to: number, from: number]
  const send = (days: number, end: End, processSummary: string, places: Places, comes: Part[], goes: Part[]) =>
    at(daysAgo(days), () => {
      const processId = perform<number>(company, keeper, path('addAssembler'), {
        processSummary, processTime: now(), inWhId: places[0], outWhId: places[1], assemblerId: keeper.id,
        status: end === 'draft' ? -1 : 1, inService: linesOf(comes), outService: linesOf(goes),
      })
      const order = assemblies.get(company, processId)
      if (end === 'refused') assemblyApproval.reject(company, order, '请先确认螺栓规格')
      if (end === 'done' || end === 'cancelled' || end === 'toConfirm') assemblyApproval.agree(company, order)
      // An order that is to be cancelled is confirmed first, so it shows stock that was moved and
      // put back.
      if (end === 'done' || end === 'cancelled') confirmAll(company, processId)
      if (end === 'cancelled') perform(company, keeper, path('cancelAssembler'), { processId })
      if (end === 'done' && spending) {
        perform(company, keeper, '/api/es/addExpenditureRecord', { processId, amount: 180, expensesType: spending.typeId })
      }
    })
  // Assembling takes parts from the raw warehouse and puts the result in the finished one. Taking
  // a machine apart goes the other way.
  const [put, take]: Places[] = [[finished, raw], [raw, finished]]
  send(44, 'done', '组装输送带接头套件', put, [['BJ-3003', 10]], [['YL-4003', 6], ['JX-6006', 4]])
  send(27, 'done', '拆卸展会样机', take, [['YL-4004', 8], ['JX-6004', 12]], [['CP-2003', 1]])
  send(18, 'cancelled', '组装批头组件', put, [['BJ-3002', 20]], [['YL-4003', 2]])
  send(7, 'refused', '组装输送带接头套件', put, [['BJ-3003', 5]], [['YL-4003', 3], ['JX-6006', 2]])
  send(3, 'toConfirm', '组装批头组件', put, [['BJ-3002', 30]], [['YL-4003', 3]])
  send(2, 'waiting', '组装输送带接头套件', put, [['BJ-3003', 8]], [['YL-4003', 5], ['JX-6006', 3]])
  send(1, 'draft', '拆卸滚筒升降移载机', take, [['YL-4004', 8]], [['CP-2003', 1]])
}

demoData((company) => {
  if (!stockOn(company)) return
  count(company)
  assemble(company)
})
