/*
 * Turns what a contract editor sends into a stored contract. `save` builds the header, the lines
 * and the payment plan in that order, because the plan is checked against an amount that may come
 * from the lines. Each part gets the former contract too, so that ids of known lines and terms
 * survive and documents that refer to them stay attached. `checked` holds the stricter rules for
 * submission and is separate from saving.
 */
import Decimal from 'decimal.js'
import { SIGNED, type BasicEntry, type LineField } from '../../src/kits/contract/records'
import {
  attachments, cents, employee, nameOf, newId, ownNumber, now, refuse, shares, sum, taxIn, textOf, timeOf, type Body,
  type Company, type Who,
} from '../core'
import { refuseLessThanTaken, storeAttributes } from '../goods'
import { partners, products, terms } from '../masterdata'
import { projectGroups, projects } from '../projects'
import { fieldsOf } from './form'
import { contractKindOf, type ContractKind } from './kinds'
import { refuseOversettled } from './progress'
import { contracts, CREATE_PROJECT, DRAFT, PURCHASES, type Contract, type Line, type Term } from './records'

/** Default name of a purchase contract: the older form has no field for it. */
function defaultPurchaseName(company: Company, [first, ...more]: Body[] = []) {
  // Several lines are named after the first with `等` added. Without lines, or with an unknown
  // first product, the general name is used.
  const product = products.find(company, first?.serviceId)
  return product ? `采购${product.serviceName}${more.length ? '等' : ''}` : '采购合同'
}

/** The header fields, from the form entries in `basic` or, in older requests, from separate fields. */
function headerOf({ company, user }: Who, kind: ContractKind, body: Body, former?: Contract) {
  const basic: BasicEntry[] = body.basic ?? []
  const entry = (name: string) => basic.find((one) => one.name === name)
  // An entry with an empty `code` stays empty, since `??` goes on to the separate field only if
  // the entry or its code is missing.
  const typed = (name: string, key: string) => textOf(entry(name)?.code ?? body[key])
  // Here an empty or zero `value` does go on to the separate field. What is then still empty, 0 or
  // not a number becomes undefined, so that the defaults after `??` apply.
  const chosen = (name: string, key: string) => Number(entry(name)?.value || body[key]) || undefined

  const partner = partners.find(company, chosen('related_id', 'relatedId')) ?? refuse(`请选择${kind.partner}`)
  // The form's choice comes first, then the stored person, then the user who saves.
  const suserId = chosen('suser_id', 'suserId') ?? former?.suserId ?? user.id
  const seller = employee(company, suserId) ?? refuse(`请选择${kind.seller}`)
  const projectId = chosen(kind.project, 'projectId')
  const sellsOrderNo = ownNumber(company, contracts, 'sellsOrderNo', {
    typed: typed('sells_order_no', 'sellsOrderNo'), former, prefix: kind.prefix, name: '合同编号',
  })
  // System fields have their own places in the header; the others are collected by name in `own`.
  // Requests without `basic` cannot carry them, so the stored values are kept.
  const own = fieldsOf(company, kind.docType, 0).filter(({ system }) => !system)
  // `refuse` stands in the place of a value here because it never returns. Project and group are
  // looked up instead of copied, so an unknown id is stored as undefined.
  return {
    sellsOrderNo,
    sellsOrderAbstract: typed('sells_order_abstract', 'sellsOrderAbstract') ||
      (kind.docType === PURCHASES && !body.basic ? defaultPurchaseName(company, body.devo) : refuse('请填写合同名称')),
    orderType: chosen('order_type', 'orderType'),
    signTime: timeOf(typed('sign_time', 'signTime')) || refuse('请选择签订日期'),
    // Not every form has this field: keep the stored date.
    deliveryTime: timeOf(entry('delivery_time')?.code ?? body.deliveryTime ?? former?.deliveryTime),
    suserId: seller.id,
    deptId: chosen('dept_id', 'deptId') ?? seller.deptId,
    relatedId: partner.relatedId,
    relatedName: partner.relatedName,
    subId: chosen('sub_id', 'subId'),
    projectId: projects.find(company, projectId)?.projectId,
    groupId: projectGroups.find(company, chosen('project_group', 'groupId'))?.groupId,
    amount: cents(Number(body.amount ?? entry('amount')?.code) || 0),
    taxRate: Number(entry('taxRate')?.value ?? body.taxRate) || 0,
    own: body.basic ? Object.fromEntries(own.map(({ name }) => [name, textOf(entry(name)?.code)])) : (former?.own ?? {}),
  }
}

