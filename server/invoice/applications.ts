/*
 * Handles customers' applications for invoices, from draft through approval to cancellation, and
 * lists them. Requests that change content first load the row with `editable` and withdraw it with
 * `takeBack` if it is in approval, then `save` writes it. Submission goes on with `check`, `hold`
 * and `approval.submit`, in this order. Drafts reserve no amounts; submitted applications do,
 * until they are withdrawn, rejected or cancelled.
 */
import {
  APPROVED, BY_AMOUNT, BY_CONTRACT, CANCELLED, DRAFT, INVOICED, isElectronic, isSpecial, REJECTED, SENT, typeText, WAITING,
  type Application, type ApplicationLine,
} from '../../src/invoice/records'
import type { InvoiceRow } from '../../src/kits/contract/records'
import { isOneOf } from '../../src/shell/status'
import {
  approvable, attachments, between, cents, matches, nameOf, newestFirst, nextNumber, now, page, post, refuse, refuseWithoutAccess,
  releaseParts, reply, search, sum, table, takeParts, taxIn, textOf, type Attachment, type Body, type Call, type Company,
} from '../core'
import { invoicesFor } from '../incoming'
import { partners } from '../masterdata'
import { contracts, PURCHASES, rateOf, readsContract, saleTypes, typeName } from '../sales'
import { settledOn } from '../settlement'
import { invoicedOn, paidWithoutInvoice, refuseOverInvoiced } from './open'

type Line = Pick<ApplicationLine, 'sellsOrderId' | 'currentInvoice' | 'content'>

/**
 * `tia` is left out because `selectTMOne` builds it from `lines` with the current figures of the
 * contracts.
 */
export type Row = Omit<Application, 'tia' | 'verifierUser' | 'verifiers' | 'ccList'> & {
  lines: Line[]
  createTime: string
  /** Files of the issued invoice. */
  invoiceFiles: Attachment[]
  expressCompany: string
  expressNo: string
}

export const applications = table<Row, 'invoiceId'>('invoiceId')

/** Reserves the amounts of a submitted application, so that no other application can use them. */
function hold(company: Company, { invoiceId, invoiceBase, relatedId, invoiceMoney, lines }: Row) {
  // An application by amount draws one part from the customer's payments. One by contract draws a
  // part from each contract, limited by what is settled on it: a line of 4,000 on a contract with
  // 10,000 settled passes 4,000 as `amount` and 10,000 as `whole`.
  takeParts(company, invoiceId, 'invoice', invoiceBase === BY_AMOUNT
    ? [{ fromId: relatedId, amount: invoiceMoney, whole: paidWithoutInvoice(company, relatedId), name: '该客户的收款' }]
    : lines.map(({ sellsOrderId, currentInvoice }) => ({
        fromId: sellsOrderId, amount: currentInvoice, whole: settledOn(company, sellsOrderId),
        name: `合同${contracts.get(company, sellsOrderId).sellsOrderNo}`,
      })))
  // Looks at the customer as a whole, after the parts above are taken.
  refuseOverInvoiced(company, relatedId)
}

export const approval = approvable('invoice', applications, {
  number: 'invoiceNo', title: 'orelatedName', amount: 'invoiceMoney', creator: 'userId', created: 'createTime',
  status: { waiting: WAITING, approved: APPROVED, rejected: REJECTED },
  // Frees the amounts for other applications. The rejected row can still be edited, and submitting
  // it again calls `hold` anew.
  rejected: ({ invoiceId }, { company }) => releaseParts(company, invoiceId),
  // Sales contracts also show their invoice applications.
  readers: () => ['tm:apply:view', 'tm:register:add', 'tm:register:cancel', 'om:sale:view'],
})

/**
 * Turns the rows of the editor into stored lines and refuses the request at the first invalid one.
 * The result has at least one line, one line per contract, and a single tax rate.
 */
