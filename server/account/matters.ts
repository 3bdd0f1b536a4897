/*
 * Builds the menu from which users create documents, arranged by industry. The industry picks a
 * list of group keys from `menus`, each key leads to a group of entries, and the route turns those
 * into the names, colours and page targets that the app shows. A to-do group with the number of
 * pending approvals comes first. Users can store their industry, which then decides the menu
 * whenever a request names none.
 */
import { stockKinds } from '../../src/kits/goods/kindTable'
import { OTHER } from '../../src/kits/goods/records'
import { RECEIVABLE } from '../../src/settlement/records'
import type { Need } from '../../src/shell/rightsTable'
import { post, refuse, stockOn, type Call } from '../core'
import { inboxOf } from '../core/approval/inbox'
import { person } from '../core/people'
import { menuColours } from '../menuColours'
import { industries } from './organisation'

/**
 * The last two elements become the page name and its parameters in the answer; omitted parameters
 * are sent as an empty object. The authority is passed on to the app and not checked here, so the
 * menu alone does not keep anyone from an action.
 */
type Entry = [name: string, description: string, authority: Need, icon: string, route: string, params?: object]

/**
 * The keys serve twice: `menus` refers to them, and the answer sends them as the `type` of a
 * group.
 */
const groups: Record<string, { name: string; color: string; entries: Entry[] }> = {
  sales: {
    name: '销售',
    color: menuColours.sales,
    entries: [
      ['销售合同', '登记客户、明细和收款计划', 'om:sale:add', 'icon-dingdan', 'salesOrderEdit'],
      ['销售结算', '按合同生成应收款项', 'rs:sale:add', 'icon-yingshou', 'saleSettlement', { id: -1, jstype: RECEIVABLE, soId: -1 }],
      ['收款', '登记客户付来的款项', 'fs:receive:add', 'icon-yeji-huikuanyeji', 'pendingReciverList'],
      ['开票申请', '为客户申请开具发票', 'tm:apply:add', 'icon-fapiaoqingkuang', 'makeInvoiceAdd', { type: 'byMoney' }],
      ['合同交付', '填写待交付合同的进度', 'rs:deliver:add', 'icon-jiaofuyeji', 'unDeliver'],
      ['预收款', '合同签订前先收的款项', 'rs:prepaid:add', 'icon-dingdan-xiangmuyingshou', 'addOtherPayment'],
    ],
  },
  purchase: {
    name: '采购',
    color: menuColours.purchase,
    entries: [
      ['采购合同', '登记供应商、明细和付款计划', 'om:purchase:add', 'icon-caigou', 'purchaseNewOrder'],
      ['采购结算', '没有合同的零星采购', 'es:purchase:new', 'icon-dingdan-caigoufenxi', 'procurementNoOrder', { id: -1 }],
      ['预付款', '按采购合同申请预付', 'es:prepay:menu', 'icon-daifukuan', 'advancePayment', { id: -1, sellId: -1 }],
      ['付款', '支付已审批的款项', 'fs:pay:add', 'icon-zijin-zijinliushui', 'pendingPayList'],
    ],
  },
  expense: {
    name: '费用',
    color: menuColours.expense,
    entries: [
      ['费用报销', '差旅、招待、办公等支出', 'er:es:menu', 'icon-feiyongbaoxiao', 'reimbursement', { id: -1 }],
      ['员工借款', '出差或采购前先借款', 'er:loan:menu', 'icon-jiekuanchanpin', 'otherSellOrderAdd', {
        title: '新建员工借款',
        otherSOType: { icon: 'icon-jiekuanchanpin', typeId: '1', typeName: '员工借款' },
      }],
      ['费用记录', '随手记下，稍后报销', 'er:er:add', 'icon-feiyongjilu', 'spendingRecordAdd'],
    ],
  },
  stock: {
    name: '库存',
    color: menuColours.goods,
    entries: [
      ['入库', '货物进入仓库', 'wh:in:add', 'icon-caigouruku', 'inInventoryEdit', { id: -1, type: stockKinds[OTHER].editor }],
      ['出库', '货物离开仓库', 'wh:out:add', 'icon-xiaoshouchuku', 'outInventoryEdit', { id: -1, type: stockKinds[OTHER].editor }],
      ['调拨', '货物在仓库之间移动', 'wh:move:add', 'icon-kucun-churukumingxi', 'allocationEdit', { id: -1 }],
    ],
  },
  production: {
    name: '生产',
    color: menuColours.goods,
    entries: [
      ['内部加工', '安排本厂生产', 'wh:product:add', 'icon-qitachuku', 'processingAdd', { type: '1', title: '内部加工单' }],
      ['委外加工', '交给外协单位生产', 'wh:product:add', 'icon-qitaruku', 'processingAdd', { type: '3', title: '委外加工单' }],
      ['工序报工', '登记完成的数量和工时', 'wh:workOrder:add', 'icon-kucun-jishijijiangongzihuizong', 'unbookedOrderList'],
    ],
  },
  projects: {
    name: '项目',
    color: menuColours.records,
    entries: [
      ['项目', '新建项目和项目成员', 'setting:fin:pro:add', 'icon-dingdan-xiangmufenxi', 'projectSetting', { id: -1 }],
      ['项目预算', '为项目编制收支预算', 'bg:bg:add', 'icon-qita-zijinyucenew', 'budgetAdd'],
    ],
  },
}

