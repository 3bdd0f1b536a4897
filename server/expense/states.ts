import {
  CANCELLED, DRAFT, IN_APPROVAL, ON_HOLD, PARTLY_PAID, REFUND, REIMBURSEMENT, REJECTED, SUBMITTED, UNPAID,
} from '../../src/expense/records'
import { CLAIMING, PENDING } from '../../src/kits/spending/records'
import { AUTOMATIC } from '../../src/settlement/records'
import { isOneOf } from '../../src/shell/status'
import { post, refuse, reply, takenAmount, withDocumentName, type Body, type Call } from '../core'
import { refuseClosed } from '../funds'
import { checkBudget } from '../projects'
import { contracts, refuseOversettled } from '../sales'
import { freeLines, linesOf, moveLines } from '../spending'
import { reports, rightsOf, type Report } from './records'
import { approval, linesShown, release } from './reports'
import { save } from './save'
import { hold } from './settle'

/** The report of a request; refuses if the user has not created it. */
const own = (call: Call, id: unknown = call.body.erId) => approval.own(call, reports.get(call.company, id))

const WAITING = [SUBMITTED, IN_APPROVAL]

function takeBack(call: Call, report: Report) {
  if (!isOneOf(report.status, ...WAITING)) return
  approval.withdraw(call, report)
  release(call, report)
  moveLines(call.company, report.erId, PENDING)
  report.status = DRAFT
}

/** Checks that apply on submission only, since drafts may be incomplete. */
function check({ company, can }: Call, report: Report) {
  const { erId, createTime, payeeId, amount, sellOrderId, settlements } = report
  refuseClosed(company, createTime)
  if (!payeeId) refuse('请选择收款人！')
  if (amount <= 0) refuse('请添加支出记录')
  if ([...linesOf(company, erId), ...settlements].some((part) => part.amount <= 0)) refuse('金额必须大于0')
  const early = contracts.find(company, sellOrderId)?.sevo.some(({ settlementId, autoSettlement }) =>
    autoSettlement === AUTOMATIC && settlements.some((term) => term.settlementId === settlementId))
  if (early && !can('es:purchase:account')) refuse('您没有提前结算权限')
}

export function submit(call: Call, report: Report, info?: Body) {
  check(call, report)
  hold(call.company, report)
  moveLines(call.company, report.erId, CLAIMING)
  return approval.submit(call, report, info).approvers
}

const MAY_WRITE = ['er:es:add', 'es:purchase:new', 'es:purchase:outnew', 'es:other:add'] as const

post('/api/es/saveEr', MAY_WRITE, (call) => {
  const { body, can } = call
  const former = body.erId ? own(call) : undefined
  if (former?.erCategory === REFUND) refuse('退款单不能修改，请删除后重新退款')
  if (former) takeBack(call, former)
  if (former && !isOneOf(former.status, DRAFT, REJECTED)) refuse('已审批的单据不能修改')
  const report = save(call, body, former)
  if (!can(rightsOf(report).add)) refuse('您无此权限')
  const verifiers = Number(body.status) === SUBMITTED && submit(call, report, body.workflowInfo)
  if (!verifiers) {
    report.status = DRAFT
    approval.keep(call, report, body.workflowInfo)
  }
  checkBudget(call, report.erId)
  // Older forms send `tmq`. They offer to notify the approvers, so the response has to include these.
  return verifiers && body.tmq ? { erId: report.erId, verifiers } : report.erId
})

post('/api/es/checkOrderAutoReCall', (call) => {
  const report = own(call)
  if (!isOneOf(report.status, ...WAITING)) refuse('单据不在审批中，不能撤回')
  approval.refuseIfDecided(report)
})

/** Deletes a report. If it is in approval, it is withdrawn first, which is only possible before the first decision. */
function remove(call: Call, id: unknown) {
  const report = own(call, id)
  takeBack(call, report)
  if (!isOneOf(report.status, DRAFT, REJECTED)) refuse('只能删除待提交或已驳回的单据')
  reports.remove(call.company, report)
}

/**
 * Cancels an approved report that is not paid. The amounts that it settled or wrote off are open again, and its records can be
 * claimed by another report.
 */
function cancel(call: Call, id: unknown) {
  const { company, can } = call
  const report = reports.get(company, id)
  const { erId, status } = report
  // For reimbursements, the client checks the purchase permission in the detail, but `er:es:cancel` in the list: accept both.
  if (!can(rightsOf(report).cancel) && !(report.erType === REIMBURSEMENT && can('es:purchase:cancel'))) refuse('您无此权限')
  if (!isOneOf(status, UNPAID, PARTLY_PAID, ON_HOLD)) refuse('只能取消未付款的单据')
  release(call, report)
  if (takenAmount(company, erId, 'pay')) refuse('已付款或正在付款，不能取消')
  if (report.sellOrderId) refuseOversettled(company, contracts.get(company, report.sellOrderId))
  report.lines = linesShown(company, report)
  freeLines(company, erId)
  report.status = CANCELLED
  approval.note(call, report, '取消')
}

post('/api/es/delEr', MAY_WRITE, (call) => {
  remove(call, call.body.erId)
  return reply('删除成功！')
})

post('/api/es/cancelEr', (call) => {
  cancel(call, call.body.erId)
  return reply('取消成功！')
})

function forEach(call: Call, run: (call: Call, erId: unknown) => void) {
  const ids: unknown[] = call.body.erList ?? []
  if (!ids.length) refuse('请选择单据')
  for (const id of ids) withDocumentName(reports.get(call.company, id).erNo, () => run(call, id))
}

post('/api/es/batchDelEr', MAY_WRITE, (call) => {
  forEach(call, remove)
  return reply('删除成功！')
})

post('/api/es/batchCancelEr', (call) => {
  forEach(call, cancel)
  return reply('取消成功！')
})

/** Puts an approved report on hold, or releases it for payment again. */
post('/api/es/zgEr', (call) => {
  const { company, body, can } = call
  const report = reports.get(company, body.erId)
  if (!can(rightsOf(report).hold)) refuse('您无此权限')
  const [from, to, name] = Number(body.status) === ON_HOLD ? [UNPAID, ON_HOLD, '暂挂'] : [ON_HOLD, UNPAID, '取消暂挂']
  if (report.status !== from) refuse(`当前状态的单据不能${name}`)
  if (takenAmount(company, report.erId, 'pay')) refuse('单据正在付款，不能暂挂')
  report.status = to
  approval.note(call, report, name)
  return reply(`${name}成功！`)
})