function linesOf(company: Company, relatedId: number, rows: Body[]): Line[] {
  const lines = rows.map(({ sellsOrderId, currentInvoice, content }) => {
    const contract = contracts.get(company, sellsOrderId)
    if (contract.relatedId !== relatedId) refuse(`合同${contract.sellsOrderNo}不属于该客户`)
    // Missing or unreadable amounts become 0 and are refused below together with negative ones.
    const amount = cents(Number(currentInvoice) || 0)
    if (amount <= 0) refuse(`请填写合同${contract.sellsOrderNo}的申请金额`)
    // The editor sends the id of the contract type as `content`.
    const category = saleTypes.find(company, content)?.categoryName
    return { sellsOrderId: contract.sellsOrderId, currentInvoice: amount, content: category ?? textOf(content) }
  })
  if (!lines.length) refuse('请添加合同明细')
  // `getInvoice` looks up a single line per contract, so the amount of a second one would be
  // missing there. Lines for contracts 7 and 7 give a set of size 1, which is less than 2.
  if (new Set(lines.map(({ sellsOrderId }) => sellsOrderId)).size < lines.length) refuse('同一合同只能添加一次')
  // `save` computes the tax of the total with the rate of the first line, which is right only if
  // the rates are equal.
  if (new Set(lines.map(({ sellsOrderId }) => rateOf(contracts.get(company, sellsOrderId)))).size > 1) refuse('请选择同一种税率!')
  return lines
}

/** Saves the content sent by the editor, as a new application or over the stored one. */
function save({ company, user, body }: Call, former?: Row): Row {
  const partner = partners.find(company, body.relatedId) ?? refuse('请选择发票抬头')
  if (!typeText(body.invoiceType)) refuse('请选择发票类型')
  // Any other value counts as an application by contract, which then needs lines.
  const invoiceBase = Number(body.invoiceBase) === BY_AMOUNT ? BY_AMOUNT : BY_CONTRACT
  const lines = invoiceBase === BY_AMOUNT ? [] : linesOf(company, partner.relatedId, body.tia ?? [])
  // Applications by amount have no contract to take a rate from, so both rate and tax stay null.
  const rate = lines.length ? rateOf(contracts.get(company, lines[0].sellsOrderId)) : null
  // With lines, the total comes from them and an amount in the request is ignored: lines of 300
  // and 200.50 store 500.50.
  const invoiceMoney = lines.length
    ? sum(lines, (line) => line.currentInvoice)
    : cents(Number(body.amount ?? body.invoiceMoney) || 0)
  if (invoiceMoney <= 0) refuse('请填写开票金额')
  const fields = {
    invoiceBase, lines, invoiceMoney, rate,
    tax: rate === null ? null : taxIn(invoiceMoney, rate),
    invoiceType: Number(body.invoiceType),
    isurgent: textOf(body.isurgent) || '0',
    expressFlag: Number(body.expressFlag) === 2 ? 2 : 1,
    relatedId: partner.relatedId,
    orelatedName: partner.relatedName,
    orelatedNsrsbh: textOf(body.nsrsbh),
    orelatedLocation: textOf(body.rlocation),
    orelatedPhone: textOf(body.rphone),
    orelatedBankName: textOf(body.rbankName),
    orelatedBankAccount: textOf(body.rbankAccount),
    username: textOf(body.contactName),
    location: textOf(body.contactAddress),
    phone: textOf(body.cphone),
    postcode: textOf(body.cpostcode),
    email: textOf(body.email),
    content: textOf(body.content),
    fjList: attachments(company, body.fjList, former?.fjList),
  }
  // Overwrites the row in place. Its id, number, creator, creation time and status are not among
  // the fields, so they stay; callers set the status.
  if (former) return Object.assign(former, fields)
  return applications.add(company, {
    ...fields, invoiceNo: nextNumber(company, 'KPSQ'), status: DRAFT, userId: user.id, createTime: now(), invoiceFiles: [],
    expressCompany: '', expressNo: '',
  })
}

