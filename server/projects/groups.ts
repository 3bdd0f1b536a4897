/*
 * Lists, saves and deletes project groups. Saving uses one path for new and existing groups: the
 * fields are checked first and then either assigned to the stored group or added as a new one.
 * Deletion is refused while a group is in use.
 */
import { FINISHED, OPEN } from '../../src/projects/records'
import {
  attachments, matches, nameOf, ownNumber, now, page, post, refuse, refuseIfUsed, reply, search, textOf,
} from '../core'
import { projectGroups } from './records'

post('/api/sys/getAllProjectGroup', ({ company, body }) => {
  if (body.groupId) {
    const group = projectGroups.get(company, body.groupId)
    return { ...group, fjList: group.fjList ?? [] }
  }
  const rows = search(projectGroups.of(company), body.keyword, 'groupCode', 'groupName')
  return page(rows.filter((group) => matches(body.status, group.status)).reverse(), body, (group) => ({
    ...group, realName: nameOf(group.userId),
  }))
})

post('/api/sys/createOrUpdateProjectGroup', ['setting:fin:pro:add', 'setting:fin:pro:modify'], ({ company, user, body, can }) => {
  const former = body.groupId ? projectGroups.get(company, body.groupId) : undefined
  // Either of the two permissions opens this handler, but changing an existing group takes the
  // second one. Without this check, the right to add would also allow changes.
  if (former && !can('setting:fin:pro:modify')) refuse('您无此权限')
  const groupCode = ownNumber(company, projectGroups, 'groupCode', {
    typed: body.groupCode, former, prefix: 'FXM', name: '项目组编号',
  })
  const fields = {
    groupCode,
    groupName: textOf(body.groupName) || refuse('请填写项目组名称'),
    introduction: textOf(body.introduction),
    fjList: attachments(company, body.fjList, former?.fjList),
    status: Number(body.status) === FINISHED ? FINISHED : OPEN,
  }
  // userId and createTime are set for new groups only, so an edit keeps the creator and the time.
  const { groupId } = former
    ? Object.assign(former, fields)
    : projectGroups.add(company, { ...fields, userId: user.id, createTime: now() })
  return reply('提交成功！', groupId)
})

post('/api/sys/deleteProjectGroup', 'setting:fin:progroup:modify', ({ company, body }) => {
  const group = projectGroups.get(company, body.groupId)
  // Projects refer to their group by id, so this must come before remove; otherwise they would
  // point to a group that is gone.
  refuseIfUsed(company, group, group.groupId)
  projectGroups.remove(company, group)
  return reply('删除成功！')
})
