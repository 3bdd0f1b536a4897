/*
 * Holds the menu of the app and the favourites that users pick from it. The table `groups` is
 * turned into the reply format once at load, and `entries` indexes the result by id. Favourites
 * are stored as ids only and joined with their menu entry for each reply. Users without stored
 * favourites get defaults by role, filtered by permission; once they save a choice, it replaces
 * the defaults as a whole.
 */
import { FIXED_GROUP, STOCK_GROUP, type DmFavorite, type DmFavoriteGroup } from '../../src/home/records'
import type { Need } from '../../src/shell/rightsTable'
import { permissionsOf } from '../core/permissions'
import { post, refuse, stockOn, table, type Company, type Employee } from '../core'
import { menuColours } from '../menuColours'

const FAVOURITES = 7

/**
 * The authority '-1' means that no permission is needed. A row without a route gets no target in
 * the reply.
 */
type Row = [
  id: number, dmName: string, authority: Need, mobileIcon: string, route?: string,
  params?: Record<string, unknown>,
]

/**
 * Ids must be unique across all groups, since `entries` is keyed by id alone. Stored and default
 * favourites refer to them, so a removed or renumbered entry would make those lookups fail.
 */
const groups: [typeName: string, dmType: number, color: string, rows: Row[]][] = [
  ['销售', 1, menuColours.sales, [
    [1, '销售合同', 'om:sale:view', 'icon-dingdan', 'Order'],
    [2, '销售结算', 'rs:sale:view', 'icon-yingshou', 'Settlement'],
    [3, '合同交付', 'rs:deliver:view', 'icon-jiaofuyeji', 'deliver'],
    [4, '交付确认', 'rs:deliver:confirm', 'icon-baozheng', 'deliverConfirm'],
    [8, '批量提报', 'rs:deliver:add', 'icon-jindu', 'deliverAdd'],
    [9, '可销售退货', 'rs:deliver:add', 'icon-xiaoshoutuihuodan', 'rejected'],
    [5, '待收款项', 'fs:receive:add', 'icon-wanglai-yingshouguanlibiao', 'pendingReciverList'],
    [6, '收款认领', 'fs:receive:view', 'icon-yeji-huikuanyeji', 'paymentClaim'],
    [7, '预收款', 'rs:prepaid:view', 'icon-dingdan-xiangmuyingshou', 'otherPaymentList'],
  ]],
  ['采购', 3, menuColours.purchase, [
    [10, '采购合同', 'om:purchase:view', 'icon-caigou', 'procurementOrder'],
    [11, '采购结算', 'es:purchase:view', 'icon-dingdan-caigoufenxi', 'expense',
      { erType: '7', title: '采购结算列表', isblocked: true }],
    [12, '预付款', 'es:prepay:menu', 'icon-daifukuan', 'otherSellOrder', { billType: '2', title: '预付款列表' }],
  ]],
  ['费用', 4, menuColours.expense, [
    [20, '费用报销', 'er:es:view', 'icon-feiyongbaoxiao', 'expense', { erType: '6', title: '费用报销' }],
    [21, '费用记录', 'er:er:menu', 'icon-feiyongjilu', 'spendingRecord', { title: '费用记录列表', num: -1 }],
    [22, '员工借款', 'er:loan:menu', 'icon-jiekuanchanpin', 'otherSellOrder',
      { billType: '1', title: '员工借款列表' }],
    [23, '其他付款', 'es:otherpay:menu', 'icon-daifukuan', 'otherSellOrder', { billType: '0', title: '其他付款' }],
    [24, '其他支出单', 'es:other:view', 'icon-jizhang', 'otherExpenses'],
  ]],
  ['资金', 5, menuColours.money, [
    [30, '付款', 'fs:pay:add', 'icon-daifukuan', 'pendingPayList'],
    [31, '资金流水', 'fs:biz:view', 'icon-zijin-zijinliushui', 'businessaccounts'],
    [32, '资金调拨', 'fs:biz:view', 'icon-zijinqingkuang', 'businessAllocation'],
    [33, '凭证', 'aa:aa:view', 'icon-zongzhang', 'voucher'],
  ]],
  ['发票', 6, menuColours.invoices, [
    [40, '开票申请', 'tm:apply:view', 'icon-fapiaoqingkuang', 'makeInvoice'],
    [41, '开票登记', 'tm:register:add', 'icon-jinxiaoxiangshui-xiaoxiangshuitongjibiao', 'invoiceRegist'],
    [50, '我的发票', '-1', 'icon-baoxiao', 'invoiceEmpty'],
  ]],
  ['库存/加工', STOCK_GROUP, menuColours.goods, [
    [60, '库存查询', 'wh:query:view', 'icon-kucunguanli', 'check'],
    [61, '入库管理', 'wh:in:view', 'icon-caigouruku', 'inInventory'],
    [62, '出库管理', 'wh:out:view', 'icon-xiaoshouchuku', 'outInventory'],
    [58, '可采购退货', 'wh:out:view', 'icon-caigoutuihuo', 'rejectedWh'],
    [59, '借用借出单', 'wh:out:view', 'icon-jiekuanchanpin', 'lendOut'],
    [63, '调拨管理', 'wh:move:view', 'icon-diaobo', 'allocation'],
    [64, '库存盘点', 'wh:inventoryCheck:add', 'icon-baobiao', 'InventoryCheck'],
    [65, '组装拆卸', 'wh:assembler:add', 'icon-chanpin', 'disassembly'],
    [66, '生产加工', 'wh:product:view', 'icon-shengchan', 'processing'],
    [67, '物料清单', 'setting:wh:material', 'icon-zongzhang-kemumingxizhang', 'materialsList'],
    [68, '工序管理', 'setting:wh:process', 'icon-jilu', 'workProcedure'],
    [69, '工序报工', 'wh:workOrder:menu', 'icon-kucun-jishijijiangongzihuizong', 'unbookedOrderList'],
  ]],
  ['项目与资料', 7, menuColours.records, [
    [70, '项目', 'setting:fin:pro:view', 'icon-dingdan-xiangmufenxi', 'projectHouse'],
    [71, '预算管理', 'bg:bg:view', 'icon-qita-zijinyucenew', 'budget'],
    [72, '往来单位', 'setting:biz:related:menu', 'icon-wanglaiqingkuang', 'setCompany'],
    [73, '产品服务', 'setting:biz:service:menu', 'icon-kucunguanli', 'setProduct'],
    [74, '收付款计划', 'setting:fin:settle:view', 'icon-zongzhang-kemuyuebiao', 'setSettlementCondition'],
  ]],
  ['系统初始化', FIXED_GROUP, menuColours.elsewhere, [
    [80, '期初余额', '-1', 'icon-zongzhang-zichanfuzhaibiao'],
    [81, '科目设置', '-1', 'icon-xiangmu'],
    [82, '审批流程', '-1', 'icon-jiaofuyeji'],
    [83, '打印模板', '-1', 'icon-shenqing'],
  ]],
]

