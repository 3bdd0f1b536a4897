/*
 * Decides which actions a settlement in the list offers, from its kind, status, creator and the
 * user's permissions, and carries them out. An action either asks for confirmation and sends a
 * request, or opens another screen. Invoicing, receiving and paying load data first, so they take
 * a `staleGuard` before their requests and navigate only if it still holds afterwards.
 */
import { decisions } from '@/components/approval/decisions'
import { confirmAndSend } from '@/components/document/send'
import { payeeAccounts } from '@/components/pick/api'
import { PARTNER } from '@/components/pick/records'
import { readContract } from '@/kits/contract/api'
import type { SellsOrder, SettlementCondition } from '@/kits/contract/records'
import { askRows, listOf, recordOf, showError } from '@/shell/http'
import { go } from '@/shell/nav'
import { toast } from '@/shell/notice'
import { allowed, can, flagOn, isMe, sameId } from '@/shell/session'
import { isOneOf } from '@/shell/status'
import { staleGuard } from '@/shell/visits'
import { collections, fundRecords } from './api'
import {
  DRAFT, FROM_SETTLEMENT, IN_APPROVAL, PAID, PARTLY_RECEIVED, RECEIVABLE, RECEIVED, REFUND, REJECTED, UNPAID, UNRECEIVED,
  type Collection, type SettlementRow,
} from './records'

/**
 * Does nothing, without a message, if the user lacks the permission.
 */
export function openDetail({ receivableId: id, jstype }: SettlementRow, action?: 'agree' | 'reject') {
  if (allowed('rs:sale:view')) go('settlementInfo', { id, jstype, action })
}

const edit = ({ receivableId: id, jstype }: SettlementRow) => go('saleSettlement', { id, jstype, soId: -1 })

/**
 * The id is that of the receivable settlement. Together with `REFUND` it makes `openSettlement`
 * load that settlement and build a refund from it.
 */
const refund = ({ receivableId: id, sellsOrderId }: SettlementRow) =>
  go('saleSettlement', { id, jstype: REFUND, sellsOrderId, soId: -1, action: 'backAmount' })

async function invoice({ taxRate, relatedId, sellsOrderId, subId, invoiceBase }: SettlementRow) {
  // A rate of null or an empty string also counts as 0 here; an undefined one does not.
  if (Number(taxRate) === 0 && !flagOn('isOpenInvoice')) return toast('0税率合同不能开票')
  const isCurrent = staleGuard()
  const contracts = await askRows<{ sellsOrderId: number }>('/api/tm/getInvoiceSells', { isFiltrate: '1', relatedId })
  // An empty list is truthy and goes on to the message about the quota. Only a missing answer ends
  // here.
  if (!contracts || !isCurrent()) return
  const open = contracts.some((one) => sameId(one.sellsOrderId, sellsOrderId))
  if (open) go('makeInvoiceAdd', { type: 'byDetail', sellsOrderId, relatedId, subId, invoiceBase })
  else toast('开票额度不足')
}

/** Opens the form for receiving the open amounts of a settlement, sorted like the terms of the payment plan. */
async function receive({ receivableId, sellsOrderId, sellsOrderNo }: SettlementRow) {
  const isCurrent = staleGuard()
  // The search is by contract number, so it can also find other settlements of the contract. The
  // filter below keeps those of this settlement.
  const [answer, contract] = await Promise.all([
    collections({ page: 1, rows: 100, keyword: sellsOrderNo }), readContract(sellsOrderId),
  ])
  // Checked before the errors, so an outdated failure is not shown either.
  if (!isCurrent()) return
  const failed = [answer, contract].find(({ status }) => status !== 200)
  if (failed) return showError(failed)
  const terms = listOf<SettlementCondition>(recordOf<SellsOrder>(contract.data)?.sevo)
  // If the plan lists terms 7, 3 and 9, collections of 9 and 7 get positions 2 and 0, so 7 comes
  // first. A term that is not in the plan gets -1 and precedes them all.
  const position = ({ settlementId }: Collection) => terms.findIndex((term) => sameId(term.settlementId, settlementId))
  const rows = listOf<Collection>(answer.data)
    .filter(({ billCategory, billId }) => billCategory === FROM_SETTLEMENT && sameId(billId, receivableId))
    .sort((a, b) => position(a) - position(b))
  if (rows.length) go('pendingReciverRec', { type: 'settlement', rows })
  else toast('该结算单没有待收款项')
}

/**
 * The `billCategory` of a refund among payables. It is not a `CollectionKind`, in which 3 means
 * `FROM_PRE_RECEIPT`.
 */
const OF_REFUND = 3

/** Opens the form for paying the open amount of a refund. */
async function pay({ receivableId, status, amount, relatedId, relatedName, ...row }: SettlementRow) {
  const relatedType = row.relatedType || PARTNER
  const isCurrent = staleGuard()
  // Only a partly paid refund needs this request: of 500 with 200 paid, 300 is left. In other
  // states the full amount is used.
  const open = status === PARTLY_RECEIVED ? await fundRecords(receivableId) : undefined
  if (open && open.status !== 200) return showError(open)
  // The first account is the default. Without one, the bank fields stay blank.
  const account = (await payeeAccounts({ type: relatedType, relatedId }))?.[0]
  const payable = {
    amount: open?.data.notSfAmount ?? amount, billId: receivableId, billCategory: OF_REFUND, reciverId: relatedId,
    reciver: relatedName, reciverType: relatedType, bankAccount: account?.relatedBankAccount ?? '',
    bankName: account?.relatedBankName ?? '', relatedBankId: account?.relatedBankId ?? '',
  }
  if (isCurrent()) go('pendingPayPay', { payables: [payable] })
}

/** The buttons of a settlement in the list. */
export function settlementButtons(row: SettlementRow) {
  const { receivableId, jstype, status, userId } = row
  const id = { receivableId }
  const receivable = jstype === RECEIVABLE
  const draft = isOneOf(status, DRAFT, REJECTED)
  // A draft without a creator counts as the user's own.
  const own = draft && (!userId || isMe(userId))
  const open = isOneOf(status, UNRECEIVED, PARTLY_RECEIVED, UNPAID)

  // Buttons that do not apply leave a falsy entry, which the caller has to skip. Besides what
  // `decisions` adds, a partly received settlement offers refund, invoice and, with permission,
  // receipt, but no cancellation.
  return [
    own && { label: '删除', run: () => confirmAndSend('确认要删除吗？', '/api/rs/delRecei', id, '删除成功') },
    own && { label: '修改', run: () => edit(row) },
    ...decisions(row, (action) => openDetail(row, action)),
    receivable && isOneOf(status, PARTLY_RECEIVED, RECEIVED, PAID) && { label: '退款', run: () => refund(row) },
    receivable && (open || isOneOf(status, RECEIVED, PAID)) && { label: '开票', run: () => invoice(row) },
    receivable && open && can('fs:receive:add') && { label: '收款', run: () => receive(row) },
    !receivable && open && can('fs:pay:add') && { label: '付款', run: () => pay(row) },
    isOneOf(status, UNRECEIVED, UNPAID) && {
      label: '取消', run: () => confirmAndSend('确定要取消吗?', '/api/rs/cancelRecei', id, '取消成功！'),
    },
    (status === IN_APPROVAL || (draft && !own)) && { label: '查看', run: () => openDetail(row) },
  ]
}
