/** Receivables and payables: by group, with their movement and ageing, and the documents behind each figure. */
import { REFUND } from '../../src/settlement/records'
import { docKinds } from '../../src/shell/docKinds'
import {
  ages, between, claimsOf, given, docKindOf, moneyDocument, newestFirst, numberOf, openAt, overdueAt, page, post, refuse, sum,
  titleOf, type Body, type Call, type Claim, type Company, type Entry, type Right, type Side,
} from '../core'
import { settlements } from '../settlement/settlements'
import { chosenOf, grouped, headOf, ofGroup, ranked, type GroupedBy } from './groups'
import { before, monthOf, type Span } from './spans'

/** For each `type` in a request: how to group, and the request field with the id of a single group. */
const groups: Record<string, { by: GroupedBy; key: string }> = {
  1: { by: 'project', key: 'projectId' },
  2: { by: 'department', key: 'deptId' },
  3: { by: 'employee', key: 'userId' },
  4: { by: 'partner', key: 'relatedId' },
}

const about = ({ about: entry }: Claim) => entry

/** The open amount of each group at the end of a month. */
function balances(company: Company, side: Side, { type, period, keyword }: Body) {
  const { by, key } = chosenOf(groups, type)
  const { to } = monthOf(period)
  const open = openAt(claimsOf(company, side, to), to)
  const rows = grouped(company, by, open, ({ claim }) => claim.about)
    .map((group) => ({ ...headOf(by, group), [key]: group.rowId, amount: sum(group.rows, ({ amount }) => amount) }))
  return ranked(rows, ({ amount }) => amount, keyword)
}

/** The claims of the group that a request names, or of the whole company if it names none. */
function claimsFor(company: Company, side: Side, body: Body, { to }: Span) {
  const { by, key } = chosenOf(groups, body.type)
  const claims = claimsOf(company, side, to)
  const id = body[key]
  return given(id) ? ofGroup(company, by, id, claims, about) : claims
}

interface Document {
  id: number
  amount: number
  date: string
  /** The document that the money was for. */
  settles?: number
}

/** The amounts booked in a period, added up by document. Documents cancelled in the same period add up to 0 and are left out. */
function documents(claims: Claim[], { from, to }: Span, wanted: (entry: Entry) => boolean): Document[] {
  const found = new Map<number, Document>()
  for (const entry of claims.flatMap((claim) => claim.entries)) {
    if (!wanted(entry) || !between(entry.date, from, to)) continue
    const id = entry.documentId ?? -entry.entryId
    const known = found.get(id)
    const { settles, date } = known ?? entry
    found.set(id, { id, settles, date, amount: sum([known, entry], (one) => one?.amount) })
  }
  return [...found.values()].filter(({ amount }) => amount)
}

/** Of payables, `paid` was paid from an account, `settled` was written off against an advance. */
const movements = {
  increase: ({ kind }: Entry) => kind === 'receivable' || kind === 'payable',
  received: ({ kind }: Entry) => kind === 'received',
  paid: ({ kind, accountId }: Entry) => kind === 'paid' && !!accountId,
  settled: ({ kind, accountId }: Entry) => kind === 'paid' && !accountId,
}

const spanOf = ({ startTime, endTime }: Body): Span => ({ from: String(startTime), to: String(endTime) })

function movement({ company, body }: Call, side: Side) {
  const span = spanOf(body)
  const claims = claimsFor(company, side, body, span)
  const count = (rows: { amount: number }[]) => [rows.length, sum(rows, ({ amount }) => amount)] as const
  const during = (wanted: (entry: Entry) => boolean) => count(documents(claims, span, wanted))
  const open = openAt(claims, span.to)
  const overdue = overdueAt(open, span.to)
  const [overdueFirst, overdueSecond, overdueThird, overdueFourth, overdueFifth] = ages(open, span.to)
  const [overdueNumber, overdueAmount] = count(overdue)
  const [unOverdueNumber, unOverdue] = count(open.filter((one) => !overdue.includes(one)))
  const { by, key } = chosenOf(groups, body.type)
  const [group] = grouped(company, by, claims, about)
  return {
    rowName: body[key] ? group?.rowName : '全部',
    start: count(openAt(claims, before(span.from))),
    during,
    end: count(open),
    ageing: {
      unOverdueNumber, unOverdue, overdueNumber, overdue: overdueAmount, overdueFirst, overdueSecond, overdueThird, overdueFourth,
      overdueFifth,
    },
  }
}