/**
 * Spreading `false` or `undefined` adds nothing, so the hint appears only in the fixed group, and
 * the target only in entries that have a route.
 */
const menu: DmFavoriteGroup[] = groups.map(([typeName, dmType, color, rows]) => ({
  typeName,
  dmType,
  ...(dmType === FIXED_GROUP && { pc: '请到PC端操作' }),
  dmFavoriteList: rows.map(([id, dmName, authority, mobileIcon, name, params]) => ({
    id, dmName, authority, mobileIcon, color, ...(name && { mobilePathjsonObject: { name, params } }),
  })),
}))

/**
 * Keeps the group type beside each entry, since the entry itself lacks it and the checks below
 * depend on it.
 */
const entries = new Map(
  menu.flatMap(({ dmType, dmFavoriteList }) => dmFavoriteList.map((entry) => [entry.id, { entry, dmType }] as const)),
)

interface Favourite {
  favouriteId: number
  userId: number
  /** Id of the menu entry. */
  pid: number
}

const favourites = table<Favourite, 'favouriteId'>('favouriteId')
const ownOf = (company: Company, userId: number) => favourites.of(company).filter((one) => one.userId === userId)

/**
 * Deletes and adds instead of updating, so that the new records follow the order of `pids`.
 * `ownOf` returns a new array, so removing records does not disturb the loop.
 */
function replaceFavourites(company: Company, { id: userId }: Employee, pids: number[]) {
  for (const one of ownOf(company, userId)) favourites.remove(company, one)
  for (const pid of pids) favourites.add(company, { userId, pid })
}

/**
 * Stock entries need two things: the permission, and `stockOn` for the company.
 */
function mayUse(company: Company, { roleCode }: Employee, { authority }: DmFavorite, dmType: number) {
  return (authority === '-1' || permissionsOf(roleCode).includes(authority)) && (dmType !== STOCK_GROUP || stockOn(company))
}

/** First default favourites by role, followed by those for all users. */
const firstByRole: Record<string, number[]> = {
  cgry: [10, 11], cnry: [30, 5, 31], cwry: [30, 5, 11], kgry: [61, 62, 4], xsry: [1, 2],
}

/** Favourites of a user who has not chosen any. */
const defaultFavourites = (company: Company, user: Employee) =>
  [...new Set([...(firstByRole[user.roleCode] ?? []), 1, 10, 20, 21, 61, 62, 31, 69, 50])].filter((pid) => {
    // Each id in the default lists must exist in the menu. The limit applies after this filter, so
    // later ids fill the places of refused ones. For `xsry` the candidates start with 1, 2, 10,
    // 20, and the second 1 is dropped as a duplicate.
    const { entry, dmType } = entries.get(pid)!
    return mayUse(company, user, entry, dmType)
  }).slice(0, FAVOURITES)

post('/api/index/getAllDmFavorite', () => menu)

post('/api/index/getMySysFavorite', ({ company, user }) => {
  const own = ownOf(company, user.id)
  const shown = own.length ? own : defaultFavourites(company, user).map((pid) => ({ favouriteId: pid, pid }))
  // `id` must come after the spread: it replaces the menu id by the record id, while `pid` keeps
  // the menu id.
  return shown.map(({ favouriteId, pid }) => ({ ...entries.get(pid)!.entry, id: favouriteId, pid }))
})

post('/api/index/updateSysFavorite', ({ company, user, body }) => {
  // Accepts a single value or a list and removes duplicates: "5" and [5, 5] both give [5], and a
  // missing value gives an empty list.
  const pids = [...new Set([body.ids ?? []].flat().map(Number))]
  if (!pids.length) refuse('至少保留一个应用!')
  if (pids.length > FAVOURITES) refuse('至多保留七个应用!')
  // An unknown id, or one that is not a number, has no entry and counts as part of the fixed
  // group, so it is refused too. Replacing comes last, so a refused request changes nothing.
  if (pids.some((pid) => (entries.get(pid)?.dmType ?? FIXED_GROUP) === FIXED_GROUP)) refuse('所选应用不能收藏')
  replaceFavourites(company, user, pids)
})
