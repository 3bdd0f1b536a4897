import dayjs from 'dayjs'
import type { BasicEntry, LineField, OmDocType, SettlementCondition } from '../../src/components/contract/records'
import {
  approvable, attachments, book, cents, employee, nameOf, newId, nextNumber, now, percentText, period, post, refuse, reply,
  shares, sum, table, taxIn, type Attachment, type Body, type Call, type Company,
} from '../core'
import { periods } from '../funds'
import { documentTypes, keepAttributes, partners, products, terms } from '../masterdata'
import { projectGroups, projects } from '../projects'
import { fieldsOf } from './form'

export interface Line {
  detailId: number
  serviceId: number
  serviceName: string
  serviceNo: string
  specification: string
  unit: string
  quantity: number
  price: number
  amount: number
  discountRate: number
  taxRate: number
  tax: number
  untaxAmount: number
  untaxPrice: number
  createTime: string
  endTime: string
  yjr?: number
  realName: string
  /** How it came about, and what the customer gets back. */
  note1: number
  note2: number
  openAttri: number
  moreList: LineField[]
}

export type Term = Pick<SettlementCondition, 'termName' | 'settlementDate' | 'descInput'> & {
  settlementId: number
  conditionId?: number
  ration: number
  amount: number
  autoSettlement: number
}

export interface Contract {
  sellsOrderId: number
  docType: OmDocType
  status: number
  sellsOrderNo: string
  sellsOrderAbstract: string
  orderType?: number
  signTime: string
  deliveryTime: string
  userId: number
  suserId: number
  deptId?: number
  relatedId: number
  relatedName: string
  subId?: number
  projectId?: number
  groupId?: number
  autoCreateProject: 1 | 2
  amount: number
  taxRate: number
  note1: string
  note2: string
  bz: string
  /** The company's own fields, by name. */
  own: Record<string, string>
  fjList: Attachment[]
  devo: Line[]
  sevo: Term[]
  /** 1 entered by hand, 2 imported. */
  source: number
  createTime: string
  /** When it was completed or aborted. */
  finishTime: string
  /** How much of it counts as signed. */
  signed: number
  /** The sales contract that a purchase contract buys for. */
  saleContractId?: number
}

export const DRAFT = 1
export const WAITING = 2
export const RUNNING = 3
export const REJECTED = 4
export const ABORTED = 7
export const DONE = 8

export const contracts = table<Contract>('sellsOrderId')
export const saleTypes = table<{ categoryId: number; categoryName: string }>('categoryId')

type Who = Pick<Call, 'company' | 'user'>

export const rightsOf = (docType: OmDocType) => (docType === 2 ? 'om:purchase' : 'om:sale')
const text = (value: unknown) => String(value ?? '').trim()
const day = (value: unknown) => (dayjs(text(value) || null).isValid() ? dayjs(text(value)).format('YYYY-MM-DD HH:mm:ss') : '')

