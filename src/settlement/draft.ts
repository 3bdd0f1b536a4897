/*
 * Converts settlements between what the server stores, what the editor holds and what is sent
 * back. A draft begins in `blankSettlement`, `storedSettlement` or `refundOf`, and
 * `settlementOnWire` turns it into a request. Both converters drop the sign of line amounts, so
 * the limits and totals in the editor work the same way for refunds as for receivable settlements.
 */
import { sum } from '@/components/decimal'
import { editedFile, editedIn } from '@/components/document/conflicts'
import { editedReceipt } from '@/kits/shares/receipts'
import { DATE_TIME, dateFormat } from '@/shell/format'
import {
  editedLine, IN_APPROVAL, kindName, REFUND, type SettledReceipt, type Settlement, type SettlementKind, type SettlementLine,
  type Term,
} from './records'

/** The form of the settlement editor. The amounts of refunds are positive here. */
export type SettlementDraft = Partial<Omit<Settlement, 'receivableId' | 'relatedId'>> & {
  /**
   * `refundOf` sets this to an empty string, so that a refund is not saved under the id of its
   * source.
   */
  receivableId?: number | ''
  relatedId: number | ''
  jstype: SettlementKind
  jstypeName: string
  subject: string
  settlementList: SettlementLine[]
  receiptsDetailList: SettledReceipt[]
}

/**
 * `amount` is not compared here, because `settlementOnWire` derives it from the lines.
 */
export const editedSettlement = editedIn<SettlementDraft>(
  ['subject', 'receivableDate', 'sellsOrderId', 'relatedId', 'subId', 'paymentId', 'arrivalDate', 'note'],
  { settlementList: editedLine, receiptsDetailList: editedReceipt, fjList: editedFile },
)

export function blankSettlement(jstype: SettlementKind): SettlementDraft {
  const today = dateFormat(new Date())
  return {
    jstype, jstypeName: jstype === REFUND ? '结算退款单' : '销售结算单', subject: '', sellsOrderNo: undefined, relatedId: '',
    relatedName: '', subName: undefined, projectId: undefined, projectName: '', receivableDate: today, arrivalDate: today,
    paymentMethod: undefined, settlementList: [], receiptsDetailList: [], fjList: [], note: '',
  }
}

/** The amount of a term that can be settled or refunded. */
export const openOn = ({ wjamount, yjamount }: Term, jstype: SettlementKind) => (jstype === REFUND ? yjamount : wjamount)

/** Creates a line that settles or refunds the full amount available. */
export const newLine = (term: Term, jstype: SettlementKind): SettlementLine => {
  const { settlementId, sellsOrderId, termName, ration, amount, wjamount, yjamount } = term
  // A term with `wjamount` 300 and `yjamount` 700 starts at 300 in a settlement and at 700 in a
  // refund.
  const objSettledAmount = openOn(term, jstype)
  return { amount, settlementId, wjamount, yjamount, objSettledAmount, ration, termName, sellsOrderId }
}

/**
 * Turns -50 into 50. Missing or non-numeric input becomes 0.
 */
const magnitude = (amount: unknown) => Math.abs(Number(amount) || 0)

/**
 * Converts a stored settlement for the editor. The server deducts the amounts of a settlement from its terms while it waits for
 * approval. Add them back, since saving replaces them.
 */
export function storedSettlement(stored: Settlement): SettlementDraft {
  const isDeducted = stored.status === IN_APPROVAL
  return {
    ...stored,
    jstypeName: kindName(stored.jstype),
    receiptsDetailList: stored.receiptsDetailList ?? [],
    settlementList: stored.settlementList.map((line) => {
      // The sign must go before the amount is added back: a negative refund would lower the open
      // amount instead of raising it.
      const objSettledAmount = magnitude(line.objSettledAmount)
      const deducted = isDeducted ? objSettledAmount : 0
      const open = stored.jstype === REFUND ? 'yjamount' : 'wjamount'
      // With `wjamount` 200 and a line of 300, the editor allows 500 during approval, otherwise
      // 200. If the open amount is missing, `total` is used and nothing is added to it.
      return { ...line, objSettledAmount, [open]: line[open] === undefined ? magnitude(line.total) : sum([line[open], deducted]) }
    }),
  }
}

/** Creates a refund for a settlement. Amounts that were already refunded are left out. */
export function refundOf(source: Settlement): SettlementDraft {
  // Without a status, the refund does not inherit the state of its source, and `settlementOnWire`
  // sends 1 for it.
  const { receivableId: _id, receivableNo: _no, status: _status, receiptsDetailList: _receipts, ...fields } = source
  return {
    ...fields,
    jstype: REFUND,
    jstypeName: kindName(REFUND),
    receivableId: '',
    receiptsDetailList: [],
    fjList: (source.fjList ?? []).map(({ attachmentId: _file, ...file }) => file),
    settlementList: source.settlementList
      .map((line) => {
        const yjamount = magnitude(line.totalSettledAmount)
        // If a line settled 500 but only 300 of its term is still settled, 300 can be refunded. At
        // 0 the line is dropped below.
        return { ...line, objId: '' as const, yjamount, objSettledAmount: Math.min(magnitude(line.objSettledAmount), yjamount) }
      })
      .filter(({ objSettledAmount }) => objSettledAmount > 0),
  }
}

export const totalOf = (lines: SettlementLine[]) => sum(lines.map(({ objSettledAmount }) => objSettledAmount))

const onWire = (date?: string) => dateFormat(date, DATE_TIME)

/**
 * The replaced fields must follow `...draft`, or the old values would win. Any status except
 * `IN_APPROVAL`, even a missing one, is sent as 1.
 */
export function settlementOnWire(draft: SettlementDraft) {
  const { settlementList, receiptsDetailList, receivableDate, arrivalDate, status } = draft
  return {
    ...draft,
    receivableDate: onWire(receivableDate),
    arrivalDate: onWire(arrivalDate),
    amount: settlementList.length ? totalOf(settlementList) : undefined,
    status: status === IN_APPROVAL ? IN_APPROVAL : 1,
    receiptsDetailList: receiptsDetailList.map(({ receivId, writeoffAmount }) => ({ receivId, writeoffAmount })),
  }
}