const MAY_SEE = 'rpt:daily:bal:view'
const [RECEIVABLE, PAYABLE] = ['rpt:daily:rec:menu', 'rpt:daily:copewith:menu'] as const

const asPage = <Row>(list: Row[]) => ({ pageInfo: page(list, {}) })

/** With a month in `period`, returns the balances of all groups; with a start and end time, the movement of one group. */
post('/api/aa/receivableManagement', (call) => {
  const { company, body, can } = call
  if (!can(body.period ? MAY_SEE : RECEIVABLE)) refuse('您无此权限')
  if (body.period) return asPage(balances(company, 'receivable', body))
  const { rowName, start, during, end, ageing } = movement(call, 'receivable')
  const [thisReceivableNumber, thisReceivable] = during(movements.increase)
  const [thisReceiptNumber, thisReceipt] = during(movements.received)
  return asPage([{
    rowName, startReceivableNumber: start[0], startReceivable: start[1], thisReceivableNumber, thisReceivable,
    thisReceiptNumber, thisReceipt, endReceivableNumber: end[0], endReceivable: end[1], ...ageing,
  }])
})

post('/api/sys/getOutputCurrentSituation', MAY_SEE, ({ company, body }) => page(balances(company, 'payable', body), {}))

post('/api/aa/copeWithManagement', PAYABLE, (call) => {
  const { rowName, start, during, end, ageing } = movement(call, 'payable')
  const [thisCopeWithNumber, thisCopeWith] = during(movements.increase)
  const [thisPaymentNumber, thisPayment] = during(movements.paid)
  const [thisSettleNumber, thisSettle] = during(movements.settled)
  return asPage([{
    rowName, startCopeWithNumber: start[0], startCopeWith: start[1], thisCopeWithNumber, thisCopeWith, thisPaymentNumber,
    thisPayment, thisSettleNumber, thisSettle, endCopeWithNumber: end[0], endCopeWith: end[1], ...ageing,
  }])
})

/** The report row of a document. */
function listed(company: Company, { id, amount, date, settles }: Document) {
  const money = moneyDocument(company, id)
  const debt = money?.debts?.find(({ documentId }) => documentId === settles)
  const settlement = settlements.find(company, id)
  const kind = docKindOf(id)
  return {
    rowId: id, amount, businessDate: date,
    rowName: debt?.title || money?.note || money?.partyName || settlement?.subject || titleOf(company, id) || '--',
    categoryName: debt?.category ?? money?.category ??
      (settlement?.jstype === REFUND ? '结算退款单' : kind ? docKinds[kind].name : ''),
    orderNo: money?.documentNo ?? numberOf(company, id),
  }
}

function drill(path: string, needs: Right, side: Side, rowsOf: (claims: Claim[], span: Span) => Document[]) {
  post(`/api/aa/${path}Drilling`, needs, ({ company, body }) => {
    const span = spanOf(body)
    const rows = rowsOf(claimsFor(company, side, body, span), span)
    return page(newestFirst(rows, 'date'), body, (row) => listed(company, row))
  })
}

const during = (movement: keyof typeof movements) => (claims: Claim[], span: Span) => documents(claims, span, movements[movement])
/** The open documents with their due date (receivables) or document date (payables). */
const open = (date: 'dueDate' | 'date') => (claims: Claim[], { to }: Span) =>
  openAt(claims, to).map(({ claim: { about: entry }, amount }) =>
    ({ id: entry.settles ?? entry.documentId ?? 0, amount, date: entry[date] ?? entry.date }))

const [MAY_LIST_IN, MAY_LIST_OUT] = ['rpt:daily:rec:view', 'rpt:daily:copewith:view'] as const
drill('receivableManagementIncrease', MAY_LIST_IN, 'receivable', during('increase'))
drill('receivableManagementSettle', MAY_LIST_IN, 'receivable', during('received'))
drill('receivableManagementEndSettle', MAY_LIST_IN, 'receivable', open('dueDate'))
drill('copeWithManagementIncrease', MAY_LIST_OUT, 'payable', during('increase'))
drill('copeWithManagementPayment', MAY_LIST_OUT, 'payable', during('paid'))
drill('copeWithManagementSettle', MAY_LIST_OUT, 'payable', during('settled'))
drill('copeWithManagementEndSettle', MAY_LIST_OUT, 'payable', open('date'))
