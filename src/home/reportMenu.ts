/*
 * Holds the complete menu of reports as a constant and reduces it to what the current user may
 * open. `shownReports` first drops whole groups that depend on the stock module or on the finance
 * role, and then leaves the single permissions to `permittedGroups`. The session is read on each
 * call and nothing is stored, so the result has to be asked for again after a change of user or
 * company.
 */
import { permittedGroups } from '@/components/menu/permitted'
import type { Params } from '@/shell/nav'
import type { Need } from '@/shell/rightsTable'
import type { RouteName } from '@/shell/routeTable'
import { inFinance, stockOn } from '@/shell/session'

/**
 * One entry of the menu, with the permission that it needs and the screen that it opens.
 */
export interface Report {
  label: string
  permission: Need
  icon: string
  /** Missing if the report is available on the PC only. */
  to?: RouteName
  /**
   * Tells apart reports that share a screen: `YJfundDetail` serves three of them, with `Dfindex`
   * 0, 1 and 2. Leaving it out would make their entries open the same thing.
   */
  params?: Params
}

interface ReportGroup {
  /**
   * `shownReports` compares this text to hide a group. Renaming 'kcqk' or 'zzbb' only here would
   * make the group visible without its condition, and the compiler would not notice.
   */
  key: string
  title: string
  icon: string
  color: string
  /**
   * A hint for the user, set on the group whose reports have no screen here.
   */
  pc?: string
  /**
   * If no report in it is permitted, the whole group disappears from the menu.
   */
  content: Report[]
}

/**
 * Keeps the table below to one line per report. Without `to`, the entry has no screen to open.
 */
const report = (label: string, permission: Need, icon: string, to?: RouteName, params?: Params): Report =>
  ({ label, permission, icon, to, params })

/**
 * Groups and reports appear in this order. A permission may occur more than once:
 * 'fs:summary:view' opens a report on contracts and another on funds. The reports of 'zzbb' have
 * '-1', which lets everybody in, so for them the finance check in `shownReports` is the only
 * barrier. A report that is added there is visible to all finance users unless it gets a
 * permission of its own.
 */
