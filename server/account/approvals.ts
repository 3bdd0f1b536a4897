/*
 * Serves the endpoints for approvals: who will decide, the decisions themselves, handovers,
 * comments, the trail and the inbox. The handlers check and shape the input, while the modules in
 * `core/approval` keep the steps and carry out decisions. `refuse` throws, so the code after a
 * check can rely on it. The demo flows at the end are the data from which the first endpoint picks
 * by category, tab and amount.
 */
import { isOneOf } from '../../src/shell/status'
import {
  attachments, between, dayOf, demoData, employee, employees, matches, newId, page, post, refuse, reply, search,
  type Call, type Company,
} from '../core'
import { asApprover, asCopy, copiesFor, flowOfDocument, stepsFor } from '../core/approval/chain'
import { decide, handOver } from '../core/approval/decisions'
import { approvals, docKindOf, usersOfStep, waiting } from '../core/approval/documents'
import { FIXED, flowFor, flows, nodeById, ROLE, SLOT, usersAt, type FlowNode } from '../core/approval/flows'
import { inboxOf } from '../core/approval/inbox'
import { comment, trailOf } from '../core/approval/trail'
import { messages } from '../core/messages'
import { Refusal } from '../core/refusal'
import { transaction } from '../core/undo'
import { colleague } from './organisation'

post('/api/sys/getVerifierAndCCList', ({ company, body }) => {
  // `proceId` is the document on which the new one is based. Job bookings send the id of their procedure instead.
  const flow = docKindOf(body.proceId)
    ? flowOfDocument(company, body.proceId)
    : flowFor(company, body.category, body.tabType, body.amount ?? body.allAmount)
  return {
    flowId: flow?.flowId ?? '',
    // Pass empty choices, so that the slots are empty and the submitter has to fill them.
    verifierTabs: stepsFor(company, flow, {}).map((step) => asApprover(company, step)),
    ccTabs: copiesFor(company, flow).map((copy) => asCopy(company, copy)),
  }
})

post('/api/sys/getVerifierUser', ({ company, body }) => {
  // With the id of a step, the users of that step are returned as a single page. Otherwise the
  // people who may fill a node of a flow are searched. A node that no longer exists means that the
  // flow has changed.
  if (body.wfvtId) {
    const list = usersOfStep(company, body.wfvtId).map((id) => colleague(employee(company, id)!))
    return { list, isLastPage: true }
  }
  const node = nodeById(company, body.verifierId) ?? refuse('审批流程已变化，请刷新审批人')
  return page(search(usersAt(company, node), body.keyword, 'realName', 'deptName', 'mobile'), body, colleague)
})

const AGREE = 1
const REJECT = 2

/** Inbox type of documents that await the user's decision. */
const WAITING = 1

/**
 * Checks the input for single and batch decisions alike. The status may arrive as a text, so '2'
 * is a rejection too, and a rejection without an opinion is refused before anything is decided.
 */
function decision(call: Call, wfvtId: unknown) {
  const { status, backMessage, fjList } = call.body
  if (!isOneOf(Number(status), AGREE, REJECT)) refuse('请选择同意或驳回')
  const opinion = String(backMessage ?? '')
  if (Number(status) === REJECT && !opinion) refuse('请填写驳回意见')
  return decide(call, wfvtId, Number(status) === AGREE, { opinion, fjList: attachments(call.company, fjList) })
}

// `decision` runs while the arguments of `reply` are evaluated, so a refusal in it prevents the
// message of success.
post('/api/sys/modifyStatus', (call) =>
  reply(Number(call.body.status) === AGREE ? '审批成功！' : '驳回成功！', decision(call, call.body.wfvtId)),
)

// Each decision is a separate transaction, so that a refusal does not affect the others.
post('/api/sys/modifyStatusBatch', (call) => {
  const ids: unknown[] = call.body.wfvtIdList ?? []
  if (!ids.length) refuse('请选择单据')
  // Collected before the loop, because a document leaves this inbox once it is decided. For an id
  // that is not in the inbox, the message goes without a name.
  const names = new Map(inboxOf(call, WAITING).map(({ wfvtId, typeName, billNo }) => [wfvtId, `${typeName}${billNo}：`]))
  const refusals: string[] = []
  for (const id of ids) {
    try {
      transaction(() => decision(call, id))
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
      refusals.push(`${names.get(Number(id)) ?? ''}${error.message}`)
    }
  }
  const done = ids.length - refusals.length
  // If one of three is refused, the reply counts 2 as done and 1 as not, with the first reason.
  // Only if all are refused does the call itself fail.
  if (!done) refuse(refusals[0])
  return reply(refusals.length ? `已处理${done}张，${refusals.length}张未处理：${refusals[0]}` : `已处理${done}张单据`)
})

