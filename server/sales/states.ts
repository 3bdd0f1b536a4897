/*
 * Changes the state of stored contracts: finishing, aborting, resuming, taking back, deleting,
 * renewing and moving to another company. The table `changes` says which status can follow which,
 * with the right needed and the function that does the work. Taking back, deleting and moving all
 * go through `unsign`, which removes the contract's bookings and refuses once something depends on
 * them. Warnings are refusals with a code of their own.
 */
import type { ActionOn } from '../../src/shell/rightsTable'
import { isOneOf } from '../../src/shell/status'
import {
  attachments, bookedBy, dayOf, employee, entries, moneyText, newId, now, post, refuse, refuseIfUsed, reply, takenAmount, today,
  unbook, type Call, type Company,
} from '../core'
import { companies } from '../core/people'
import { refuseClosed } from '../funds'
import { partners, products, savePartner, terms } from '../masterdata'
import { keepToBudget } from '../projects'
import { restoreAgreed } from './agreed'
import { approvalOf, bookSigned } from './contracts'
import { contractKinds } from './kinds'
import { progressOf } from './progress'
import {
  ABORTED, contracts, DONE, DRAFT, REJECTED, RUNNING, SALES, saleTypes, typeName, WAITING, type Contract,
} from './records'

/** Status codes of warnings. If the user confirms one, the client repeats the request with `force` 1 or 2. */
const STILL_OPEN = 2012
const OUT_OF_DATE = 1001
const UNCLAIMED = 2017

/**
 * Finishes or aborts a contract. There are two warnings in a row, and each needs a higher `force`:
 * with 0 open amounts stop it, with 1 only unclaimed surcharges do, with 2 neither. Undelivered
 * amounts count for sales contracts alone.
 */
function close({ company, body }: Call, contract: Contract) {
  const force = Number(body.force) || 0
  const { unsettled, undelivered } = progressOf(company, contract)
  const open = [
    unsettled && `未结算金额${moneyText(unsettled)}元`,
    contract.docType === SALES && undelivered && `未交付金额${moneyText(undelivered)}元`,
  ].filter(Boolean)
  if (open.length && force < 1) refuse(STILL_OPEN, '合同尚未执行完', `该合同还有${open.join('、')}`)
  const surcharges = takenAmount(company, contract.sellsOrderId, 'surcharge')
  if (surcharges && force < 2) refuse(UNCLAIMED, `该合同还有未报销的附加费${moneyText(surcharges)}元，确定继续吗？`)
  contract.finishTime = now()
}

function reopen({ company, body }: Call, contract: Contract) {
  // Terms without a date are never late. They are counted for the message, but late terms matter
  // only while something is unsettled.
  const late = contract.sevo.filter(({ settlementDate: day }) => day && dayOf(day) < today()).length
  const { unsettled } = progressOf(company, contract)
  if (late && unsettled && !body.force) refuse(OUT_OF_DATE, '收付款计划已过期', `该合同有${late}期收付款计划已过预结日期`)
  contract.finishTime = ''
}

/**
 * `unsign` can refuse. The route sets the new status only after this function, so the contract
 * then keeps its status.
 */
function takeBack(call: Call, contract: Contract) {
  approvalOf(contract).own(call, contract)
  unsign(call.company, contract, '撤回修改')
  approvalOf(contract).keep(call, contract)
}

interface Change {
  from: number[]
  name: string
  needs: ActionOn<'om:purchase'>
  run: (call: Call, contract: Contract) => void
}

/**
 * The key is the status asked for, and `from` lists the statuses it can be reached from. `name`
 * appears in refusals and in the approval notes, and `needs` is completed with the rights prefix
 * of the contract kind.
 */
const changes: Record<number, Change> = {
  [DONE]: { from: [RUNNING], name: '完成', needs: 'finish', run: close },
  [ABORTED]: { from: [RUNNING], name: '中止', needs: 'pause', run: close },
  [RUNNING]: { from: [ABORTED], name: '开启', needs: 'resume', run: reopen },
  [DRAFT]: { from: [RUNNING], name: '撤回修改', needs: 'add', run: takeBack },
}

post('/api/om/resetSellOrderStatus', (call) => {
  const { company, body, can } = call
  const contract = contracts.get(company, body.sellsOrderId)
  const { from, name, needs, run } = changes[Number(body.status)] ?? refuse('没有这种状态')
  if (!can(`${contractKinds[contract.docType].rights}:${needs}`)) refuse('您无此权限')
  if (!from.includes(contract.status)) refuse(`当前状态的合同不能${name}`)
  run(call, contract)
  // Set after `run`, which can still refuse and leave the status as it was.
  contract.status = Number(body.status)
  // Resuming is the one change here that leads to this status, so only then is the budget checked.
  if (contract.status === RUNNING) keepToBudget(company, contract.sellsOrderId)
  approvalOf(contract).note(call, contract, name)
})

/**
 * Reverses the signing of a contract in the ledger. Refuses if the contract is settled, delivered or used by other documents, or
 * if its month is closed.
 */