const reportGroups: ReportGroup[] = [
  {
    key: 'yjqk', title: '业绩报表', icon: 'icon-jiaofuyeji', color: '#d9822b', content: [
      report('回款业绩表', 'rpt:achieve:refund:menu', 'icon-yeji-huikuanyeji', 'YJfundDetail', { Dfindex: 0 }),
      report('交付业绩表', 'rpt:achieve:omexe:menu', 'icon-yeji-jiaofuyeji', 'YJfundDetail', { Dfindex: 1 }),
      report('新签业绩表', 'rpt:achieve:exedetail:menu', 'icon-yeji-xinqianyeji', 'YJfundDetail', { Dfindex: 2 }),
      report('合同执行表', 'fs:summary:view', 'icon-dingdan-dingdanzhihangbiao', 'xmOrderDetail'),
    ],
  },
  {
    key: 'wlqk', title: '往来报表', icon: 'icon-wanglaiqingkuang', color: '#3d8bd4', content: [
      report('应收管理表', 'rpt:daily:bal:view', 'icon-wanglai-yingshouguanlibiao', 'contactInfo', { Dfindex: 0 }),
      report('应付管理表', 'rpt:daily:bal:view', 'icon-wanglai-yingfuguanlibiao', 'contactInfo', { Dfindex: 1 }),
    ],
  },
  {
    key: 'zjqk', title: '资金报表', icon: 'icon-zijinqingkuang', color: '#2e9e6b', content: [
      report('资金余额', 'fs:summary:view', 'icon-zijin-zijinyue', 'fundDetail'),
      report('资金流水', 'fs:biz:view', 'icon-zijin-zijinliushui', 'businessaccounts'),
      report('流入分析表', 'fs:summary:inflow', 'icon-zijin-liurufenxi', 'capitalFlows', { type: 1 }),
      report('流出分析表', 'fs:summary:outflow', 'icon-zijin-liuchufenxi', 'capitalFlows', { type: 2 }),
    ],
  },
  {
    key: 'htgl', title: '合同分析表', icon: 'icon-dingdan', color: '#8a63c9', content: [
      report('销售分析表', 'rpt:order:sale:view', 'icon-dingdan-xiangmufenxi', 'orderFlows', { type: 1 }),
      report('采购分析表', 'fs:summary:inflow', 'icon-dingdan-caigoufenxi', 'orderFlows', { type: 2 }),
    ],
  },
  {
    key: 'fpqk', title: '进销项税报表', icon: 'icon-fapiaoqingkuang', color: '#3d8bd4', content: [
      report('销项统计表', 'rpt:invoice:bal:view', 'icon-jinxiaoxiangshui-xiaoxiangshuitongjibiao', 'invoicetable', {
        Dfindex: 0,
      }),
      report('进项统计表', 'tm:inbound:view', 'icon-jinxiaoxiangshui-jinxiangshuitongjibiao', 'invoicetable', { Dfindex: 1 }),
    ],
  },
  {
    key: 'kcqk', title: '出入库及生产统计表', icon: 'icon-kucunguanli', color: '#2e9e6b', content: [
      report('出入库汇总表', 'rpt:wh:summary:view', 'icon-kucun-churukuhuizong', 'inventorySummary'),
      report('出入库明细表', 'rpt:wh:detail:view', 'icon-kucun-churukumingxi', 'inventoryParticulars'),
      report('工作量汇总表', 'rpt:wh:timePieceCounting:menu', 'icon-kucun-jishijijiangongzihuizong', 'paymentList'),
    ],
  },
  {
    key: 'ylbx', title: '盈利情况', icon: 'icon-yingliqingkuang', color: '#d9822b', content: [
      report('公司利润表', 'rpt:profit:corp:view', 'icon-zongzhang-gongsilirunbiaosvg', 'YLfundDetail', { Dfindex: 0 }),
      report('多维利润表', 'rpt:profit:3d:view', 'icon-yingli-duoweilirunbiao', 'YLfundDetail', { Dfindex: 1 }),
      report('收入表', 'rpt:income:summary:view', 'icon-dingdan-xiangmuyingshou', 'YLfundDetail', { Dfindex: 2 }),
      report('支出表', 'rpt:cost:summary:view', 'icon-dingdan-xiangmuyingfu', 'YLfundDetail', { Dfindex: 3 }),
    ],
  },
  {
    key: 'zzbb', title: '总账报表', icon: 'icon-zongzhang', color: '#8a63c9', pc: '请到PC端操作', content: [
      report('资产负债表', '-1', 'icon-zongzhang-zichanfuzhaibiao'),
      report('利润表', '-1', 'icon-kfjk'),
      report('现金流量表', '-1', 'icon-qita-zijinyucenew'),
      report('科目余额表', '-1', 'icon-zongzhang-kemuyuebiao'),
      report('科目明细账', '-1', 'icon-zongzhang-kemumingxizhang'),
      report('科目辅助余额表', '-1', 'icon-wanglai-wanglaiyuebiao'),
      report('科目辅助明细表', '-1', 'icon-wanglai-wanglaimingxibiao'),
      report('更多', '-1', 'icon-qita-more-tb'),
    ],
  },
]

/** Reports that the current user may open. */
export function shownReports() {
  // Each item is either the key of a group to hide or `false`, which equals no key. With stock on
  // and no finance role this is `[false, 'zzbb']`, and just the general ledger is dropped.
  const hidden = [!stockOn() && 'kcqk', !inFinance() && 'zzbb']
  return permittedGroups(
    reportGroups.filter(({ key }) => !hidden.includes(key)),
    'content',
    ({ permission }) => permission,
  )
}