/** The fields of the header, from the form's entries or, in older requests, from fields of their own. */
function headerOf({ company, user }: Who, docType: OmDocType, body: Body, former?: Contract) {
  const basic: BasicEntry[] = body.basic ?? []
  const entry = (name: string) => basic.find((one) => one.name === name)
  const typed = (name: string, key: string) => text(entry(name)?.code ?? body[key])
  const chosen = (name: string, key: string) => Number(entry(name)?.value || body[key]) || undefined

  const partner = partners.find(company, chosen('related_id', 'relatedId')) ?? refuse(docType === 2 ? '请选择供应商' : '请选择客户')
  const suserId = chosen('suser_id', 'suserId') ?? former?.suserId ?? user.id
  const seller = employee(company, suserId) ?? refuse(docType === 2 ? '请选择采购员' : '请选择销售员')
  const projectId = chosen(docType === 2 ? 'project_id' : 'project_id_sales', 'projectId')
  const sellsOrderNo =
    typed('sells_order_no', 'sellsOrderNo') || former?.sellsOrderNo || nextNumber(company, docType === 2 ? 'CGDD' : 'XSDD')
  if (contracts.of(company).some((one) => one !== former && one.sellsOrderNo === sellsOrderNo)) {
    refuse(`合同编号 ${sellsOrderNo} 已被使用`)
  }
  const own = fieldsOf(company, docType, 0).filter(({ system }) => !system)
  return {
    sellsOrderNo,
    sellsOrderAbstract: typed('sells_order_abstract', 'sellsOrderAbstract') || refuse('请填写合同名称'),
    orderType: chosen('order_type', 'orderType'),
    signTime: day(typed('sign_time', 'signTime')) || refuse('请选择签订日期'),
    deliveryTime: day(typed('delivery_time', 'deliveryTime')),
    suserId: seller.id,
    deptId: chosen('dept_id', 'deptId') ?? seller.deptId,
    relatedId: partner.relatedId,
    relatedName: partner.relatedName,
    subId: chosen('sub_id', 'subId'),
    projectId: projects.find(company, projectId)?.projectId,
    groupId: projectGroups.find(company, chosen('project_group', 'groupId'))?.groupId,
    amount: cents(Number(body.amount ?? entry('amount')?.code) || 0),
    taxRate: Number(entry('taxRate')?.value ?? body.taxRate) || 0,
    own: body.basic ? Object.fromEntries(own.map(({ name }) => [name, text(entry(name)?.code)])) : (former?.own ?? {}),
  }
}

function linesOf(company: Company, rows: Body[], former: Line[]): Line[] {
  return rows.map((row, index) => {
    const fields: LineField[] = row.moreList ?? []
    const field = (name: string) => fields.find((one) => one.name === name)
    const product = products.find(company, row.serviceId) ?? refuse(`第${index + 1}行明细没有产品服务`)
    const [quantity, price, taxRate] = [row.quantity, row.price, row.taxRate].map((value) => Number(value) || 0)
    if (quantity <= 0) refuse(`请填写“${product.serviceName}”的数量`)
    if (price <= 0) refuse(`请填写“${product.serviceName}”的单价`)
    const amount = cents(row.amount)
    const tax = taxIn(amount, taxRate)
    const yjr = Number(field('yjr')?.value ?? row.yjr) || undefined
    const line: Line = {
      detailId: former.find(({ detailId }) => detailId === Number(row.detailId))?.detailId ?? newId(),
      serviceId: product.serviceId,
      serviceName: product.serviceName,
      serviceNo: product.serviceNo,
      specification: product.specification,
      unit: product.serviceUnit,
      quantity, price, amount, taxRate, tax,
      discountRate: Number(row.discountRate) || 1,
      untaxAmount: cents(amount - tax),
      untaxPrice: cents(price - taxIn(price, taxRate)),
      createTime: day(field('create_time')?.value || row.createTime),
      endTime: day(field('endTime')?.value || row.endTime),
      yjr,
      realName: nameOf(yjr),
      note1: Number(field('note1')?.value ?? row.note1) || 1,
      note2: Number(field('note2')?.code ?? row.note2) || 0,
      openAttri: product.openAttri,
      moreList: fields,
    }
    if (row.attributeList) keepAttributes(company, line, row.attributeList)
    return line
  })
}

function planOf(company: Company, rows: Body[], amount: number, former: Term[]): Term[] {
  const plan = rows.map((row) => ({
    settlementId: former.find(({ settlementId }) => settlementId === Number(row.settlementId))?.settlementId ?? newId(),
    conditionId: terms.find(company, row.conditionId || row.settlementId)?.settlementId,
    termName: text(row.termName),
    ration: Number(row.ration) || 0,
    amount: cents(row.amount || 0),
    settlementDate: day(row.settlementDate),
    autoSettlement: Number(row.autoSettlement) ? 1 : 0,
    descInput: text(row.descInput ?? row.note),
  }))
  // Amounts that do not make up the contract follow their ratios.
  if (sum(plan, (term) => term.amount) !== amount) {
    shares(amount, plan.map(({ ration }) => ration)).forEach((part, index) => (plan[index].amount = part))
  }
  return plan
}

