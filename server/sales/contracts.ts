import { BY_USER, OPEN } from '../../src/projects/records'
import type { ActionOn } from '../../src/shell/rightsTable'
import { isOneOf } from '../../src/shell/status'
import {
  approvable, assignProject, attachments, book, bookedBy, cents, newId, nextNumber, now, percentText, period, post, refuse, reply,
  shares, sum, unbook, type Body, type Call, type Company, type Who,
} from '../core'
import { isClosed } from '../funds'
import { refuseLessThanTaken, registerLineFinder } from '../goods'
import { checkBudget, projectGroups, projects } from '../projects'
import { keepAgreed, restoreAgreed } from './agreed'
import { contractKindOf, contractKinds } from './kinds'
import { refuseOversettled } from './progress'
import {
  ABORTED, contracts, CREATE_PROJECT, DONE, DRAFT, PURCHASES, READERS, REJECTED, RUNNING, WAITING, type Contract, type Line,
} from './records'
import { checked, save } from './save'

/** No contract can be signed in a closed month. One that was signed before the month was closed can still be changed. */
function refuseClosedMonth(company: Company, { signTime }: Contract, former?: string) {
  const known = !!former && period(former) === period(signTime)
  if (!known && isClosed(company, signTime)) refuse(`${period(signTime)}已结账，请修改签订日期`)
}

function addProject(company: Company, contract: Contract) {
  const { projectId } = projects.add(company, {
    projectNo: nextNumber(company, 'XM'),
    projectName: contract.sellsOrderAbstract,
    groupId: contract.groupId,
    userId: contract.userId,
    responsibleId: contract.suserId,
    memberUser: [contract.suserId],
    introduction: `销售合同 ${contract.sellsOrderNo}`,
    status: OPEN,
    system: BY_USER,
    createTime: now(),
  })
  contract.projectId = projectId
}

/**
 * Splits a contract with several tax rates into one contract per rate, all in a new project group. The given contract keeps the
 * lines of the first rate.
 */
function splitByRate(company: Company, contract: Contract): Contract[] {
  const rates = [...new Set(contract.devo.map(({ taxRate }) => taxRate))]
  if (rates.length < 2) return [contract]
  const { sellsOrderNo, sellsOrderAbstract, devo, sevo } = contract
  contract.groupId = projectGroups.add(company, {
    groupCode: sellsOrderNo, groupName: sellsOrderAbstract, introduction: '由合同按税率拆分', userId: contract.userId, status: OPEN,
    createTime: now(),
  }).groupId
  const groups = rates.map((rate) => devo.filter(({ taxRate }) => taxRate === rate))
  // The agreed amount may differ from the sum of the lines.
  const amounts = shares(contract.amount, groups.map((lines) => sum(lines, (line) => line.amount)))
  return groups.map((lines, index) => {
    const amount = amounts[index]
    const parts = shares(amount, sevo.map(({ ration }) => ration))
    const fields = {
      sellsOrderNo: `${sellsOrderNo}-${index + 1}`,
      amount,
      devo: lines,
      sevo: sevo.map((term, at) => ({ ...term, amount: parts[at], ...(index && { settlementId: newId() }) })),
    }
    if (!index) {
      // Earlier settlements and deliveries stay with the first part, so it has to cover them.
      refuseOversettled(company, fields, { devo, sevo })
      refuseLessThanTaken(company, lines, devo)
      return Object.assign(contract, fields)
    }
    const { sellsOrderId: _id, ...rest } = contract
    return contracts.add(company, { ...rest, ...fields, fjList: attachments(company, rest.fjList), signed: 0, status: RUNNING })
  })
}

/** Books the difference to the amount signed so far. If the signing date has changed, moves the earlier entries to it. */
export function bookSigned(company: Company, contract: Contract, formerDay = contract.signTime) {
  const { docType, relatedId, suserId, deptId, projectId, sellsOrderId, amount, signTime: date } = contract
  if (formerDay !== date) {
    const former = bookedBy(company, sellsOrderId)
    unbook(company, sellsOrderId)
    for (const { entryId: _id, ...entry } of former) book(company, { ...entry, date })
  }
  const change = cents(amount - contract.signed)
  if (!change) return
  contract.signed = amount
  book(company, {
    kind: contractKinds[docType].signed, amount: change, partnerId: relatedId, employeeId: suserId, deptId, projectId,
    contractId: sellsOrderId, documentId: sellsOrderId, date,
  })
}

