/*
 * Turns the figures of a sales contract into cards with a title, a ratio and two amounts, once for
 * the page and once for the panel. Both functions build four cards for everybody and append four
 * more if the caller passes `profit`. They do no permission check of their own, so the caller has
 * to decide. Labels, order and formulas differ between the two, and a change to one doesn't carry
 * over to the other.
 */
import { difference, quotient, sum } from '@/components/decimal'
import type { FigurePair } from '@/kits/contract/FigureCard.vue'
import { done, moved, ratioOf, uninvoiced, unmoved } from '@/kits/contract/figures'
import type { SaleFigures } from './records'

/**
 * Shown as the help of the unbooked spending, in the third place of a figure after label and
 * amount.
 */
const unbooked = '包含未结算采购、待提交和审批中支出报销单、未报销的支出记录、项目未发货。'
/**
 * Help and title for the third and fourth place of a figure. `as const` fixes the length at two,
 * so the spread still fits a figure's tuple.
 */
const margin = ['已收款金额减去已付款金额', '收款毛利'] as const

/** Figures on the page of a contract. `profit` adds those that need the permission to see profits. */
export function pageFigures(of: SaleFigures, profit: boolean): FigurePair[] {
  // Can be negative: 100 delivered and 120 booked gives −20. The profit card then shows −20 as the
  // amount, while `Math.max` holds its ratio at 0.
  const earned = difference(of.yjf, of.ybx)
  const pairs: FigurePair[] = [
    {
      title: '销售合同结算', colour: 'green', section: 'settled', ratio: done(of.yjs, of.wjs),
      figures: [['已结算', of.yjs], ['未结算', of.wjs]],
    },
    {
      title: '合同交付(收入)', colour: 'orange', section: 'delivered', ratio: done(of.yjf, of.wjf),
      figures: [['已交付', of.yjf], ['未交付', of.wjf]],
    },
    {
      title: '合同开票申请', colour: 'orange', section: 'invoiced', ratio: done(of.ykp, of.wkp),
      figures: [['已开票', of.ykp], uninvoiced(of.wkp)],
    },
    {
      title: '合同收款信息', colour: 'blue', section: 'received', ratio: ratioOf(of.yskinfo, sum([of.ysk, of.wsk])),
      figures: [moved('已收款', of.yskinfo), unmoved('未收款', of.wsk)],
    },
  ]
  // Spending, payments, received invoices and profit come after this return, so without `profit`
  // they aren't even calculated into cards.
  if (!profit) return pairs
  const help = '交付利润等于已交付收入减去支出总额减去销项税，侧边图形表示本交付利润率(交付利润/已交付收入）*100%'
  return [
    ...pairs,
    {
      title: '项目支出情况', colour: 'green', section: 'spent', ratio: done(of.ybx, of.dbx),
      figures: [['已记账', of.ybx], ['未记账', of.dbx, unbooked]],
    },
    {
      title: '项目付款信息', colour: 'blue', ratio: done(of.yfk, of.wfk),
      figures: [['已付款', of.yfk], ['未付款', of.wfk]],
    },
    {
      title: '项目收票信息', colour: 'green', section: 'billed', ratio: done(of.ysp, of.wsp),
      figures: [['已收票', of.ysp], ['未收票', of.wsp]],
    },
    {
      title: '合同利润', colour: 'blue', ratio: Math.max(ratioOf(earned, of.yjf ?? 0), 0),
      figures: [['交付', earned, help, '交付利润'], ['收款', difference(of.ysk, of.yfk), ...margin]],
    },
  ]
}

/** Figures of a contract in a panel. Labels differ, and the margin excludes tax and may be negative. */
export function panelFigures(of: SaleFigures, profit: boolean): FigurePair[] {
  // The last card shows this difference as it is, but takes `dbx` off as well for its ratio. That
  // ratio has no lower limit of 0, unlike the one on the page, so whatever draws it has to cope
  // with negative values.
  const earned = difference(of.yjf, of.ybx)
  const pairs: FigurePair[] = [
    {
      title: '销售结算', colour: 'green', section: 'settled', ratio: done(of.yjs, of.wjs),
      figures: [['已结算', of.yjs], ['未结算', of.wjs]],
    },
    {
      title: '交付结算', colour: 'orange', section: 'delivered', ratio: done(of.yjf, of.wjf),
      figures: [['已交付', of.yjf], ['未交付', of.wjf]],
    },
    {
      title: '收付款', colour: 'blue', section: 'received', ratio: done(of.ysk, of.wsk),
      figures: [moved('已收付', of.ysk), unmoved('未收付', of.wsk)],
    },
    {
      title: '开票申请', colour: 'orange', section: 'invoiced', ratio: done(of.ykp, of.wkp),
      figures: [['已开票', of.ykp], uninvoiced(of.wkp)],
    },
  ]
  // The cards above must stay free of profit figures, since this return hands them to users
  // without that permission.
  if (!profit) return pairs
  const help = '交付毛利等于已交付不含税收入减去支出总额，侧边图形表示本交付毛利率（交付毛利/已交付不含税收入*100%）'
  return [
    ...pairs,
    {
      title: '收票情况', colour: 'green', section: 'billed', ratio: done(of.ysp, of.wsp),
      figures: [['已收票', of.ysp], ['未收票', of.wsp]],
    },
    {
      title: '付款信息', colour: 'blue', ratio: done(of.yfk, of.wfk),
      figures: [['已付款', of.yfk], ['未付款', of.wfk]],
    },
    {
      title: '支出情况', colour: 'green', section: 'spent', ratio: done(of.ybx, of.dbx),
      figures: [['已记账', of.ybx], ['未记账', of.dbx, unbooked]],
    },
    {
      title: '毛利', colour: 'blue', ratio: ratioOf(difference(earned, of.dbx), of.yjf ?? 0),
      figures: [
        ['交付', earned, help, '交付毛利'],
        ['收款', difference(quotient(of.ykp, sum([1, of.sl])), of.ybx), ...margin],
      ],
    },
  ]
}
