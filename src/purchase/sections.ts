/*
 * Describes the sections below a purchase contract: plan, expense reports, invoices, payments,
 * stock and surcharges. Most pair a `load` function, which fetches the rows, with a `card`
 * function, which turns one row into a title and labelled values. Tapping a document number goes
 * through the small `open…` helpers, which choose the panel or viewer by the type of the document.
 * Amounts pass through a money mask bound to a permission.
 */
import { moneyMask } from '@/components/document/money'
import { spendingOf } from '@/kits/contract/api'
import type { SellsOrder, SettlementCondition } from '@/kits/contract/records'
import {
  invoiceSection, planSection, section, spendingCard, withSpecification, type ContractSections,
} from '@/kits/contract/sections'
import { showPayment, showReceipt } from '@/kits/money/show'
import { dateFormat } from '@/shell/format'
import { openPanel } from '@/shell/panels'
import { can } from '@/shell/session'
import { getCGExpenditureList, getCGFKDetail, warehousingSituation } from './api'
import { invoiceProgress, paymentStatus, reportStatus, type PaymentRow, type SettledTerm } from './records'

/**
 * Used for the amounts in the sections and also handed to the payment and receipt viewers, so that
 * both follow the same permission.
 */
const MONEY = 'data:purchase:money:menu'

const openReport = (erId?: number | null, erNo?: string) => openPanel('expenseInfo', { erId, erNo })
const openAdvance = (loanId?: number | null, loanNo?: string) => openPanel('setLoanInfo', { loanId, loanNo }, '查看预支申请')
const openPayment = (id: number) => showPayment(id, { amounts: MONEY })

/** Opens the document whose number was tapped: an expense report that settles the plan term, or an advance that prepays it. */
const openBill = ({ erId, loanId, isErNoList }: SettledTerm) => (tapped: unknown) => {
  // The tapped value may be of any type, but `billNo` is a string and is compared strictly.
  const number = String(tapped)
  // A number that is not in the list, or a missing list, is treated as an advance. The id comes
  // from the term itself; the list only tells which of the two ids applies.
  return isErNoList?.find(({ billNo }) => billNo === number)?.isErNo ? openReport(erId, number) : openAdvance(loanId, number)
}

/**
 * `receivPayId` is the id of a payment or of a receipt, depending on `isPay`, so it must not be
 * used without that flag.
 */
const openMoney = ({ isPay, receivPayId }: PaymentRow) =>
  isPay ? openPayment(receivPayId) : showReceipt(receivPayId, { amounts: MONEY })

/**
 * Keyed by `referType`. The value type includes undefined so that the compiler demands a check for
 * other types.
 */
const references: Record<number, ((id: number) => unknown) | undefined> = { 1: openPayment, 2: openReport, 3: openAdvance }
const openReference = ({ referType, referId }: PaymentRow) => {
  const open = references[referType]
  // Returns a function to call on tap, or undefined for an unknown type, so that the number is
  // then shown without a link.
  return open && (() => open(referId))
}

/** Sections with the documents of a purchase contract. In a `panel` only surcharges have links. */
export function purchaseSections({ sellsOrderId: id, sevo }: SellsOrder, panel: boolean): ContractSections {
  const money = moneyMask(MONEY)
  // Drops the handler in a panel. A new row with a link has to be wrapped in this too, or it would
  // stay tappable there.
  const link = <Open,>(open: Open) => (panel ? undefined : open)

  return [
    planSection(sevo as (SettlementCondition & SettledTerm)[], money, (term) =>
      ['单据号', term.settlementBillNo, link(openBill(term))]),
    section({
      key: 'reported',
      title: '报销情况',
      load: () => getCGExpenditureList(id),
      card: (report) => ({
        title: `单据类型:${report.typeName}`,
        rows: [
          ['报销金额', money(report.amount)],
          ['创建日期', dateFormat(report.createTime)],
          ['单据号', report.erNo, link(() => openReport(report.erId))],
          ['状态', reportStatus(report.status)],
          ['填报人', report.realName],
        ],
      }),
    }),
    invoiceSection(id, { called: '发票', money, date: 'invoiceDate', progress: invoiceProgress }),
    section({
      key: 'paid',
      title: '付款情况',
      load: () => getCGFKDetail(id),
      card: (row) => ({
        rows: [
          ['付款单据号', row.orderNo, link(() => openMoney(row))],
          ['金额', money(row.subAmount)],
          ['付款日期', dateFormat(row.paymentDate)],
          ['参考号', row.referNo, link(openReference(row))],
          ['状态', paymentStatus(row.status)],
        ],
      }),
    }),
    section({
      key: 'stocked',
      title: '入库情况',
      // The rows arrive nested in `detail`; `warehousingSituation` has already moved them to
      // `data`, where the other loaders have theirs.
      load: () => warehousingSituation(id),
      card: (line) => ({
        title: withSpecification(line),
        rows: [
          ['未入库数量', line.unQuantity],
          ['已入库数量', line.quantity],
          ['入库单价', money(line.price)],
          ['入库金额', money(line.amount)],
        ],
      }),
    }),
    can('data:sale:profit:menu') && section({
      key: 'surcharges',
      title: '附加费情况',
      // Without the permission the array holds false in place of this section, and nothing is
      // loaded for it.
      load: () => spendingOf(id),
      card: (row) => {
        const open = () => openPanel('spendingRecordInfo', { spendingRecordId: row.recordId })
        // Rows with an `erCategory` show the number of the expense report, others that of the
        // spending record, but both open the spending record. `as const` keeps the three values a
        // tuple instead of a mixed array.
        const number = ['单据号', row.erCategory ? row.erNo : row.recordNo, open] as const
        return spendingCard(row, moneyMask('data:sale:money:menu'), number, '填报人')
      },
    }),
  ]
}