function unsign(company: Company, contract: Contract, action: string) {
  const { sellsOrderId, amount } = contract
  const { settled, undelivered } = progressOf(company, contract)
  // Anything delivered makes `undelivered` smaller than the amount: 800 left of 1000 is refused.
  if (settled || undelivered < amount) refuse(`合同已结算或交付，不能${action}`)
  const signings = entries(company, ['saleSigned', 'purchaseSigned'], {}, { contractId: sellsOrderId })
  refuseIfUsed(company, contract, sellsOrderId, signings)
  // The bookings can lie in several months, so the date of each one is checked, and all of them
  // before the first is removed.
  for (const { date } of bookedBy(company, sellsOrderId)) refuseClosed(company, date)
  unbook(company, sellsOrderId)
  contract.signed = 0
}

post('/api/om/deleteSellsorder', (call) => {
  const { company, user, body, can } = call
  const contract = contracts.get(company, body.sellsOrderId)
  // Creators may delete their own drafts and rejected contracts without the delete right.
  const own = contract.userId === user.id && isOneOf(contract.status, DRAFT, REJECTED)
  if (!own && !can(`${contractKinds[contract.docType].rights}:delete`)) refuse('只能删除自己待提交或已驳回的合同')
  // Deletes only the pending change: the approved version is in force again.
  if (contract.agreed) {
    // A change that waits for approval is withdrawn before the agreed content is restored. This
    // branch returns before `unsign`, so the bookings of the contract in force stay.
    if (contract.status === WAITING) approvalOf(contract).withdraw(call, contract)
    approvalOf(contract).note(call, contract, '删除变更')
    restoreAgreed(company, contract)
    return reply('变更已删除，合同按原内容继续执行')
  }
  unsign(company, contract, '删除')
  contracts.remove(company, contract)
  return reply('删除成功')
})

/** Checks whether a completed contract can be renewed. */
post('/api/om/checkoutManySales', 'om:sale:continue', ({ company, body }) => {
  const contract = contracts.get(company, body.sellsOrderId)
  if (contract.status !== DONE) refuse('只有已完成的合同可以续费')
  const { settled, unsettled } = progressOf(company, contract)
  if (unsettled) refuse(UNCLAIMED, `该合同只结算了${moneyText(settled)}元，确定续费吗？`)
})

/**
 * Moves a contract to another company of the user. Its customer is copied if it is missing there; the salesperson and all
 * products must exist.
 */
post('/api/om/changeOrderOrg', 'om:sale:change', ({ company, user, body }) => {
  const contract = contracts.get(company, body.sellsOrderId)
  const target = companies.find(({ orgId }) => orgId === Number(body.orgId))
  // `there` is the user's employee record in the target company and acts as the user for what is
  // created there. An unknown company and a user who does not work there get the same refusal.
  const there = target && employee(target, user.id)
  if (!there || there.status) refuse('您不是该公司的员工')
  if (target === company) refuse('该合同已在此公司执行')
  if (contract.status !== RUNNING) refuse('只有执行中的合同可以变更执行主体')

  // Returns `never`, so that it can follow `??` and the value before it counts as found.
  const refuseMissing = (name: string): never => refuse(`${target.orgName}没有${name}`)
  // Ids differ between companies, so records are matched by what both share: type, term and
  // customer by name, products by number. A missing type or term is left empty, while a missing
  // product or salesperson stops the move.
  const type = typeName(company, contract)
  const orderType = saleTypes.of(target).find(({ categoryName }) => categoryName === type)?.categoryId
  const seller = employee(target, contract.suserId) ?? refuseMissing('该合同的销售员')
  const devo = contract.devo.map((line) => {
    const product = products.of(target).find(({ serviceNo }) => serviceNo === line.serviceNo) ??
      refuseMissing(`产品“${line.serviceName}”`)
    // Lines and terms get new ids, so nothing recorded for the old ones counts for the moved
    // contract.
    return { ...line, detailId: newId(), serviceId: product.serviceId }
  })
  const sevo = contract.sevo.map((term) => {
    const known = terms.of(target).find(({ termName }) => termName === term.termName)
    return { ...term, settlementId: newId(), conditionId: known?.settlementId }
  })
  const customer = partners.get(company, contract.relatedId)
  const { relatedId } =
    partners.of(target).find(({ relatedName }) => relatedName === customer.relatedName) ??
    savePartner({ company: target, user: there }, { ...customer, relatedNo: '', did: undefined, fjList: [] })

  // The old id is dropped, because the target table gives the contract its own.
  const { sellsOrderId: _id, ...fields } = contract
  // Project, group, contact and own fields belong to the old company and are cleared. `signed`
  // starts at 0 because the signing is booked anew in the target.
  const moved = contracts.add(target, {
    ...fields, orderType, devo, sevo, relatedId, suserId: seller.id, deptId: seller.deptId, userId: there.id, subId: undefined,
    projectId: undefined, groupId: undefined, own: {}, fjList: attachments(target, fields.fjList), signed: 0,
  })
  bookSigned(target, moved)
  approvalOf(moved).note({ company: target, user: there }, moved, `由${company.orgName}转入`)
  unsign(company, contract, '变更执行主体')
  contracts.remove(company, contract)
})
