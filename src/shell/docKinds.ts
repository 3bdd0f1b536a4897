import type { Right } from './rightsTable'
import type { RouteName } from './routeTable'
import type { StockKind } from './stockKind'

/**
 * Kinds of documents that app and server share, with their codes in each service: approval inbox, messages, approval history and
 * comments (`trail`), and approval flows (`category`).
 */
interface DocKind {
  name: string
  /** Route of the detail screen, its id parameter if that is not `id`, and further parameters. */
  route: RouteName
  idParam?: string
  params?: Record<string, unknown>
  list: RouteName
  inbox?: number
  /** Parameters for the detail screen in place of `billReturn`, which makes it return to the inbox. */
  inboxParams?: Record<string, unknown>
  /** Source codes of its messages. New messages use the first one. */
  sources?: readonly number[]
  /** Code of the approval history: one for the whole kind, or one for each sub-kind. */
  trail?: number | Readonly<Record<number, number>>
  category?: number
  /** Status texts in the inbox. Without them, the inbox shows no status. */
  statuses?: Readonly<Record<number, string>>
  /** Permission to see the amount in the inbox. */
  money?: Right
}

const contractStatuses = { 1: '待提交', 2: '待审批', 3: '执行中', 4: '已驳回', 7: '已中止', 8: '已完成' }
const expenseStatuses = {
  1: '保存', 2: '已提交', 3: '审批中', 4: '已驳回', 5: '已审批', 6: '部分付款', 7: '全额付款', 8: '已取消',
}

const kinds = {
  settlement: {
    name: '应收结算单',
    route: 'settlementInfo',
    list: 'Settlement',
    inbox: 1,
    sources: [1, 3],
    // Receivable settlements and refunds.
    trail: { 1: 1, 2: 2 },
    category: 1,
    statuses: {
      1: '未收款', 2: '部分收款', 3: '全部收款', 4: '审批中', 5: '未付款', 6: '已付款', 7: '已驳回',
    },
  },
  expense: {
    name: '支出报销单',
    route: 'expenseInfo',
    list: 'expense',
    inbox: 2,
    sources: [6],
    trail: 6,
    category: 2,
    statuses: expenseStatuses,
  },
  advance: {
    name: '预支申请单',
    route: 'otherSellOrderInfo',
    list: 'otherSellOrder',
    inbox: 3,
    sources: [7],
    trail: 7,
    category: 3,
    statuses: {
      1: '新建', 2: '已提交', 3: '审批中', 4: '已审批', 5: '全额付款', 6: '全部核销', 7: '部分核销', 8: '已驳回',
    },
  },
  fundTransfer: {
    name: '调拨单',
    route: 'businessaccounts',
    list: 'businessaccounts',
    inbox: 4,
    sources: [11],
    trail: 9,
    category: 3,
    statuses: { 0: '待提交', 2: '待审批', 3: '已审批', 5: '已驳回' },
  },
  purchaseContract: {
    name: '采购合同',
    route: 'procurementInfo',
    list: 'procurementOrder',
    inbox: 5,
    sources: [12],
    trail: 14,
    category: 5,
    statuses: contractStatuses,
    money: 'data:purchase:money:menu',
  },
  saleContract: {
    name: '销售合同',
    route: 'orderInfo',
    list: 'Order',
    inbox: 7,
    sources: [10],
    trail: 13,
    category: 7,
    statuses: contractStatuses,
    money: 'data:sale:money:menu',
  },
  processing: {
    name: '生产加工单',
    route: 'processingInfo',
    list: 'processing',
    inbox: 8,
    sources: [17],
    trail: 23,
    category: 8,
    statuses: { [-1]: '待提交', 0: '审批中', 1: '生产中', 2: '待完工', 3: '已完工', 5: '待返工' },
  },
  invoice: {
    name: '开票申请单',
    route: 'makeInvoiceInfo',
    list: 'makeInvoice',
    inbox: 9,
    sources: [18],
    trail: 4,
    category: 9,
    statuses: { 7: '待提交', 11: '审批中', 0: '待开票', 2: '待快递', 3: '待签收', 4: '已完成' },
  },
  budget: { name: '项目预算', route: 'budgetInfo', list: 'budget', inbox: 10, trail: 34, category: 10 },
  assembly: { name: '组装拆卸单', route: 'disassemblyDetail', list: 'disassembly', trail: 36, category: 11 },
  stockOut: {
    name: '出库单',
    route: 'outInventoryDetails',
    list: 'outInventory',
    inbox: 13,
    sources: [13, 22],
    trail: { 1: 21, 2: 17, 3: 19, 4: 24, 5: 26, 6: 36, 8: 37 } satisfies Record<StockKind, number>,
    category: 13,
  },
  stockIn: {
    name: '入库单',
    route: 'inventoryDetails',
    list: 'inInventory',
    inbox: 14,
    sources: [14, 23],
    trail: { 1: 20, 2: 16, 3: 18, 4: 25, 5: 27, 6: 36, 8: 38 } satisfies Record<StockKind, number>,
    category: 14,
  },
  stockCheck: {
    name: '库存盘点单',
    route: 'inventoryCheckInfo',
    list: 'InventoryCheck',
    sources: [33],
    trail: 43,
  },
  delivery: {
    name: '合同交付',
    route: 'deliverEdit',
    list: 'deliver',
    inbox: 15,
    sources: [15, 24],
    trail: 3,
    category: 15,
  },
  reverseDelivery: {
    name: '合同逆交付',
    route: 'reverseDeliverEdit',
    idParam: 'deliverId',
    params: { edit: 1 },
    list: 'deliver',
    inbox: 88,
    sources: [88],
    trail: 3,
    category: 15,
  },
  stockTransfer: {
    name: '库存调拨单',
    route: 'allocationDetails',
    list: 'allocation',
    inbox: 16,
    sources: [25],
    trail: 22,
    category: 16,
  },
  project: {
    name: '项目',
    route: 'projectSetting',
    list: 'projectHouse',
    inbox: 17,
    sources: [30],
    trail: 40,
    category: 17,
  },
  jobBooking: { name: '报工单', route: 'orderDetail', list: 'bookedOrderList', inbox: 18, sources: [31], category: 18 },
  preReceipt: { name: '预收款单', route: 'otherPaymentDetails', list: 'otherPaymentList', trail: 42, category: 19 },
  payment: {
    name: '付款单',
    route: 'pendingPayList',
    list: 'pendingPayList',
    inbox: 21,
    sources: [34],
    trail: 44,
    category: 21,
    statuses: { 4: '待审批' },
  },
  billOfMaterials: {
    name: '物料清单',
    route: 'materialsListDetail',
    list: 'materialsList',
    inbox: 22,
    inboxParams: { status: 2 },
    sources: [35],
    trail: 45,
    category: 22,
    statuses: { 0: '已通过', 1: '已失效', 2: '待审批', 3: '已驳回', 99: '已通过' },
  },
  partner: { name: '往来单位', route: 'relatedInfo', list: 'setCompany', trail: 47 },
} satisfies Record<string, DocKind>

