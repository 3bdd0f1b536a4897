import { difference } from '@/components/decimal'
import type { FigurePair } from '@/kits/contract/FigureCard.vue'
import { done, moved, ratioOf, uninvoiced, unmoved } from '@/kits/contract/figures'
import type { PurchaseFigures } from './records'

/** On the page of a contract, unlike in a `panel`, the invoice ratio is 100% if there is nothing to invoice. */
export const figures = (of: PurchaseFigures, panel: boolean): FigurePair[] => [
  {
    title: '结算', colour: 'green', section: 'settled', ratio: done(of.yjs, of.wjs),
    figures: [['已结算', of.yjs], ['未结算', of.wjs]],
  },
  {
    title: '支出情况', colour: 'orange', section: 'reported', ratio: done(of.ybx, of.dbx),
    figures: [['已记账', of.ybx], ['未记账', of.dbx]],
  },
  {
    title: '入库情况', colour: 'orange', section: 'stocked', ratio: ratioOf(of.yrk, of.osa ?? 0),
    figures: [['已入库金额', of.yrk], ['未入库金额', difference(of.osa, of.yrk)]],
  },
  {
    title: '发票', colour: 'green', section: 'invoiced', ratio: panel || of.ykp || of.wkp ? done(of.ykp, of.wkp) : 1,
    figures: [['已开票', of.ykp], uninvoiced(of.wkp)],
  },
  {
    title: '付款', colour: 'blue', section: 'paid', ratio: done(of.ysk, of.wsk),
    figures: [moved('已付款', of.ysk), unmoved('未付款', of.wsk)],
  },
]