post('/api/sys/transferApprover', (call) => {
  handOver(call, call.body.wfvtIdList ?? [], call.body.userId)
  return reply('移交成功')
})

post('/api/public/orderRecords', (call) => ({ list: trailOf(call, call.body.docType, call.body.docId) }))

post('/api/public/addComment', (call) => {
  const { docType, docId, recordText, fjList, userIdList } = call.body
  if (!recordText) refuse('请输入评论内容')
  // Ids that belong to no employee of this company are dropped without an error.
  const to = (userIdList ?? []).filter((id: unknown) => employee(call.company, id)).map(Number)
  comment(call, docType, docId, String(recordText), attachments(call.company, fjList), to)
  return reply('提交成功！')
})

post('/api/sys/getBillAll', (call) => {
  const { body } = call
  if (body.getCount) return { unapprove: inboxOf(call, WAITING).length }
  const rows = search(inboxOf(call, body.getType), body.keyword, 'billNo', 'receiver').filter(
    (row) =>
      matches(body.billType, row.billType) &&
      between(row.createTime, body.sDate, body.eDate) &&
      between(Number(row.amount) || 0, body.samount, body.eamount),
  )
  // Sort by day only, since some documents have no time. Within a day, the latest document comes first.
  const day = ({ createTime }: (typeof rows)[number]) => dayOf(createTime)
  // Sorting is stable, so rows of the same day keep their reversed order. The copy leaves the
  // result of `search` as it is.
  return page([...rows].reverse().sort((a, b) => day(b).localeCompare(day(a))), body)
})

// The app cannot show assembly orders to approvers. 'Y' makes it refer them to the desktop version.
post('/api/sys/getMessageIsbudget', ({ company, user, body }) => {
  const approval = approvals.get(messages.find(company, body.msgId)?.targetId ?? 0)
  // Not true if there is no approval, no pending step or someone else has to decide. The answer is
  // then 'N'.
  const decides = approval && waiting(approval)?.userIds.includes(user.id)
  return { assembler: decides && approval.kind.name === 'assembly' ? 'Y' : 'N' }
})

type Node = Omit<FlowNode, 'verifierId'>

type FlowRow = [category: number, from: number, nodes: Node[], copies?: number[], tabType?: string]

/** Adds the approval flows of a company. Documents of a category without a flow need no approval. */
function setFlows(company: Company, rows: FlowRow[]) {
  for (const [category, from, nodes, copies = [], tabType] of rows) {
    // Rows share node objects such as `finance`, so each flow gets copies with ids of their own. A
    // `verifierId` then names one step of one flow.
    const withIds = nodes.map((node) => ({ ...node, verifierId: newId() }))
    flows.add(company, { category, from, nodes: withIds, copies, tabType })
  }
}

demoData((company) => {
  const named = (name: string): Node => ({
    type: FIXED,
    userId: employees(company).find(({ realName }) => realName === name)?.id,
  })
  const finance: Node = { type: ROLE, name: '财务人员', roles: ['cwry'] }
  const management: Node = { type: SLOT, name: '管理层', roles: ['cjgly', 'cwry'] }

  // Companies with another `pid` get these flows, without amount limits or copies, and skip the
  // longer list below.
  if (company.pid !== -1) {
    const head = named('钟云舒')
    setFlows(company, [
      [2, 0, [head]],
      [3, 0, [head]],
      [5, 0, [head]],
      [7, 0, [head, finance]],
      [17, 0, [head]],
      [21, 0, [finance]],
    ])
    return
  }
  const [sales, purchasing, stock, production, boss] = ['韩雪松', '罗振宇', '吴承安', '彭大海', '魏子谦'].map(named)
  const copies = [named('傅静姝').userId!]
  // The highest limit that the amount reaches decides. In category 7, 60,000 selects the row from
  // 50,000: sales, then finance, with a copy. From 300,000 a slot for management follows, which
  // the submitter fills.
  setFlows(company, [
    [1, 0, [sales]],
    [1, 0, [sales, finance], copies, '1'],
    [2, 0, [finance]],
    [2, 5000, [boss, finance], copies],
    [3, 0, [finance]],
    [5, 0, [purchasing]],
    [5, 100_000, [purchasing, finance, management], copies],
    [7, 0, [sales]],
    [7, 50_000, [sales, finance], copies],
    [7, 300_000, [sales, finance, management], copies],
    [8, 0, [production]],
    [9, 0, [finance]],
    [10, 0, [boss]],
    [11, 0, [production]],
    [13, 0, [stock]],
    [14, 0, [stock]],
    [15, 0, [sales]],
    [16, 0, [stock]],
    [18, 0, [production]],
    [19, 0, [finance]],
    [21, 0, [boss]],
    [22, 0, [production]],
  ])
})
