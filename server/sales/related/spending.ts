/*
 * Records surcharges spent on a contract, keeps them within limits and lists them. A new record is
 * checked against the contract amount together with the sum from `unclaimed`, which reads the same
 * table, so the limits hold for the total and not for single records.
 */
import {
  attachments, cents, employee, nameOf, nextNumber, now, page, post, refuse, sum, table, type Attachment, type Company,
} from '../../core'
import { documentTypes, partners } from '../../masterdata'
import { contracts } from '../records'

/** What was spent on a contract and is still to be claimed in an expense report. */
interface SpendingRecord {
  recordId: number
  recordNo: string
  sellsOrderId: number
  projectId?: number
  expensesType: number
  amount: number
  expensesDate: string
  userId: number
  reciver: string
  content: string
  fjList: Attachment[]
  createTime: string
}

const records = table<SpendingRecord>('recordId')

const ofContract = (company: Company, id: unknown) =>
  records.of(company).filter(({ sellsOrderId }) => sellsOrderId === Number(id))

export const unclaimed = (company: Company, sellsOrderId: number) =>
  sum(ofContract(company, sellsOrderId), ({ amount }) => amount)

const PARTNER = 2
const OVER_BUDGET = 308
/** From this share of the contract on, surcharges have to be confirmed. */
const NOTABLE = 0.1

post('/api/es/addExpenditureRecord', ['er:er:add'], ({ company, user, body }) => {
  const contract = contracts.get(company, body.sellsOrderId)
  // Text that is not a number becomes 0 and is refused below, like a missing amount.
  const amount = cents(Number(body.amount) || 0)
  const type = documentTypes.find(company, body.expensesType) ?? refuse('请选择支出类型')
  if (amount <= 0) refuse('请填写支出金额')
  const all = unclaimed(company, contract.sellsOrderId) + amount
  // This limit cannot be confirmed away, so it comes before the one that can. With a contract of
  // 10000 and 800 already recorded, another 300 makes 1100: above 1000, so the user is asked and
  // `excessSubmit` lets it through. A total above 10000 is refused in any case.
  if (all > contract.amount) refuse(OVER_BUDGET, '附加费合计超过合同金额，不能提交', { excessSubmit: 1 })
  if (all > contract.amount * NOTABLE && !body.excessSubmit) {
    refuse(OVER_BUDGET, '附加费合计超过合同金额的10%，是否继续提交？', { excessSubmit: 0 })
  }
  // The receiver is a partner or an employee depending on `skrType`. If neither is found, the name
  // of the user who enters the record is used.
  const receiver = Number(body.skrType) === PARTNER
    ? partners.find(company, body.skrId)?.relatedName
    : employee(company, body.skrId)?.realName
  return records.add(company, {
    recordNo: nextNumber(company, 'ZCJL'), sellsOrderId: contract.sellsOrderId, projectId: Number(body.projectId) || undefined,
    expensesType: type.typeId, amount, expensesDate: String(body.expensesDate || now()), userId: user.id,
    reciver: receiver ?? user.realName, content: String(body.content ?? ''), fjList: attachments(company, body.fjList),
    createTime: now(),
  }).recordId
})

post('/api/es/listAdditionalRecord', ({ company, body }) =>
  page(ofContract(company, body.sellsOrderId).map((record) => ({
    ...record, typeName: documentTypes.find(company, record.expensesType)?.typeName, realName: nameOf(record.userId), zt: '未报销',
    erCategory: null, direction: null,
  })), body),
)
