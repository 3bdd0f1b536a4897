/*
 * Builds the foldable sections under a sales contract, from its payment plan to related advances
 * and receipts. `saleSections` takes the loaded contract and returns descriptions: a `load`
 * function that fetches rows and a `card` function that turns a row into a title and labelled
 * values. Amounts pass through masks tied to permissions, and numbers of documents may carry a
 * handler that opens the document in a panel. The `panel` flag removes those handlers, and also
 * changes some permissions, fields and sections.
 */
import { sum } from '@/components/decimal'
import { moneyMask } from '@/components/document/money'
import { spendingOf, whole } from '@/kits/contract/api'
import type { SellsOrder, SpendingRow } from '@/kits/contract/records'
import {
  invoiceSection, planSection, section, spendingCard, withSpecification, type ContractSections,
} from '@/kits/contract/sections'
import { showReceipt } from '@/kits/money/show'
import { dateFormat, moneyFormat, ratioFormat } from '@/shell/format'
import { toast } from '@/shell/notice'
import { openPanel } from '@/shell/panels'
import { can } from '@/shell/session'
import {
  listInvoiceForSaleOrder, loanreceipt, omsk, sellsorderTB, sellsOrderPurchaseSituation, workOrders,
} from './api'
import { incomeInvoiceStatus, invoiceStatus, moneyStatus, workOrderStatus } from './records'

const EXPENSE_REPORT = 1
const [STOCK_IN, STOCK_OUT, EXPENSE] = [1, 2, 3]

/** Opens the document that contains a spending record, or the record itself if there is none yet. */
function openSpending({ erCategory, direction, erId, recordId }: SpendingRow) {
  // `Number` turns null or an empty string into 0 and undefined into NaN. All of these are falsy,
  // so a record with neither code falls through to the last return.
  const [category, way] = [Number(erCategory), Number(direction)]
  // Must stay ahead of the stock checks: category 1 with direction 2 opens the expense, not the
  // stock-out document.
  if (category === EXPENSE_REPORT || way === EXPENSE) return openPanel('expenseInfo', { erId })
  if (way === STOCK_OUT) return openPanel('outInventoryDetails', { outRecord: recordId }, '查看出库单')
  if (way === STOCK_IN) return openPanel('inventoryDetails', { inRecord: recordId }, '查看入库单')
  // Catches the remaining codes, for example category 2 without a direction, and tells the user
  // that the details can be viewed on a PC.
  if (category || way) return toast('移动端暂时无法查看本单据端详情,如若需要查看,请前往pc端')
  return openPanel('spendingRecordInfo', { spendingRecordId: recordId })
}

