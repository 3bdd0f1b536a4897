/*
 * Turns what a settlement editor sends into settlements or refunds of a contract, and takes them
 * through draft, submission, cancellation and deletion. `save` accepts incomplete content, while
 * `submit` applies the strict rules of `check`, calls `hold` and then starts the approval. The
 * batch route builds the same request body for each chosen plan, so it follows the same path.
 * Cancelling reverses ledger entries and reserved parts and returns the row to draft, from where
 * it can be edited or deleted.
 */
import {
  AUTOMATIC, DRAFT, IN_APPROVAL, RECEIVABLE, REFUND, REJECTED, UNPAID, UNRECEIVED,
} from '../../src/settlement/records'
import { isOneOf } from '../../src/shell/status'
import {
  attachments, cents, moneyText, newId, nextNumber, now, post, refuse, releaseParts, reply, sameId, sum, takenAmount, textOf,
  unbook, withDocumentName, type Body, type Call,
} from '../core'
import { takeBackSettled } from '../delivery'
import { PARTNER, partyName, paymentMethods } from '../masterdata'
import { projects } from '../projects'
import { contracts, progressOf, refuseOversettled, RUNNING, type Contract } from '../sales'
import { takeBackInvoiceable } from './invoiceable'
import { payerOf, receipts, receiptShares } from './receipts'
import { approval, contractOf, deliverRest, hold, movedOn, settlements, termIn, type Line, type Row } from './settlements'
import { openPlans } from './terms'

/**
 * Matches each row with a term of the contract. Without a contract no term can match, so such a
 * draft can only have an empty list.
 */
function linesFrom(body: Body, contract: Contract | undefined, former: Line[]): Line[] {
  const rows: Body[] = body.settlementList ?? []
  return rows.map((row) => {
    const settlementId = contract?.sevo.find((term) => sameId(row.settlementId, term.settlementId))?.settlementId ??
      refuse('结算条件不属于所选合同')
    // The row counts itself, so one match is normal and two mean a duplicate.
    if (rows.filter((one) => sameId(settlementId, one.settlementId)).length > 1) refuse('同一结算条件只能添加一次')
    // A line keeps its id only if the stored version has it; otherwise it gets a new one.
    const objId = former.find((line) => sameId(row.objId, line.objId))?.objId ?? newId()
    // Amounts are stored without a sign, as `jstype` tells a refund from a settlement: -500
    // becomes 500. Malformed input becomes 0, which a draft may hold but `check` refuses.
    return { objId, settlementId, amount: cents(Math.abs(Number(row.objSettledAmount) || 0)) }
  })
}

/** Saves the content sent by an editor, as a new settlement or over the stored one. */
function save({ company, user, body }: Pick<Call, 'company' | 'user' | 'body'>, former?: Row): Row {
  const contract = contracts.find(company, body.sellsOrderId)
  // The contract decides the party, and a payer named in the request counts only without one. With
  // neither, the party is 0 and its name empty.
  const party = contract ?? (body.relatedId ? payerOf(company, body) : undefined)
  const lines = linesFrom(body, contract, former?.lines ?? [])
  const jstype = Number(body.jstype) === REFUND ? REFUND : RECEIVABLE
  // A refund writes off no receipts, so any that were sent are dropped.
  const used: Body[] = jstype === REFUND ? [] : (body.receiptsDetailList ?? [])
  // The total is the sum of the lines and is not read from the request: lines of 300 and 200 give
  // 500.
  const fields = {
    jstype,
    subject: textOf(body.subject) || refuse('请输入事由'),
    receivableDate: textOf(body.receivableDate) || now(),
    arrivalDate: textOf(body.arrivalDate),
    sellsOrderId: contract?.sellsOrderId,
    relatedId: party?.relatedId ?? 0,
    relatedName: party ? partyName(company, contract ? PARTNER : body.relatedType, party.relatedId) : '',
    relatedType: contract ? PARTNER : Number(body.relatedType) || PARTNER,
    subId: Number(body.subId) || contract?.subId,
    lines,
    amount: sum(lines, ({ amount }) => amount),
    receipts: receiptShares(company, used),
    paymentId: paymentMethods.find(company, body.paymentId)?.paymentId,
    note: textOf(body.note),
    projectId: projects.find(company, body.projectId)?.projectId ?? contract?.projectId,
    fjList: attachments(company, body.fjList, former?.fjList),
  }
  // Number, creator and status of a stored row stay as they are; the routes set the status
  // afterwards.
  if (former) return Object.assign(former, fields)
  return settlements.add(company, {
    ...fields, receivableNo: nextNumber(company, jstype === REFUND ? 'JSTK' : 'YSJS'), status: DRAFT, userId: user.id, source: 1,
    createTime: now(),
  })
}

/** Checks that apply on submission only, since drafts may be incomplete. */
function check({ company, can }: Pick<Call, 'company' | 'can'>, row: Row) {
  const contract = contractOf(company, row) ?? refuse('请选择合同')
  if (contract.status !== RUNNING) refuse('只能结算执行中的合同')
  if (!row.lines.length) refuse('请添加结算对象')
  if (row.lines.some(({ amount }) => amount <= 0)) refuse('结算金额必须大于0')
  // Settling a term marked AUTOMATIC by hand needs an extra permission. Refunds are exempt.
  const early = row.jstype === RECEIVABLE && row.lines.some((line) => termIn(contract, line)?.autoSettlement === AUTOMATIC)
  if (early && !can('rs:sale:account')) refuse('您没有提前结算权限')
  const used = row.receipts.map(({ receivId, amount }) => ({ receipt: receipts.get(company, receivId), amount }))
  if (used.some(({ amount }) => amount <= 0)) refuse('核销金额必须大于0')
  if (used.some(({ receipt }) => receipt.reciverType !== PARTNER || receipt.relatedId !== row.relatedId)) {
    refuse('只能核销该客户的收款')
  }
  // For a settlement of 500, receipts of 300 and 200 fit, while 300 and 250 are refused. Using
  // less than the total is allowed.
  if (sum(used, ({ amount }) => amount) > row.amount) refuse('核销金额不能大于结算金额')
}

