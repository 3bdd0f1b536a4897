/*
 * Provides fixed example figures for the sample cards, in the same shape for each subject: a
 * title, figures and mostly a chart. Amounts pass through the formatter of the real cards, and the
 * company and sales samples also reuse their builders, so a change there shows up here. The month
 * labels are worked out from today's date once, when the module is loaded. The numbers agree with
 * each other within a card and partly across cards, so change related ones together.
 */
import dayjs from 'dayjs'
import { moneyFormatNice, ratioFormat } from '@/shell/format'
import { companyFigures } from '../cards/companyFigures'
import { BLUE, GREEN, ORANGE } from '../charts'
import { salesSeries } from '../contractBoards'
import type { Sample } from './SampleCard.vue'

const label = (date: dayjs.Dayjs) => date.format('YY年MM月')
/**
 * Ends with the current month: in March 2024 it runs from "23年10月" to "24年03月". Charts that use it
 * need six values.
 */
export const halfYear = Array.from({ length: 6 }, (_, i) => label(dayjs().subtract(5 - i, 'month')))
/**
 * January to December of the current year, including months still to come, so it needs twelve
 * values.
 */
const wholeYear = Array.from({ length: 12 }, (_, month) => label(dayjs().startOf('year').add(month, 'month')))

export const money = (caption: string, amount: number) => ({ label: caption, value: moneyFormatNice(amount) })

/**
 * One row for each page of `companyFigures`, matched by position. Reordering the figures there
 * means reordering the icons here, and a third page would fail for lack of a row.
 */
const companyIcons = [
  ['icon-dingdan', 'icon-zijinqingkuang', 'icon-yeji-xinqianyeji', 'icon-yeji-huikuanyeji', 'icon-caigou', 'icon-daifukuan'],
  [
    'icon-yingliqingkuang', 'icon-kucunguanli', 'icon-jiaofuyeji', 'icon-wanglai-yingshouguanlibiao', 'icon-feiyongjilu',
    'icon-wanglai-yingfuguanlibiao',
  ],
]

export const company: Sample = {
  title: '公司简报',
  tone: 'purple',
  figures: companyFigures({
    executiveProject: 12,
    amountBalance: 2_860_000,
    salesNewSignAmount: 1_280_000,
    salesReturnAmount: 936_500,
    purchaseNewSignAmount: 412_000,
    purchasePayAmount: 305_800,
  }).map((page, at) => page.map((figure, place) => ({ ...figure, icon: companyIcons[at][place] }))),
}

/**
 * The totals follow from the ranking: 720,000 + 560,000 signed is 1,280,000. Less the 936,500
 * received, 343,500 is left to settle; less the 990,000 delivered, 290,000 is left to deliver.
 */
export const contracts: Sample = {
  title: '合同/项目',
  tone: 'blue',
  tabs: ['销售情况', '项目情况', '采购情况'],
  drawing: {
    title: '本月业绩排名',
    categories: ['李晓', '王芳'],
    series: salesSeries({
      rankingVO: {
        receiveAmountList: [520_000, 416_500],
        chargeAmountList: [610_000, 380_000],
        newSignAmountList: [720_000, 560_000],
      },
    }),
  },
  figures: [[
    { label: '销售新签金额(元)', value: '1280000' },
    money('本月回款金额(元)', 936_500),
    undefined,
    money('待结算金额(元)', 343_500),
    money('本月交付金额(元)', 990_000),
    money('待交付金额(元)', 290_000),
  ]],
}

/**
 * The last month of each series is the current balance: 538,000, made up of 126,000 overdue and
 * 412,000 not yet due, and 343,500 unsettled as in the sales sample.
 */
export const flows: Sample = {
  title: '往来情况',
  tone: 'blue',
  tabs: ['应收看板', '应付看板'],
  drawing: {
    title: '过去半年应收情况',
    categories: halfYear,
    series: [
      { name: '应收账款', values: [420_000, 380_000, 510_000, 465_000, 590_000, 538_000], colour: GREEN, stack: 'all' },
      { name: '销售未结算', values: [120_000, 160_000, 90_000, 210_000, 175_000, 343_500], colour: ORANGE, stack: 'all' },
    ],
  },
  figures: [[
    money('应收余额(元)', 538_000),
    money('逾期应收(元)', 126_000),
    money('账期内应收(元)', 412_000),
    money('销售未结算(元)', 343_500),
  ]],
}

/**
 * The twelve values add up to the yearly profit of 1,620,000, and the last is the profit of this
 * month: 990,000 - 798,000 = 192,000, or 19.4 percent of the income.
 */
export const profit: Sample = {
  title: '盈利情况',
  tone: 'blue',
  tabs: ['盈利情况', '收支情况'],
  drawing: {
    title: '全年盈利情况',
    categories: wholeYear,
    line: true,
    series: [{
      name: '金额',
      values: [86, 72, 118, 125, 97, 142, 156, 131, 168, 174, 159, 192].map((thousands) => thousands * 1000),
      colour: BLUE,
    }],
  },
  figures: [[
    money('本月利润(元)', 192_000),
    money('本年利润(元)', 1_620_000),
    { label: '本月利润率', value: String(ratioFormat(0.194)) },
    { label: '本年利润率', value: String(ratioFormat(0.162)) },
    money('本月交付收入(元)', 990_000),
    money('本年交付收入(元)', 10_000_000),
    money('本月记账支出(元)', 798_000),
    money('本年记账支出(元)', 8_380_000),
  ]],
}

/**
 * The expected tax is the last month's difference: 63,150.50 - 39,680.25 = 23,470.25.
 */
export const invoices: Sample = {
  title: '开票情况',
  tone: 'purple',
  drawing: {
    title: '过去半年发票情况',
    categories: halfYear,
    series: [
      { name: '开票税额', values: [42_600, 51_200, 38_900, 60_400, 55_700, 63_150.5], colour: GREEN },
      { name: '收票税额', values: [31_800, 36_500, 29_300, 41_900, 44_200, 39_680.25], colour: ORANGE },
    ],
  },
  figures: [[
    money('本月预计税负(元)', 23_470.25),
    undefined,
    money('本月开票税额(元)', 63_150.5),
    { label: '本月开票(张)', value: '27' },
    money('本月收票税额(元)', 39_680.25),
    { label: '本月收票(张)', value: '36' },
  ]],
}

/**
 * The last value continues the one before it: 1,120,000 + 412,000 in - 464,000 out = 1,068,000.
 * The undefined entries keep the later figures at their index.
 */
export const stock: Sample = {
  title: '库存情况',
  tone: 'green',
  drawing: {
    title: '库存总值',
    categories: halfYear,
    line: true,
    series: [{ name: '金额', values: [920_000, 985_000, 874_000, 1_030_000, 1_120_000, 1_068_000], colour: BLUE }],
  },
  figures: [[
    money('库存总值(元)', 1_068_000),
    undefined,
    money('生产加工中总值(元)', 236_000),
    undefined,
    money('本月入库金额(元)', 412_000),
    money('待入库金额(元)', 98_000),
    money('本月出库金额(元)', 464_000),
    money('待发货金额(元)', 290_000),
  ]],
}