const settings: Parameters<typeof approvable<Contract>>[2] = {
  number: 'sellsOrderNo', title: 'relatedName', amount: 'amount', creator: 'userId', created: 'createTime',
  status: { waiting: WAITING, approved: RUNNING, rejected: REJECTED },
  readers: () => READERS,
  concerns: ({ suserId }, { user }) => suserId === user.id,
  approved(contract, who) {
    const { company } = who
    const formerDay = contract.agreed?.signTime
    delete contract.agreed
    const parts = splitByRate(company, contract)
    for (const part of parts) {
      if (part.autoCreateProject === CREATE_PROJECT && !part.projectId) addProject(company, part)
      bookSigned(company, part, formerDay)
      if (part.projectId) assignProject(company, part.sellsOrderId, part.projectId)
    }
    if (parts.length < 2) return undefined
    for (const part of parts) approvalOf(part).note(who, part, '按税率拆分')
    return parts.map((part) => `${part.sellsOrderNo}（税率${percentText(part.devo[0].taxRate)}）`)
  },
  rejected: (contract, { company }) => restoreAgreed(company, contract),
}

const sale = approvable('saleContract', contracts, settings)
const purchase = approvable('purchaseContract', contracts, settings)

// A pending change may still be rejected, so only the smaller of the old and new quantity and amount is open: 0 for a new line.
registerLineFinder((company, detailId) => {
  const isSameLine = (line: Line) => line.detailId === detailId
  for (const { devo, agreed } of contracts.of(company)) {
    const line = devo.find(isSameLine)
    if (!line) continue
    const before = agreed ? agreed.devo.find(isSameLine) : line
    const open = (figure: 'quantity' | 'amount') => Math.min(line[figure], before?.[figure] ?? 0)
    return { name: line.serviceName, quantity: open('quantity'), amount: open('amount') }
  }
  return undefined
})

export const approvalOf = ({ docType }: Pick<Contract, 'docType'>) => (docType === PURCHASES ? purchase : sale)

/**
 * Returns the contract that a request edits, or undefined for a new one. Contracts in force or completed need the permission to
 * change or renew them; all others can only be edited by their creator.
 */
function editable(call: Call): Contract | undefined {
  const { company, body, can } = call
  const contract = body.sellsOrderId ? contracts.get(company, body.sellsOrderId) : undefined
  const { rights } = contractKindOf(contract?.docType ?? body.docType)
  const needs: Record<number, ActionOn<'om:purchase'>> = { [RUNNING]: 'change', [DONE]: 'continue' }
  if (!can(`${rights}:${(contract && needs[contract.status]) ?? 'add'}`)) refuse('您无此权限')
  if (!contract) return undefined
  if (contract.status === ABORTED) refuse('已中止的合同不能修改')
  if (needs[contract.status]) keepAgreed(company, contract)
  else approvalOf(contract).own(call, contract)
  return contract
}

/**
 * Saves a contract and submits it for approval. `data` is its id or, if it needed no approval and was split by tax rate, the
 * list of the parts.
 */
export function submit(who: Who, body: Body, former?: Contract) {
  const contract = checked(save(who, body, former))
  const { result } = approvalOf(contract).submit(who, contract, body.workflowInfo)
  return { contract, data: result ?? contract.sellsOrderId }
}

const MAY_WRITE = [
  'om:sale:add', 'om:sale:change', 'om:sale:continue', 'om:purchase:add', 'om:purchase:change', 'om:purchase:continue',
] as const

post('/api/om/savesellsorder', MAY_WRITE, (call) => {
  const former = editable(call)
  // Changes and renewals of purchase contracts can be saved as drafts, too.
  const open = former?.docType === PURCHASES ? [DRAFT, REJECTED, RUNNING, DONE] : [DRAFT, REJECTED]
  if (former && !isOneOf(former.status, ...open)) refuse('当前状态的合同不能存为草稿')
  const signTime = former?.signTime
  const contract = save(call, call.body, former)
  refuseClosedMonth(call.company, contract, signTime)
  contract.status = DRAFT
  approvalOf(contract).keep(call, contract, call.body.workflowInfo)
  return reply('保存成功', contract.sellsOrderId)
})

post('/api/om/submitsellsorder', MAY_WRITE, (call) => {
  const former = editable(call)
  // Withdraw the version that awaits approval, so that the approvers only see the new one.
  if (former?.status === WAITING) approvalOf(former).withdraw(call, former)
  if (call.body.isShortcuts) {
    const contract = checked(former ?? refuse('请选择合同'))
    if (contract.status !== DRAFT) refuse('只能提交待提交的合同')
    refuseClosedMonth(call.company, contract, contract.signed ? contract.signTime : undefined)
    const { result } = approvalOf(contract).submit(call, contract)
    checkBudget(call, contract.sellsOrderId)
    return reply('提交成功！', result ?? contract.sellsOrderId)
  }
  const signTime = former?.signTime
  const { contract, data } = submit(call, call.body, former)
  refuseClosedMonth(call.company, contract, signTime)
  checkBudget(call, contract.sellsOrderId)
  return reply('提交成功！', data)
})