function linesOf(company: Company, rows: Body[], { devo: former = [], agreed }: Partial<Contract> = {}): Line[] {
  return rows.map((row, index) => {
    const fields: LineField[] = row.moreList ?? []
    const field = (name: string) => fields.find((one) => one.name === name)
    const product = products.find(company, row.serviceId) ?? refuse(`第${index + 1}行明细没有产品服务`)
    // Missing or unreadable numbers become 0. That is refused for quantity and price but is a
    // valid tax rate.
    const [quantity, price, taxRate] = [row.quantity, row.price, row.taxRate].map((value) => Number(value) || 0)
    if (quantity <= 0) refuse(`请填写“${product.serviceName}”的数量`)
    if (price <= 0) refuse(`请填写“${product.serviceName}”的单价`)
    const amount = cents(row.amount)
    // An amount of 0 passes, unlike a price of 0.
    if (amount < 0) refuse(`“${product.serviceName}”的金额不能为负数`)
    const tax = taxIn(amount, taxRate)
    const yjr = Number(field('yjr')?.value ?? row.yjr) || undefined
    // With another product it is a new line: settlements and deliveries of the previous product do not count for it.
    const known = former.find(({ detailId, serviceId }) => detailId === Number(row.detailId) && serviceId === product.serviceId)
    // A line counts as new (`newTag` 1) unless the agreed version has the same `detailId`; without
    // an agreed version, all lines do. An empty or missing discount rate means 1, which is no
    // discount. Net price: 10 at a rate of 0.13 gives 8.849558.
    const line: Line = {
      detailId: known?.detailId ?? newId(),
      newTag: agreed?.devo.some(({ detailId }) => detailId === known?.detailId) ? 0 : 1,
      serviceId: product.serviceId,
      serviceName: product.serviceName,
      serviceNo: product.serviceNo,
      specification: product.specification,
      unit: product.serviceUnit,
      quantity, price, amount, taxRate, tax,
      discountRate: Number(row.discountRate === '' ? 1 : row.discountRate ?? 1) || 0,
      untaxAmount: cents(amount - tax),
      // Six decimals, since a price rounded to cents gives wrong totals for large quantities.
      untaxPrice: new Decimal(price).div(1 + taxRate).toDecimalPlaces(6).toNumber(),
      createTime: timeOf(field('create_time')?.value || row.createTime),
      endTime: timeOf(field('endTime')?.value || row.endTime),
      yjr,
      realName: nameOf(yjr),
      note1: Number(field('note1')?.value ?? row.note1) || SIGNED,
      note2: Number(field('note2')?.code ?? row.note2) || 0,
      openAttri: product.openAttri,
      moreList: fields,
    }
    const records: Body[] = row.attributeList ?? []
    // Written as a negation so that text is refused too: it becomes NaN, and NaN is not greater
    // than 0.
    if (records.some((record) => !(Number(record.quantity) > 0))) refuse(`“${product.serviceName}”的属性数量必须大于0`)
    // Runs only if the request has an attribute list, and after the line has its `detailId`.
    if (row.attributeList) storeAttributes(company, line, row.attributeList)
    return line
  })
}

function planOf(company: Company, rows: Body[], amount: number, former: Term[]): Term[] {
  // A known term keeps its `settlementId`, because settlements are found by it. For other rows the
  // id sent may be that of a standard term: it is then kept as `conditionId`, and the term gets a
  // new id.
  const plan = rows.map((row) => ({
    settlementId: former.find(({ settlementId }) => settlementId === Number(row.settlementId))?.settlementId ?? newId(),
    conditionId: terms.find(company, row.conditionId || row.settlementId)?.settlementId,
    termName: textOf(row.termName),
    ration: Number(row.ration) || 0,
    amount: cents(row.amount || 0),
    settlementDate: timeOf(row.settlementDate),
    autoSettlement: Number(row.autoSettlement) ? 1 : 0,
    descInput: textOf(row.descInput ?? row.note),
  }))
  // If the amounts do not add up to the contract amount, calculate them from the ratios.
  if (sum(plan, (term) => term.amount) !== amount) {
    // Replaces all amounts, also those typed in: 300 and 600 for a contract of 1000 add up to 900,
    // so both are calculated again.
    shares(amount, plan.map(({ ration }) => ration)).forEach((part, index) => (plan[index].amount = part))
  }
  return plan
}

/** Saves the content sent by an editor, as a new contract or over the stored one. */
export function save(who: Who, body: Body, former?: Contract): Contract {
  const { company, user } = who
  // The kind of a stored contract cannot change, so its `docType` wins over the one in the
  // request.
  const kind = contractKindOf(former?.docType ?? body.docType)
  const header = headerOf(who, kind, body, former)
  const devo = linesOf(company, body.devo ?? [], former)
  // `taxRate: null` means that the lines have their own tax rates and make up the amount.
  const amount = body.taxRate === null ? sum(devo, (line) => line.amount) : header.amount
  // `amount` and `taxRate` stand after the header to replace its values. Saving clears
  // `finishTime`.
  const fields = {
    ...header,
    amount,
    taxRate: body.taxRate === null ? undefined : header.taxRate,
    autoCreateProject: Number(body.autoCreateProject) === CREATE_PROJECT ? (1 as const) : (2 as const),
    note1: textOf(body.note1 ?? former?.note1),
    note2: textOf(body.note2 ?? former?.note2),
    bz: textOf(body.bz),
    fjList: attachments(company, body.fjList, former?.fjList),
    devo,
    sevo: planOf(company, body.sevo ?? [], amount, former?.sevo ?? []),
    finishTime: '',
  }
  if (former) {
    // The documents of a contract in force belong to its partner.
    if (former.signed && former.relatedId !== header.relatedId) refuse(`合同已生效，不能更换${kind.partner}`)
    // Both checks compare the new content with the stored one, so they must run before
    // `Object.assign` overwrites it.
    refuseOversettled(company, fields, former)
    refuseLessThanTaken(company, devo, former.devo)
    // Changes the stored object itself. Fields not in `fields`, such as status, creator and
    // `signed`, stay as they are.
    return Object.assign(former, fields)
  }
  return contracts.add(company, {
    ...fields, docType: kind.docType, status: DRAFT, userId: user.id, source: 1, createTime: now(), signed: 0,
  })
}

/** Checks that apply on submission only, since drafts may be incomplete. */
export function checked(contract: Contract) {
  const { amount, sevo } = contract
  if (amount <= 0) refuse('请填写合同金额')
  if (sevo.some((term) => term.ration < 0 || term.amount < 0)) refuse('收付款计划的比例和金额不能为负数')
  // Ratios are fractions: 0.3 and 0.7 give 30 + 70 = 100. A contract without a plan passes.
  if (sevo.length && sum(sevo, ({ ration }) => ration * 100) !== 100) refuse('收付款计划的比例合计应为100%')
  return contract
}