/**
 * Industry codes as in `industries`, each with its groups in display order. Each name must be a
 * key of `groups`, since the route reads the group without a check. A new industry needs an entry
 * here too, or `updateMatterChoose` refuses it.
 */
const menus: Record<string, string[]> = {
  manufacture: ['sales', 'purchase', 'stock', 'production', 'expense', 'projects'],
  trade: ['sales', 'purchase', 'stock', 'expense'],
  engineering: ['projects', 'sales', 'purchase', 'expense'],
  service: ['sales', 'expense', 'projects'],
}

/** First group of the menu for all industries: documents that await the user's approval. */
function toDo(call: Call) {
  // The count is taken from the approval inbox on each request, whereas the entries of the other
  // groups report 0.
  return {
    typeName: '待办',
    type: 'todo',
    chooseList: [{
      matterName: '待我审批',
      matterDescription: '同事提交给您的单据',
      matterNum: inboxOf(call, 1).length,
      mobileIcon: 'icon-zongzhang',
      color: menuColours.toDo,
      authority: '-1',
      mobilePathJsonObject: { name: 'billDocument', params: { activeTab: 'new' } },
    }],
  }
}

// `codeValue` carries the description here, while `/api/public/SignInfo` puts the industry name
// into the field of that name.
post('/api/public/getCreateMatterChoose', () =>
  industries.map(({ code, name, description }) => ({ codeKey: code, codeName: name, codeValue: description })),
)

post('/api/sys/uer/updateMatterChoose', ({ user, body }) => {
  // The keys of `menus` double as the list of valid choices. An unknown or missing value is
  // refused before anything is stored.
  if (!menus[body.matterChoose]) refuse('请选择行业')
  // Stored on the person rather than the membership, so the choice holds in all companies of the
  // user.
  person(user.id)!.matterChoose = body.matterChoose
})

post('/api/index/getCreateMatterChoose', (call) => {
  // The industry in the request wins over the stored one, which makes it possible to look at
  // another menu without saving. New users have an empty choice and get the `manufacture` menu.
  const menu = menus[call.body.industry] ?? menus[call.user.matterChoose] ?? menus.manufacture
  // Without the stock module, `manufacture` shrinks from six groups to sales, purchase, expense
  // and projects, in the same order. The check is made per request, so the menu follows the option
  // of the current company.
  const shown = menu.filter((key) => stockOn(call.company) || !['stock', 'production'].includes(key))
  // The to-do group is put in front after filtering, so it appears for all industries and with the
  // stock module off.
  return [toDo(call), ...shown.map((type) => ({
    typeName: groups[type].name,
    type,
    chooseList: groups[type].entries.map(([matterName, matterDescription, authority, mobileIcon, name, params = {}]) => ({
      matterName,
      matterDescription,
      matterNum: 0,
      mobileIcon,
      color: groups[type].color,
      authority,
      mobilePathJsonObject: { name, params },
    })),
  }))]
})
