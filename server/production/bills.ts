/*
 * Keeps the bills of materials: the materials and steps that make up a product, with an approval
 * for each change. A request runs through `openBill`, which checks the status, then `save`, which
 * validates and stores the content, and then `submit` or `approval.keep`. The bill itself holds
 * the latest content, while `inForce` holds a copy of the last approved content. Approval replaces
 * that copy and a rejection restores from it, so both sides must hold the same fields, those
 * picked by `contentOf`.
 */
import {
  BILL_DRAFT, BILL_INVALID, BILL_REFUSED, BILL_VALID, BILL_WAITING, isPrice, type MaterialLine,
} from '../../src/production/records'
import {
  approvable, between, concerns, employee, matches, nameOf, newestFirst, now, ownNumber, page, post, refuse, refuseWithoutAccess,
  reply, search, textOf, type Body, type Call, type Company,
} from '../core'
import { categories, products } from '../masterdata'
import { billInForce, bills, partsOf, type Bill, type BillContent } from './records'
import { named, stepsOf } from './steps'

const MAY_KEEP = 'setting:wh:material'

const statusOf = ({ inactive }: BillContent) => (inactive ? BILL_INVALID : BILL_VALID)

function contentOf({ serviceId, responsibleId, detailList, procedureList, inactive }: BillContent): BillContent {
  // The deep copy keeps the bill and its `inForce` content apart. With shared lists, a change to a
  // line of one would also change the other.
  return structuredClone({ serviceId, responsibleId, detailList, procedureList, inactive })
}

export const approval = approvable('billOfMaterials', bills, {
  number: 'billNo', title: 'serviceName', creator: 'userId', statusField: 'billStatus',
  status: { waiting: BILL_WAITING, approved: BILL_VALID, rejected: BILL_REFUSED },
  approved(bill) {
    // `contentOf` leaves out the status, so it is derived separately from `inactive`. Approving a
    // bill marked inactive therefore makes it invalid, not valid.
    bill.inForce = { ...contentOf(bill), since: now() }
    bill.billStatus = statusOf(bill)
  },
  // Restore the content in force after a rejected change.
  rejected(bill) {
    // If a dosage of 2 is in force and a change to 3 is rejected, the bill shows 2 again with its
    // former status. A bill that was never approved has nothing to go back to and is left as it
    // is.
    if (bill.inForce) Object.assign(bill, contentOf(bill.inForce), { billStatus: statusOf(bill.inForce) })
  },
  readers: () => [MAY_KEEP],
})

function productOf(company: Company, serviceId: unknown) {
  const { serviceNo, serviceName, specification, serviceUnit, typeId } = products.get(company, serviceId)
  return { serviceNo, serviceName, specification, serviceUnit, typeName: categories.find(company, typeId)?.typeName ?? '' }
}

function save({ company, user, body }: Call, former?: Bill) {
  // An existing bill keeps its product: a `serviceId` in the body only counts for a new one.
  const product = products.find(company, former?.serviceId ?? body.serviceId) ?? refuse('请选择产品')
  const detailList = ((body.detailList ?? []) as Body[]).map(({ serviceId, dosage, detailRemark }) => {
    const material = products.find(company, serviceId) ?? refuse('请选择物料')
    // Compares the records themselves, so it relies on both lookups giving the same object for the
    // same product.
    if (material === product) refuse(`${product.serviceName}不能是自己的物料`)
    if (!isPrice(dosage)) refuse(`请检查“${material.serviceName}”的用量`)
    return { serviceId: material.serviceId, dosage: Number(dosage), detailRemark: textOf(detailRemark) }
  })
  // By now the product and each material have been checked, and the former bill is only touched
  // once all fields are built. `inactive` stores the wanted status, which takes effect on
  // approval.
  const fields = {
    serviceId: product.serviceId, serviceName: product.serviceName, detailList,
    procedureList: stepsOf(company, body.procedureList, () => ({})),
    responsibleId: employee(company, body.responsibleId)?.id ?? user.id,
    inactive: Number(body.billStatus) === BILL_INVALID, updateTime: now(),
  }
  if (former) return Object.assign(former, fields)
  // Only new bills get here, so a change never alters the number, the creator or the creation
  // time.
  const billNo = ownNumber(company, bills, 'billNo', { typed: body.billNo, prefix: 'QD', name: '清单编号' })
  return bills.add(company, { ...fields, billNo, billStatus: BILL_DRAFT, userId: user.id, createTime: now() })
}

function submit(call: Call, bill: Bill, info = call.body.workflowInfo) {
  // A draft may be empty, but a bill can only go to approval with at least one material or step.
  if (!bill.detailList.length && !bill.procedureList.length) refuse('请添加物料或工序')
  approval.submit(call, bill, info)
  return reply('提交成功！', bill.billId)
}

post('/api/whMaterialsAll/add', MAY_KEEP, (call) => submit(call, save(call)))

