import type { MenuLocation } from '@/components/menu/permitted'
import type { Need } from '@/shell/rightsTable'

/** An application in the menu. In a favourite, `pid` is the id of the menu entry. */
export interface DmFavorite {
  id: number
  pid?: number
  dmName: string
  authority: Need
  mobileIcon: string
  color: string
  mobilePathjsonObject?: MenuLocation
}

export interface DmFavoriteGroup {
  typeName: string
  dmType: number
  /** A note beside the name. */
  pc?: string
  dmFavoriteList: DmFavorite[]
}

/** `dmType` of the stock module. */
export const STOCK_GROUP = 2
/** `dmType` of the group whose entries cannot be favourites. */
export const FIXED_GROUP = 9

/** Money in yuan, as a number or a text. */
type Amount = number | string | null
/** One amount for each name or month, in the same order. */
type List = Amount[]

export interface CompanyNewsletter {
  executiveProject?: number
  salesNewSignAmount?: Amount
  purchaseNewSignAmount?: Amount
  amountBalance?: Amount
  salesReturnAmount?: Amount
  purchasePayAmount?: Amount
  profitThisMonth?: Amount
  incomeThisMonth?: Amount
  expenseThisMonth?: Amount
  totalInventory?: Amount
  receivableBalance?: Amount
  payableBalance?: Amount
}

export interface FinancialSummary {
  balance?: Amount
  /** Inflow. */
  lr?: Amount
  /** Outflow. */
  lc?: Amount
}

export interface SalesBoard {
  newSignAmount?: Amount
  deliveredThisMonth?: Amount
  salesReturnAmount?: Amount
  rankingVO?: {
    salesNameList?: string[]
    receiveAmountList?: List
    chargeAmountList?: List
    newSignAmountList?: List
  }
}

export interface ProjectBoard {
  cumulativeProfit?: Amount
  cumulativeOutputValue?: Amount
  cumulativeExpense?: Amount
  rankingVO?: { projectNameList?: string[]; projectProfitList?: List; projectAmountList?: List }
}

export interface PurchaseBoard {
  newSignAmount?: Amount
  inboundThisMonth?: Amount
  settlementThisMonth?: Amount
  halfYearVO?: { monthList?: string[]; settlementList?: List; inboundList?: List; newSignAmountList?: List }
}

export interface FlowBoard {
  amount?: Amount
  /** Not yet settled. */
  pendingAmount?: Amount
  unOverdueAmount?: Amount
  overdueAmount?: Amount
}

export interface ProfitBoard {
  profitThisMonth?: Amount
  incomeThisMonth?: Amount
  expenseThisMonth?: Amount
  inAndOutYearVO?: { monthList?: string[]; incomeAmountList?: List; expenseAmountList?: List }
  profitYearVO?: { monthList?: string[]; profitAmountList?: List }
}

export interface ErBoard {
  currentErAmount?: Amount
  currentLoanAmount?: Amount
  typeList?: string[]
  typeAmountList?: List
}

export interface StockBoard {
  amount?: Amount
  /** Value of the goods in production. */
  manuAmount?: Amount
  periodList?: string[]
  amountInList?: List
  amountOutList?: List
}
