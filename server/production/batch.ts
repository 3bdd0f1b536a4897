import { OWN_WORK, SERIAL } from '../../src/production/records'
import { post, refuse, reply, type Body } from '../core'
import { contracts } from '../sales'
import { approval, save } from './orders'
import { billInForce } from './records'

/** Creates an order for each chosen line of a sales contract. They stay drafts, since users may have to choose the approvers. */
post('/api/sys/whManufactureAll/addBatch', 'wh:product:add', (call) => {
  const { company, body } = call
  const lines: Body[] = body.whManufactureAllList ?? []
  if (!lines.length) refuse('请选择产品')
  for (const { detailId, serviceId, serviceName, plannedQuantity } of lines) {
    const contract = contracts.of(company).find(({ devo }) => devo.some((line) => line.detailId === Number(detailId)))
    const procedureList = billInForce(company, serviceId)?.procedureList ?? []
    const order = save(call, {
      processingType: OWN_WORK, processSummary: contract?.sellsOrderAbstract ?? serviceName, projectId: body.projectId, serviceId,
      plannedQuantity, detailId, procedureList, executeType: procedureList[0]?.executeType ?? SERIAL,
    })
    approval.keep(call, order)
  }
  return reply('提交成功！')
})