/** The stored bill to be changed. Refuses it unless its status is one of `states`. */
function openBill({ company, body }: Call, ...states: number[]) {
  const bill = bills.get(company, body.billId)
  return states.includes(bill.billStatus) ? bill : refuse('单据状态已变化，请刷新后再操作')
}

// Changes a bill that has been through approval. Its `inForce` content stays untouched until the
// change is approved.
post('/api/whMaterialsAll/update', MAY_KEEP, (call) => submit(call, save(call, openBill(call, BILL_VALID, BILL_INVALID))))

post('/api/whMaterialsAll/updateApply', MAY_KEEP, (call) => {
  const bill = openBill(call, BILL_DRAFT, BILL_WAITING, BILL_REFUSED)
  // The running approval is withdrawn before the content changes, and `submit` then starts a new
  // one for the new content.
  if (bill.billStatus === BILL_WAITING) approval.withdraw(call, bill)
  return submit(call, save(call, bill))
})

post('/api/whMaterialsAll/addMaterialsDraft', MAY_KEEP, (call) => {
  const bill = save(call, call.body.billId ? openBill(call, BILL_DRAFT) : undefined)
  approval.keep(call, bill, call.body.workflowInfo)
  return reply('保存成功', bill.billId)
})

post('/api/whMaterialsAll/updateApplyById', MAY_KEEP, (call) => submit(call, openBill(call, BILL_DRAFT), undefined))

post('/api/whMaterialsAll/delete', MAY_KEEP, ({ company, body }) => {
  const bill = bills.get(company, body.billId)
  if (bill.billStatus === BILL_WAITING) refuse('审批中的物料清单不能删除')
  bills.remove(company, bill)
  return reply('删除成功')
})

// Requires no permission: users without `MAY_KEEP` only see the bills that they approve.
post('/api/whMaterialsAll/list', (call) => {
  const { company, body, can } = call
  const rows = bills.of(company).filter(({ billId }) => can(MAY_KEEP) || concerns(call, billId)).map((bill) => {
    const { billId, billNo, billStatus, updateTime, detailList, procedureList } = bill
    // `goodNum` and `gxNum` below count lines, not quantities: two materials with dosages of 5 and
    // 10 give a `goodNum` of 2.
    const { verifierUserId, wfvtId } = approval.turn(call, bill)
    return {
      billId, billNo, billStatus, updateTime, serviceId: bill.serviceId, ...productOf(company, bill.serviceId),
      goodNum: detailList.length, gxNum: procedureList.length, verifierUserId, wfvtId,
    }
  })
  const found = search(rows, body.keyword, 'serviceName', 'billNo', 'serviceNo').filter((row) =>
    matches(body.billStatus, row.billStatus) && matches(body.serviceId, row.serviceId) &&
    between(row.goodNum, body.startGoodNum, body.endGoodNum) && between(row.gxNum, body.startGXNum, body.endGXNum))
  return page(newestFirst(found, 'updateTime'), body)
})

const NONE = 999

/**
 * By `serviceId`: the materials of a product. By `billId`: a bill. While a change of it waits for approval, returns the content
 * in force, unless `billStatus` asks for the change.
 */
post('/api/whMaterialsAll/one', (call) => {
  const { company, body } = call
  if (!body.billId) {
    const detailVOList = partsOf(company, body.serviceId)
    return detailVOList.length ? { serviceId: Number(body.serviceId), detailVOList } : refuse(NONE, '该产品没有物料清单')
  }
  const bill = bills.get(company, body.billId)
  refuseWithoutAccess(call, bill.billId)
  // On its first approval a bill has no content in force yet, so the waiting content is returned
  // instead.
  const inForce = bill.billStatus === BILL_WAITING && matches(body.billStatus, BILL_VALID) ? bill.inForce : undefined
  // Only the content can come from `inForce`. The number and the times are those of the bill in
  // both cases.
  const { serviceId, responsibleId, detailList, procedureList } = inForce ?? bill
  const { billId, billNo, createTime, updateTime } = bill
  // The last spread has to follow `approval.of`, so that its `billStatus` wins. For content in
  // force it also clears `verifierUser`, since the pending approval concerns the change and not
  // the content shown.
  return {
    billId, billNo, serviceId, responsibleId, createTime, updateTime, ...productOf(company, serviceId),
    responsibleName: nameOf(responsibleId), remark: '', attachments: [],
    detailVOList: detailList.map((line): MaterialLine => ({ ...line, ...productOf(company, line.serviceId) })),
    procedureList: procedureList.map(named(company)),
    ...approval.of(call, bill),
    ...(inForce ? { billStatus: statusOf(inForce), verifierUser: null } : { billStatus: bill.billStatus }),
  }
})

/** The default steps for a new order of a product. */
post('/api/whMaterialsAll/getProcedureList', ({ company, body }) =>
  (billInForce(company, body.serviceId)?.procedureList ?? []).map(named(company)))