const CREATE_PROJECT = 1

/** Stores what an editor sends, as a new contract or in place of its former self. */
function save(who: Who, body: Body, former?: Contract): Contract {
  const { company, user } = who
  const docType: OmDocType = former?.docType ?? (Number(body.docType) === 2 ? 2 : 1)
  const header = headerOf(who, docType, body, former)
  const devo = linesOf(company, body.devo ?? [], former?.devo ?? [])
  // An editor that takes the amount from the lines sends no tax rate for the whole.
  const amount = body.taxRate === null ? sum(devo, (line) => line.amount) : header.amount
  const fields = {
    ...header,
    amount,
    taxRate: body.taxRate === null ? 0 : header.taxRate,
    autoCreateProject: Number(body.autoCreateProject) === CREATE_PROJECT ? (1 as const) : (2 as const),
    note1: text(body.note1 ?? former?.note1),
    note2: text(body.note2 ?? former?.note2),
    bz: text(body.bz),
    fjList: attachments(company, body.fjList, former?.fjList),
    devo,
    sevo: planOf(company, body.sevo ?? [], amount, former?.sevo ?? []),
  }
  if (former) return Object.assign(former, fields)
  return contracts.add(company, {
    ...fields, docType, status: DRAFT, userId: user.id, source: 1, createTime: now(), finishTime: '', signed: 0,
  })
}

function checked(contract: Contract) {
  const { amount, sevo } = contract
  if (amount <= 0) refuse('请填写合同金额')
  if (sevo.length && sum(sevo, ({ ration }) => ration * 100) !== 100) refuse('收付款计划的比例合计应为100%')
  return contract
}

/** Closed months take no more contracts. One that was signed in such a month can still be changed. */
function refuseClosedMonth(company: Company, { signTime }: Contract, former?: string) {
  const month = period(signTime)
  if (signTime !== former && periods.of(company).some((one) => one.period === month && one.status)) {
    refuse(`${month}已结账，请修改签订日期`)
  }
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
    status: 0,
    system: 2,
    createTime: now(),
  })
  contract.projectId = projectId
}

/** Contracts hold one tax rate each: the others leave with their lines, and a project group keeps them together. */
function splitByRate(company: Company, contract: Contract): Contract[] {
  const rates = [...new Set(contract.devo.map(({ taxRate }) => taxRate))]
  if (rates.length < 2) return [contract]
  const { sellsOrderNo, sellsOrderAbstract, devo, sevo } = contract
  contract.groupId = projectGroups.add(company, {
    groupCode: sellsOrderNo, groupName: sellsOrderAbstract, introduction: '由合同按税率拆分', userId: contract.userId, status: 0,
    createTime: now(),
  }).groupId
  return rates.map((rate, index) => {
    const lines = devo.filter(({ taxRate }) => taxRate === rate)
    const amount = sum(lines, (line) => line.amount)
    const parts = shares(amount, sevo.map(({ ration }) => ration))
    const fields = {
      sellsOrderNo: `${sellsOrderNo}-${index + 1}`,
      amount,
      devo: lines,
      sevo: sevo.map((term, at) => ({ ...term, amount: parts[at], ...(index && { settlementId: newId() }) })),
    }
    if (!index) return Object.assign(contract, fields)
    const { sellsOrderId: _id, ...rest } = contract
    return contracts.add(company, { ...rest, ...fields, fjList: attachments(company, rest.fjList), signed: 0, status: RUNNING })
  })
}

/** Books what has changed since the contract was last in force. */
export function bookSigned(company: Company, contract: Contract, amount: number) {
  const change = cents(amount - contract.signed)
  if (!change) return
  contract.signed = amount
  const { docType, relatedId, suserId, projectId, sellsOrderId } = contract
  book(company, {
    kind: docType === 2 ? 'purchaseSigned' : 'saleSigned', amount: change, partnerId: relatedId, employeeId: suserId, projectId,
    contractId: sellsOrderId, documentId: sellsOrderId,
  })
}

