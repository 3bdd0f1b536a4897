/*
 * Fills a demo company with three handwritten vouchers for each of the past twelve months.
 */
import dayjs from 'dayjs'
import { BY_HAND, POSTED } from '../../src/kits/vouchers/records'
import { demoData, employees, many, withRole } from '../core'
import { addVoucher } from './vouchers'

const EVENT = 10

/** The vouchers that an accountant writes at the end of each month. */
demoData((company) => {
  // The first `cjgly` user stands in if nobody has the role `cwry`.
  const [accountant = withRole(company, 'cjgly')[0]] = withRole(company, 'cwry')
  const monthly: [title: string, amount: number, debit: string, credit: string][] = [
    ['计提工资', employees(company).length * 8_600, '5602', '2211'],
    ['计提房屋租金', 26_500, '5602', '2241'],
    ['结转银行手续费', 318.6, '5603', '100201'],
  ]
  many(12, (back) => {
    // `back` counts towards the present: 0 is twelve months ago, 11 is last month.
    const last = dayjs().subtract(12 - back, 'month').endOf('month')
    const day = last.format('YYYY-MM-DD 17:30:00')
    for (const [title, amount, debit, credit] of monthly) {
      const voucher = addVoucher(company, {
        abstarct: `${last.format('M月')}${title}`, billType: BY_HAND, billNo: '', eventsId: EVENT, ownerId: accountant.id,
        day, createTime: day,
        lines: [
          { code: debit, debitAmount: amount, creditAmount: 0, about: {} },
          { code: credit, debitAmount: 0, creditAmount: amount, about: {} },
        ],
      })
      // The two latest months keep the status from `addVoucher`, which leaves vouchers to post
      // unless their period is closed.
      if (back < 10) voucher.status = POSTED
    }
  })
})
