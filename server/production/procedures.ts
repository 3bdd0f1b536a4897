import { INVALID, VALID } from '../../src/production/records'
import { attachments, page, post, refuse, reply, search, type Body, type Who } from '../core'
import { procedures, type Procedure } from './records'
import { named, workOf } from './steps'

const MAY_KEEP = 'setting:wh:process'

// Requires no permission, since editors of bills and orders and the filters of job bookings use this list.
post('/api/sys/procedure/list', ({ company, body }) =>
  page([...search(procedures.of(company), body.keyword, 'proceName', 'proceNo')].reverse(), body, named(company)))

// The response has no `proceId`, since the client has sent it.
post('/api/sys/procedure/detail', ({ company, body }) =>
  ({ ...named(company)(procedures.get(company, body.proceId)), proceId: undefined }))

function save({ company, user }: Who, body: Body, former?: Procedure) {
  const fields = {
    ...workOf(company, body), status: Number(body.status) === INVALID ? INVALID : VALID,
    attachs: attachments(company, body.fjList, former?.attachs),
  }
  if (procedures.of(company).some((one) => one !== former && one.proceNo === fields.proceNo)) {
    refuse(`工序编号 ${fields.proceNo} 已被使用`)
  }
  return former ? Object.assign(former, fields) : procedures.add(company, { ...fields, userId: user.id })
}

post('/api/sys/procedure/procedure', MAY_KEEP, (call) => {
  const { company, body } = call
  const { proceId } = save(call, body, body.proceId ? procedures.get(company, body.proceId) : undefined)
  return reply('保存成功', proceId)
})

// Steps of bills and orders are copies, so they are kept.
post('/api/sys/procedure/delete', MAY_KEEP, ({ company, body }) => {
  procedures.remove(company, procedures.get(company, body.proceId))
  return reply('删除成功')
})