/** Checks that apply on submission only, since drafts may be incomplete. */
function check(row: Row) {
  const buyer = [
    row.orelatedNsrsbh, row.orelatedBankName, row.orelatedBankAccount, row.orelatedLocation, row.orelatedPhone,
  ]
  // A special invoice needs all five details of the buyer; other types may leave them empty.
  if (isSpecial(row.invoiceType) && !buyer.every(Boolean)) refuse('开具专票请填写纳税识别号、开户行、账户、地址和电话')
  const [EXPRESS, to] = [1, [row.username, row.phone, row.location]]
  // Electronic invoices need only an email address, whatever the express flag says. For others,
  // flag 1 requires name, phone and address, while flag 2 requires none of them.
  if (isElectronic(row.invoiceType)) {
    if (!row.email) refuse('请填写邮箱')
  } else if (row.expressFlag === EXPRESS && !to.every(Boolean)) refuse('请填写收件人姓名、电话和地址')
}

/**
 * Returns undefined without an id, which callers take as a new application. Approved and later
 * states are refused, since their content must stay as approved.
 */
function editable(call: Call) {
  const { company, body } = call
  if (!body.invoiceId) return undefined
  const row = approval.own(call, applications.get(company, body.invoiceId))
  if (!isOneOf(row.status, DRAFT, WAITING, REJECTED)) refuse('已审批的开票申请不能修改')
  return row
}

/** Withdraws an application in approval before it is changed, so that the approvers only see the new version. */
function takeBack(call: Call, row: Row) {
  // Drafts hold no amounts, and those of rejected applications were released on rejection.
  if (row.status !== WAITING) return
  approval.withdraw(call, row)
  releaseParts(call.company, row.invoiceId)
}

const MAY_WRITE = 'tm:apply:add'

post('/api/tm/createInvoiceApply', MAY_WRITE, (call) => {
  const former = editable(call)
  if (former) takeBack(call, former)
  const row = save(call, former)
  // Also turns a rejected or withdrawn application back into a draft, which must be submitted
  // again.
  row.status = DRAFT
  approval.keep(call, row, call.body.workflowInfo)
  return reply('开票保存成功', row.invoiceId)
})

/** Submits the content sent by the editor or, if the request has only an id, the stored draft. */
post('/api/tm/submitInvoiceApply', MAY_WRITE, (call) => {
  const former = editable(call)
  // A missing `relatedId` is the sign that the request carries no content. Such a request skips
  // `save`, so the stored row is submitted as it is.
  const stored = former && !call.body.relatedId
  if (stored && former.status !== DRAFT) refuse('只能提交待提交的开票申请')
  if (former) takeBack(call, former)
  const row = stored ? former : save(call, former)
  // Runs before `hold`, so an incomplete application reserves nothing. `hold` in turn comes before
  // `submit`, so approvers do not get an application whose amounts were refused.
  check(row)
  hold(call.company, row)
  approval.submit(call, row, call.body.workflowInfo)
  return reply('开票申请成功', row.invoiceId)
})

post('/api/tm/deleteApply', MAY_WRITE, (call) => {
  // `editable` accepts a missing id, so it is refused here.
  applications.remove(call.company, editable(call) ?? refuse('请选择开票申请'))
  return reply('删除成功！')
})

post('/api/tm/zfkp', 'tm:apply:cancel', (call) => {
  const row = applications.get(call.company, call.body.invoiceId)
  if (row.status !== APPROVED) refuse('只能取消待开票的申请')
  // The invoice will not be issued, so its amounts become available to other applications.
  releaseParts(call.company, row.invoiceId)
  row.status = CANCELLED
  approval.note(call, row, '取消')
  return reply('取消成功！')
})