export type DocKindName = keyof typeof kinds

export const docKinds: Readonly<Record<DocKindName, DocKind>> = kinds

interface Target {
  route: RouteName
  params: Record<string, unknown>
}

const all = Object.values(docKinds)

/** The code under which the server stores a document's approval history and comments. */
export function trailCode(kind: DocKindName, subKind?: unknown) {
  const { trail } = docKinds[kind]
  return typeof trail === 'object' ? trail[Number(subKind)] : trail
}

const detailOf = ({ route, idParam = 'id', params }: DocKind, id: unknown): Target => ({
  route,
  params: { [idParam]: id, ...params },
})

export const inboxKind = (code: unknown) => all.find((kind) => kind.inbox === Number(code))

/** The screen that a row of the approval inbox opens; undefined for unknown kinds. */
export function inboxTarget(code: unknown, id: unknown): Target | undefined {
  const kind = inboxKind(code)
  if (!kind) return undefined
  const { route, params } = detailOf(kind, id)
  return { route, params: { ...params, ...(kind.inboxParams ?? { billReturn: true }) } }
}

export function inboxStatus(code: unknown, status: unknown) {
  const statuses = inboxKind(code)?.statuses
  return statuses ? (statuses[Number(status)] ?? '其他') : ''
}

/** Screens of messages that are not about a single document. */
const messageScreens: Record<number, RouteName> = { 21: 'notification', 32: 'billDocument' }

/** The screen that a business message opens, by its source code. */
export function messageSource(source: unknown, id: unknown): Target | undefined {
  const screen = messageScreens[Number(source)]
  if (screen) return { route: screen, params: { id } }
  const kind = all.find(({ sources }) => sources?.includes(Number(source)))
  return kind && detailOf(kind, id)
}
