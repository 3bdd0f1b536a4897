/*
 * Describes each tab of the contract card as data: who may see it, how to load a board for a
 * month, and how to turn that board into figures and a chart. A board that `ask` loaded goes to
 * `figures` and `plot` of the same tab, since those two read fields that only this kind of board
 * has. Missing lists are passed on as undefined and missing categories as an empty list, so an
 * incomplete board still gives a plot.
 */
import type { Plot } from '@/components/chart/options'
import { moneyFormatNice } from '@/shell/format'
import type { Envelope } from '@/shell/http'
import type { Right } from '@/shell/rightsTable'
import { projectBoard, purchaseBoard, salesBoard } from './api'
import { BLUE, GREEN, ORANGE } from './charts'
import type { ProjectBoard, PurchaseBoard, SalesBoard } from './records'

interface Tab<Board extends object> {
  name: string
  permission: Right
  ask: (month: Date) => Promise<Envelope<Board>>
  /** Storage key of the cached board. */
  key: string
  /**
   * The order here is the order of the figures. `keyof Board` makes a misspelt field fail to
   * compile.
   */
  figures: [label: string, field: keyof Board][]
  plot: (board: Board) => Plot
}

/**
 * Hides the type of the board behind `object`, so that tabs of different boards fit into one
 * array. The casts check nothing at run time.
 */
const tab = <Board extends object>({ figures, plot, ...rest }: Tab<Board>) => ({
  ...rest,
  // Without a board all labels still come out, each with what `moneyFormatNice` makes of
  // undefined.
  figures: (board: object = {}) =>
    figures.map(([label, field]) => ({ label, value: moneyFormatNice((board as Board)[field]) })),
  plot: (board: object) => plot(board as Board),
})

/**
 * Values match `salesNameList` by position. Series with the same `stack` are piled into one bar
 * per name; without it the bars stand side by side.
 */
export const salesSeries = ({ rankingVO: ranking }: SalesBoard, stack?: string) => [
  { name: '回款业绩', values: ranking?.receiveAmountList, colour: GREEN, stack },
  { name: '交付业绩', values: ranking?.chargeAmountList, colour: ORANGE, stack },
  { name: '新签业绩', values: ranking?.newSignAmountList, colour: BLUE, stack },
]

export const contractBoards = [
  tab<SalesBoard>({
    name: '销售',
    permission: 'index:board:sales:view',
    ask: salesBoard,
    key: 'setSalesData',
    figures: [
      ['销售新签金额(元)', 'newSignAmount'],
      ['本月交付金额(元)', 'deliveredThisMonth'],
      ['本月回款金额(元)', 'salesReturnAmount'],
    ],
    plot: (board) => ({ categories: board.rankingVO?.salesNameList ?? [], series: salesSeries(board, 'all') }),
  }),
  tab<ProjectBoard>({
    name: '项目',
    permission: 'index:board:project:view',
    ask: projectBoard,
    key: 'setProjectData',
    figures: [
      ['本月项目利润(元)', 'cumulativeProfit'],
      ['本月项目产值(元)', 'cumulativeOutputValue'],
      ['本月项目支出(元)', 'cumulativeExpense'],
    ],
    plot: ({ rankingVO }) => ({
      categories: rankingVO?.projectNameList ?? [],
      series: [
        { name: '项目实际利润', values: rankingVO?.projectProfitList, colour: GREEN },
        { name: '项目预算利润', values: rankingVO?.projectAmountList, colour: ORANGE },
      ],
    }),
  }),
  tab<PurchaseBoard>({
    name: '采购',
    permission: 'index:board:purchase:view',
    ask: purchaseBoard,
    key: 'setPurchaseData',
    figures: [
      ['采购新签金额(元)', 'newSignAmount'],
      ['本月入库金额(元)', 'inboundThisMonth'],
      ['本月结算金额(元)', 'settlementThisMonth'],
    ],
    plot: ({ halfYearVO }) => ({
      categories: halfYearVO?.monthList ?? [],
      series: [
        { name: '采购结算金额', values: halfYearVO?.settlementList, colour: GREEN, stack: 'all' },
        { name: '采购入库金额', values: halfYearVO?.inboundList, colour: ORANGE, stack: 'all' },
        { name: '新签采购金额', values: halfYearVO?.newSignAmountList, colour: BLUE, stack: 'all' },
      ],
    }),
  }),
]
