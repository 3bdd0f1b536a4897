import { defineStore } from 'pinia'
import type { Attachment } from '@/components/files/attachment'
import { DATE_TIME, dateFormat } from '@/shell/format'
import { openOn, storedSettlement } from './draft'
import { RECEIVABLE, type Settlement, type SettlementKind, type SettlementLine, type Term } from './records'

/** A line and the most that can be typed into it. */
export type CappedLine = SettlementLine & { total: number }

export const capped = (term: Term, jstype: SettlementKind): CappedLine => {
  const total = openOn(term, jstype)
  return { ...term, total, objSettledAmount: total }
}

/** What the form begins with of a settlement that was looked at. */
const shown = [
  'jstype', 'subject', 'relatedId', 'relatedName', 'subId', 'subName', 'sellsOrderId', 'sellsOrderNo', 'receivableId',
  'receivableNo', 'autoDeliver', 'receivableDate',
] as const

/**
 * The short settlement form. It begins with the settlement that was looked at last, and stays as it was left until something is
 * saved.
 */
export const useSimpleForm = defineStore('simpleSettlement', {
  state: () => ({
    jstype: RECEIVABLE as SettlementKind,
    subject: '',
    relatedId: undefined as number | undefined,
    relatedName: '',
    subId: '' as number | string,
    subName: '',
    sellsOrderId: undefined as number | undefined,
    sellsOrderNo: '',
    receivableId: undefined as number | undefined,
    receivableNo: undefined as string | undefined,
    autoDeliver: undefined as number | undefined,
    receivableDate: dateFormat(new Date(), DATE_TIME),
    arrivalDate: '',
    paymentId: undefined as number | string | undefined,
    paymentMethod: '',
    note: '',
    fjList: [] as Attachment[],
    lines: [] as CappedLine[],
  }),
  actions: {
    show(settlement: Settlement) {
      const draft = storedSettlement(settlement)
      const lines = draft.settlementList.map((line) => ({ ...line, total: line.total ?? openOn(line, draft.jstype) }))
      Object.assign(this, Object.fromEntries(shown.map((key) => [key, draft[key]])), { lines })
    },
  },
})