/** Sections with the documents of a sales contract. In a `panel` they have no links. */
export function saleSections({ sellsOrderId: id, sevo, projectId }: SellsOrder, panel: boolean): ContractSections {
  const money = moneyMask('data:sale:money:menu')
  // Purchase prices and amounts have their own permission, and inside a panel they depend on the
  // profit permission instead.
  const cost = moneyMask(panel ? 'data:sale:profit:menu' : 'data:purchase:money:view')
  // Returns the handler unchanged on the page and undefined in a panel. A new link in a section
  // that panels also show has to go through this.
  const link = <Open,>(open: Open) => (panel ? undefined : open)
  // A missing or zero `relatedId` falls back to `receivId`. The assertion relies on the row having
  // one of the two.
  const openReceipt = (row: { relatedId?: number; receivId?: number }) => showReceipt((row.relatedId || row.receivId)!)

  // A section ruled out by a permission or by `panel` leaves `false` in its place, so code that
  // walks this array has to skip such entries.
  return [
    planSection(sevo, money, ({ settlementBillNo, receivableId }) =>
      ['销售结算单号', settlementBillNo, link((receivableNo) =>
        openPanel('settlementInfo', { SettlementId: receivableId, receivableNo: String(receivableNo) }))]),
    section({
      key: 'delivered',
      title: '交付情况',
      load: () => sellsorderTB(id),
      card: (line) => ({
        title: `产品服务:${withSpecification(line)}`,
        rows: [
          ['实交付量', moneyFormat(line.trueRecordUnit)],
          ['实交付金额', money(line.trueRecordAmount)],
          ['应交付量', moneyFormat(line.recordUnit)],
          ['应交付金额', money(line.recordAmount)],
          ['待交付量', moneyFormat(line.recordUndeliverUnit)],
          ['待交付金额', money(line.recordUndeliverAmount)],
        ],
      }),
    }),
    section({
      key: 'received',
      title: '收款情况',
      // Receipts and refunds arrive in one list with different fields, hence the fallbacks for
      // name, date and amount. `??` keeps a receipt of 0 as 0. A row with `reciver` shows its
      // number without a link.
      load: () => omsk(id),
      card: (row) => ({
        title: `对方单位：${row.relatedName ?? row.reciver ?? ''}`,
        rows: [
          ['收付款日期', dateFormat(row.receivTime ?? row.paymentDate)],
          ['金额', money(row.receivAmount ?? row.subAmount)],
          ['参考号', row.referNo],
          ['状态', moneyStatus(row.status)],
          row.reciver ? ['收付款单据号', row.orderNo] : ['收款单据号', row.orderNo, link(() => openReceipt(row))],
        ],
      }),
    }),
    invoiceSection(id, {
      called: '开票',
      money,
      date: panel ? 'invoiceDate' : 'createTime',
      progress: invoiceStatus,
      open: link(({ invoiceId }) => openPanel('makeInvoiceInfo', { invoiceId })),
    }),
    can('data:sale:profit:menu') && section({
      key: 'spent',
      title: '支出情况',
      // `source` comes after the spread, so it wins over a key of the same name in `whole`.
      load: () => spendingOf(id, { ...whole, source: 1 }),
      card: (row) => {
        // With a category the number is that of the expense document, without one that of the
        // record, in line with what `openSpending` opens. A panel shows the record number in both
        // cases.
        const number = !panel && row.erCategory ? row.erNo : row.recordNo
        return spendingCard(row, money, ['单据号', number, link(() => openSpending(row))], '经办人')
      },
    }),
    section({
      key: 'bought',
      title: '采购情况',
      load: () => sellsOrderPurchaseSituation(id),
      // `sellsOrderId` of a line is the id of the purchase contract, not of the sales contract
      // whose sections these are.
      card: (line) => ({
        title: withSpecification(line),
        rows: [
          ['采购合同号', line.sellsOrderNo, link(() =>
            openPanel('procurementInfo', { cgSellsOrderId: line.sellsOrderId }))],
          ['单价', cost(line.price)],
          ['数量', line.quantity],
          ['金额', cost(line.amount)],
          ['未结算金额', cost(line.unSettlementAmount)],
          ['已结算金额', cost(line.settlementAmount)],
        ],
      }),
      // Adds the raw amounts and masks the result, so the totals follow the same permission as the
      // cards.
      sum: (lines) => ({
        title: '汇总',
        rows: [
          ['未结算金额', cost(sum(lines.map(({ unSettlementAmount }) => unSettlementAmount)))],
          ['已结算金额', cost(sum(lines.map(({ settlementAmount }) => settlementAmount)))],
        ],
      }),
    }),
    !panel && section({
      key: 'produced',
      title: '工单情况',
      // Asks by project, not by contract id. The section is left out of panels, so its link needs
      // no `link` wrapper.
      load: () => workOrders(projectId),
      card: (order) => ({
        rows: [
          ['单据号', order.processNo, () => openPanel('processingInfo', { processingId: order.processId })],
          ['生产日期', dateFormat(order.processTime)],
          ['摘要', order.processSummary],
          ['产品服务编号', order.serviceNo],
          ['产品服务名称', order.serviceName],
          ['产品服务规格', order.specification || '无规格'],
          ['计划数量', order.plannedQuantity],
          ['实际数量', order.actualQuantity],
          ['状态', workOrderStatus(order.status)],
        ],
      }),
    }),
    section({
      key: 'billed',
      title: '收票情况',
      load: () => listInvoiceForSaleOrder(id),
      card: (invoice) => ({
        rows: [
          ['发票号码', invoice.invoiceNo],
          ['销贷方', invoice.orelatedName],
          ['价税金额', money(invoice.invoiceMoney)],
          ['税率', ratioFormat(invoice.rate)],
          ['开票日期', dateFormat(invoice.invoiceDate)],
          ['进展状态', incomeInvoiceStatus(invoice.status)],
        ],
      }),
    }),
    section({
      key: 'related',
      title: '往来情况',
      load: () => loanreceipt(id),
      // `docCateType` decides what `relatedId` means: 12 opens advance 12 for type 1, and receipt
      // 12 for another type.
      card: (row) => ({
        title: row.docCate,
        rows: [
          ['单据金额', money(row.docAmount)],
          ['未核销金额', money(row.nwoDocAmount)],
          ['日期', dateFormat(row.createDate)],
          ['单据类型', row.docType],
          ['单据编号', row.docNo, link(() => row.docCateType === 1
            ? openPanel('setLoanInfo', { loanId: row.relatedId }, '查看预支申请')
            : openReceipt(row))],
          ['往来单位', row.relatedName],
          ['事由', row.note],
        ],
      }),
    }),
  ]
}
