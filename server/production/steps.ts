import { BY_PIECE, BY_TIME, IN_HOUSE, isPrice, OUTSOURCED, PARALLEL, SERIAL } from '../../src/production/records'
import { employee, refuse, textOf, type Body, type Company } from '../core'
import { departments } from '../core/people'
import { partners, partyName } from '../masterdata'
import { procedures, type Step } from './records'

/** Converts a value to one of two codes. The first one is the default. */
export const eitherOf = (value: unknown, first: number, second: number) => (Number(value) === second ? second : first)

const idsOf = ({ responseIdList, principal }: Body): number[] =>
  (responseIdList ?? textOf(principal).split(',')).map(Number).filter(Boolean)

type Work = Omit<Step, 'proceId' | 'sequence' | 'executeType'>

/** Validates the fields that procedures and steps share, such as the responsible people and the wage. */
export function workOf(company: Company, body: Body): Work {
  const proceNo = textOf(body.proceNo) || refuse('请获取编号')
  const proceName = textOf(body.proceName) || refuse('请输入名称')
  const proceType = eitherOf(body.proceType, IN_HOUSE, OUTSOURCED)
  const known = (id: number) => (proceType === IN_HOUSE ? employee(company, id) : partners.find(company, id))
  const responseIdList = idsOf(body).filter(known)
  if (!responseIdList.length) refuse(`请为工序“${proceName}”选择负责人`)
  const [price, quantity] = [Number(body.price), Number(body.quantity || 0)]
  if (!isPrice(body.price)) refuse(`请检查工序“${proceName}”的单位工价`)
  if (!(quantity >= 0)) refuse(`请检查工序“${proceName}”的计划用时`)
  return {
    proceNo, proceName, proceType, principalType: proceType, responseIdList, price, quantity,
    deptId: departments.find(company, body.deptId)?.deptId,
    billingType: eitherOf(body.billingType, BY_PIECE, BY_TIME),
    remark: textOf(body.remark),
    imgUrl: textOf(body.imgUrl),
  }
}

/**
 * Converts rows to the steps of a bill or an order, sorted by sequence. `more` returns additional fields. The rows of bills lack
 * the drawing (`imgUrl`), which is taken from the procedure.
 */
export const stepsOf = <More extends object>(company: Company, rows: Body[] = [], more: (row: Body) => More): (Step & More)[] =>
  rows.map((row) => {
    const sequence = Number(row.sequence)
    if (!(Number.isInteger(sequence) && sequence > 0)) refuse('请检查执行顺序')
    const imgUrl = row.imgUrl ?? procedures.find(company, row.proceId)?.imgUrl
    const executeType = eitherOf(row.executeType, SERIAL, PARALLEL)
    return { ...workOf(company, { ...row, imgUrl }), proceId: Number(row.proceId), sequence, executeType, ...more(row) }
  }).sort((a, b) => a.sequence - b.sequence)

/** Adds the names of the responsible people and of the department to a procedure or step. */
export const named = (company: Company) => <Row extends Work>(row: Row) => ({
  ...row,
  principal: row.responseIdList.join(),
  principalName: row.responseIdList.map((id) => partyName(company, row.principalType, id)).join(),
  deptName: departments.find(company, row.deptId)?.deptName ?? '',
})