const settings = {
  number: 'sellsOrderNo', title: 'relatedName', amount: 'amount', creator: 'userId', created: 'createTime',
  status: { waiting: WAITING, approved: RUNNING, rejected: REJECTED },
} as const

const sale = approvable('saleContract', contracts, {
  ...settings,
  approved(contract, who) {
    const { company } = who
    const parts = splitByRate(company, contract)
    for (const part of parts) {
      if (part.autoCreateProject === CREATE_PROJECT && !part.projectId) addProject(company, part)
      bookSigned(company, part, part.amount)
    }
    if (parts.length < 2) return undefined
    for (const part of parts) sale.note(who, part, '按税率拆分')
    return parts.map((part) => `${part.sellsOrderNo}（税率${percentText(part.devo[0].taxRate)}）`)
  },
})

const purchase = approvable('purchaseContract', contracts, {
  ...settings,
  approved: (contract, { company }) => bookSigned(company, contract, contract.amount),
})

export const approvalOf = ({ docType }: Pick<Contract, 'docType'>) => (docType === 2 ? purchase : sale)

/** Whoever opened a contract edits it; one in force or completed changes by the permission for it. */
function editable(call: Call): Contract | undefined {
  const { company, user, body, can } = call
  const contract = body.sellsOrderId ? contracts.get(company, body.sellsOrderId) : undefined
  const rights = rightsOf(contract?.docType ?? (Number(body.docType) === 2 ? 2 : 1))
  const needs: Record<number, string> = { [RUNNING]: 'change', [DONE]: 'continue' }
  if (!can(`${rights}:${(contract && needs[contract.status]) ?? 'add'}`)) refuse('您无此权限')
  if (!contract) return undefined
  if (contract.status === ABORTED) refuse('已中止的合同不能修改')
  if (!needs[contract.status] && contract.userId !== user.id) refuse('仅单据创建人可操作')
  return contract
}

/** Stores a contract and sends it to its approvers. Answers the new contracts where it was split at once, else its id. */
export function submit(who: Who, body: Body, former?: Contract) {
  const contract = checked(save(who, body, former))
  const { result } = approvalOf(contract).submit(who, contract, body.workflowInfo)
  return { contract, data: result ?? contract.sellsOrderId }
}

const MAY_WRITE = ['om:sale', 'om:purchase'].flatMap((rights) => ['add', 'change', 'continue'].map((one) => `${rights}:${one}`))

post('/api/om/savesellsorder', MAY_WRITE, (call) => {
  const former = editable(call)
  if (former && ![DRAFT, REJECTED].includes(former.status)) refuse('只有待提交或已驳回的合同可以存为草稿')
  const signTime = former?.signTime
  const contract = save(call, call.body, former)
  refuseClosedMonth(call.company, contract, signTime)
  contract.status = DRAFT
  approvalOf(contract).keep(call, contract, call.body.workflowInfo)
  return reply('保存成功', contract.sellsOrderId)
})

post('/api/om/submitsellsorder', MAY_WRITE, (call) => {
  const former = editable(call)
  // Sent again while it waits: the approvers see the new version only.
  if (former?.status === WAITING) approvalOf(former).withdraw(call, former)
  if (call.body.isShortcuts) {
    const contract = checked(former ?? refuse('请选择合同'))
    if (contract.status !== DRAFT) refuse('只能提交待提交的合同')
    return reply('提交成功！', approvalOf(contract).submit(call, contract).result ?? contract.sellsOrderId)
  }
  const signTime = former?.signTime
  const { contract, data } = submit(call, call.body, former)
  refuseClosedMonth(call.company, contract, signTime)
  return reply('提交成功！', data)
})

export const typeName = (company: Company, { docType, orderType }: Contract) =>
  (docType === 2
    ? documentTypes.find(company, orderType)?.typeName
    : saleTypes.find(company, orderType)?.categoryName) ?? ''