const MAY_WRITE = 'rs:sale:add'

/** The settlement of a request; refuses if the user has not created it. */
const own = (call: Call) => approval.own(call, settlements.get(call.company, call.body.receivableId))

/**
 * Gives undefined for a new settlement. IN_APPROVAL passes here because the insert route can
 * withdraw such a row; the draft route refuses it itself.
 */
function editable(call: Call) {
  if (!call.body.receivableId) return undefined
  const row = own(call)
  if (!isOneOf(row.status, DRAFT, REJECTED, IN_APPROVAL)) refuse('已审批的结算单不能修改')
  return row
}

/**
 * The order matters: a row that fails `check` never reaches `hold`, and one that `hold` refuses
 * never reaches the approvers.
 */
function submit(call: Call, row: Row, info?: Body) {
  check(call, row)
  hold(call.company, row)
  return approval.submit(call, row, info).approvers
}

post('/api/rs/saveRecei', MAY_WRITE, (call) => {
  const former = editable(call)
  if (former?.status === IN_APPROVAL) refuse('审批中的结算单不能存为草稿')
  const row = save(call, former)
  row.status = DRAFT
  approval.keep(call, row, call.body.workflowInfo)
  // The empty list takes the place of the approvers that the insert route returns.
  return reply('保存成功！', [])
})

post('/api/rs/insertRecei', MAY_WRITE, (call) => {
  const former = editable(call)
  // Withdraw the version that awaits approval, so that the approvers only see the new one.
  if (former?.status === IN_APPROVAL) {
    approval.withdraw(call, former)
    // `submit` calls `hold` again, so parts still taken by the old version would count against the
    // new one.
    releaseParts(call.company, former.receivableId)
  }
  // A shortcut submits the stored content unchanged and ignores editor fields, so it needs an
  // existing row.
  const row = call.body.isShortcuts ? (former ?? refuse('请选择结算单')) : save(call, former)
  return reply('提交成功！', submit(call, row, call.body.workflowInfo))
})

post('/api/rs/batchReceivable', MAY_WRITE, (call) => {
  const { company, body } = call
  const wanted: Body[] = body.settlementObjects ?? []
  if (!wanted.length) refuse('请选择收款计划')
  const open = openPlans(company)
  for (const { settlementId } of wanted) {
    const plan = open.find((one) => sameId(settlementId, one.settlementId)) ?? refuse('所选收款计划已结算，请刷新后重试')
    const { sellsOrderId, sellsOrderAbstract, subId, amount } = plan
    // Has the shape that the editor sends, with the full open amount of the plan as its only line.
    const fields = {
      jstype: RECEIVABLE, subject: `${sellsOrderAbstract}结算`, sellsOrderId, subId, paymentId: body.paymentId,
      receivableDate: body.receivableDate, arrivalDate: body.arrivalDate,
      settlementList: [{ settlementId, objSettledAmount: amount }],
    }
    withDocumentName(plan.sellsOrderNo, () => submit(call, save({ ...call, body: fields })))
  }
  return reply(`已提交${wanted.length}张结算单`)
})

/** Cancels an approved settlement on which no money was received or paid. */
post('/api/rs/cancelRecei', (call) => {
  const { company, user, body, can } = call
  const row = settlements.get(company, body.receivableId)
  if (!can('rs:sale:cancel') && row.userId !== user.id) refuse('您无此权限')
  if (!isOneOf(row.status, UNRECEIVED, UNPAID)) refuse('只能取消未收款或未付款的结算单')
  // Parts of the amount can already be taken while the status still says unpaid, so the status
  // check alone is not enough.
  if (movedOn(company, row, takenAmount)) refuse('该结算单正在付款，不能取消')
  // The changes run inside the callback so that the check made around them sees the state after
  // cancellation.
  takeBackInvoiceable(company, row.relatedId, () => {
    unbook(company, row.receivableId)
    releaseParts(company, row.receivableId)
    // Set the status before the check runs, since the customer no longer owes the amount of a draft.
    row.status = DRAFT
  })
  const contract = contracts.get(company, row.sellsOrderId)
  // This and the invoice check below read the contract after the change, so they must follow the
  // callback.
  refuseOversettled(company, contract)
  const invoiced = takenAmount(company, contract.sellsOrderId, 'invoice')
  // Cancelling a settlement reduces the settled amount, cancelling a refund increases it.
  const less = row.jstype !== REFUND
  // With 1000 settled, cancelling 400 leaves 600: invoices of 700 block it, invoices of 600 do
  // not.
  if (less && invoiced > progressOf(company, contract).settled) refuse(`该合同已开票${moneyText(invoiced)}元，请先作废发票`)
  if (less) takeBackSettled(call, row.receivableId)
  else deliverRest(company, contract)
  approval.note(call, row, '取消')
  approval.keep(call, row)
  return reply('取消成功！')
})

post('/api/rs/delRecei', MAY_WRITE, (call) => {
  const row = own(call)
  // An approved settlement must be cancelled first, which undoes its ledger entries and makes it a
  // draft.
  if (!isOneOf(row.status, DRAFT, REJECTED)) refuse('只能删除待提交或已驳回的结算单')
  settlements.remove(call.company, row)
  return reply('删除成功')
})
