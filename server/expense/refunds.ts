/** Refunds of paid reports, in full or in part. */
import { REFUND } from '../../src/expense/records'
import {
  attachments, cents, nextNumber, now, post, refuse, reply, sameId, settled, sum, takenAmount, takenBy, takeParts, writeOffsOf,
  type Body,
} from '../core'
import { reports, rightsOf } from './records'
import { approval, linesShown, read } from './reports'

/** Refunds are stored with negative amounts; forms send them with either sign. */
const negative = (amount: unknown) => -Math.abs(cents(Number(amount) || 0))

post('/api/es/submitErReFund', (call) => {
  const { company, user, body, can } = call
  const source = read(call, body.referErId)
  const { erId, erNo, sellOrderId, writeOffAmount } = source
  if (!can(rightsOf(source).add)) refuse('您无此权限')
  if (source.erCategory === REFUND) refuse('退款单不能再退款')

  const spent = linesShown(company, source)
  const lines = ((body.details ?? []) as Body[]).map((line) => {
    const of = spent.find(({ recordId }) => sameId(line.referRecordId, recordId)) ?? refuse('退款记录不属于该单据')
    return { ...of, price: line.price, quantity: line.quantity, amount: negative(line.amount) }
  })
  if (!lines.length) refuse('退款记录不能为空！')
  if (lines.some(({ amount }) => !amount)) refuse('退款金额必须大于0')
  const amount = sum(lines, (line) => line.amount)
  const terms: Body[] = sellOrderId ? (body.settlements ?? []) : []
  const settlements = terms.map((term) => ({ settlementId: Number(term.settlementId), amount: negative(term.amount) }))
  const unequal = '结算单明细金额不等于付款计划金额'
  if (sum(settlements, (term) => term.amount) < amount) refuse(unequal)

  const { erId: _id, lines: _lines, ...fields } = source
  const refund = reports.add(company, {
    ...fields, settlements, lines, amount, erCategory: REFUND, referErId: erId, erNo: nextNumber(company, 'TKD'),
    erSubject: String(body.erSubject || `${source.erSubject} 退款`), createTime: String(body.createTime || now()),
    expectedPaymentTime: String(body.expectedPaymentTime || now()), note: String(body.note ?? ''), createrId: user.id,
    userId: user.id, writeOffAmount: 0, fjList: attachments(company, body.fjList),
  })
  // The part of the refund that belongs to no term was covered by prepayments.
  let paidAhead = sellOrderId ? cents(sum(settlements, (term) => term.amount) - amount) : 0
  const advances = writeOffsOf(company, erId).map(({ hxId: fromId, amount: whole }) => {
    const part = Math.min(paidAhead, cents(whole - takenAmount(company, fromId, 'refund')))
    paidAhead = cents(paidAhead - part)
    return { fromId, amount: part, whole }
  })
  // Limits: the paid amount of the report, the amount of each record, and the amount that the report settled on each term.
  const held = takenBy(company, erId, 'settle')
  takeParts(company, refund.erId, 'refund', [
    { fromId: erId, amount: -amount, whole: settled(company, erId, 'pay'), name: `${erNo}的已付金额` },
    ...lines.map(({ recordId: fromId, recordNo, amount: back }) => {
      const whole = spent.find(({ recordId }) => recordId === fromId)!.amount
      return { fromId, amount: -back, whole, name: `支出记录${recordNo}` }
    }),
    ...advances,
    ...settlements.filter((term) => term.amount).map((term) => {
      const part = held.find(({ fromId }) => fromId === term.settlementId) ?? refuse('所选付款计划不属于该单据')
      return { fromId: part.partId, amount: -term.amount, whole: part.amount, name: '该付款计划的已结金额' }
    }),
  ])
  // Only the part that a prepayment has covered was settled without terms, and can be refunded without them.
  const refundedTerms = sum(held, ({ partId }) => takenAmount(company, partId, 'refund'))
  const withoutTerms = cents(takenAmount(company, erId, 'refund') - refundedTerms)
  if (sellOrderId && withoutTerms > writeOffAmount) refuse(unequal)
  // The flow depends on the amount of the refund, so drop the `flowId` that the form has read for the report.
  approval.submit(call, refund, body.workflowInfo && { ...body.workflowInfo, flowId: undefined })
  return reply('提交成功！', refund.erId)
})