post('/api/tm/cancelExpress', 'tm:express:cancel', (call) => {
  const row = applications.get(call.company, call.body.invoiceId)
  if (row.status !== SENT) refuse('只能取消已快递的申请')
  // Goes back one step and clears the courier details. The amounts stay reserved, because the
  // invoice itself remains issued.
  Object.assign(row, { status: INVOICED, expressCompany: '', expressNo: '' })
  approval.note(call, row, '取消快递')
  return reply('取消成功！')
})

post('/api/tm/selectTMOne', (call) => {
  const { company, body } = call
  const stored = applications.get(company, body.invoiceId)
  refuseWithoutAccess(call, stored.invoiceId)
  const { lines, invoiceFiles: _files, ...row } = stored
  const tia = lines.map((line) => {
    const contract = contracts.get(company, line.sellsOrderId)
    // Settled and invoiced amounts are computed on each request, so they can differ from those at
    // the time of submission.
    return {
      ...line, sellsOrderNo: contract.sellsOrderNo, categoryName: typeName(company, contract),
      amount: settledOn(company, line.sellsOrderId), invoiceAmount: invoicedOn(company, contract),
    }
  })
  // The approval fields come last and win over fields of the same name in the row.
  return { ...row, tia, ...approval.of(call, stored) }
})

/**
 * Empty for applications by amount, so a project filter leaves them out. A contract that is not
 * found gives undefined instead of an error.
 */
const projectsOf = (company: Company, { lines }: Row) =>
  lines.map(({ sellsOrderId }) => contracts.find(company, sellsOrderId)?.projectId)

/** The applications that match project, type, dates and keyword, the newest first. */
export function found(company: Company, body: Body) {
  const rows = applications.of(company).filter((row) =>
    matches(body.invoiceType, row.invoiceType) && between(row.createTime, body.sDate, body.eDate) &&
    (!body.projectId || projectsOf(company, row).includes(Number(body.projectId))))
  return newestFirst(search(rows, body.keyword, 'orelatedName', 'invoiceNo', 'invoceNumber'), 'createTime')
}

post('/api/tm/selectInvoice', 'tm:apply:view', (call) => {
  const { company, body } = call
  // `found` does not filter by status or amount, so this list adds both.
  const rows = found(company, body).filter((row) =>
    matches(body.status, row.status) && between(row.invoiceMoney, body.sjiashuije, body.ejiashuije))
  return page(rows, body, (row) => {
    const { invoiceId, invoiceNo, createTime, invoiceMoney, status, invoiceDate, userId } = row
    return {
      invoiceId, invoiceNo, createTime, invoiceMoney, status, invoiceDate, userId, claimer: nameOf(userId),
      verifierUserId: approval.turn(call, row).verifierUserId,
    }
  })
})

/** The applications for a sales contract, with their amounts for this contract, or the supplier's invoices for a purchase. */
post('/api/tm/getInvoice', readsContract, ({ company, body }) => {
  const { sellsOrderId, docType } = contracts.get(company, body.sellsOrderId)
  if (docType === PURCHASES) return page(invoicesFor(company, sellsOrderId), body)
  const rows = applications.of(company).flatMap((row) => {
    // Applications by amount have no lines and therefore do not appear under a contract.
    const line = row.lines.find(({ sellsOrderId }) => sellsOrderId === Number(body.sellsOrderId))
    if (!line || row.status === DRAFT) return []
    const { invoiceId, invoiceNo, createTime, status, invoiceType, expressCompany, expressNo } = row
    // `invoiceMoney` is the share of this contract: for an application of 500 with 300 on this
    // contract, the row shows 300.
    return {
      invoiceId, invoiceNo, createTime, status, invoiceType, expressCompany, expressNo, relatedName: row.orelatedName,
      invoiceDate: row.invoiceDate ?? '', claimer: nameOf(row.userId), invoiceMoney: line.currentInvoice,
      invoiceNumber: row.invoceNumber ?? '',
    } satisfies InvoiceRow
  })
  return page(rows, body)
})
