/*
 * Serves the requests that list, read, save, group and delete projects. Creation and modification
 * both go through `save`, which checks the fields, writes the record and only then submits it for
 * approval. Until the approval ends, the outcome is kept in `finished` and `inUse`: the first
 * decides between FINISHED and OPEN, the second keeps an already open project selectable. Linking
 * a project to a group bypasses `save` and the approval.
 */
import { BY_USER, CHECKED, FINISHED, OPEN, REFUSED, SYSTEM, type ProjectRow } from '../../src/projects/records'
import {
  approvable, attachments, deletable, employee, matches, nameOf, ownNumber, now, page, post, refuse, refuseIfUsed, reply,
  sameId, search, textOf, type Body, type Call, type Company,
} from '../core'
import { budgetOf, projectGroups, projects, type Project } from './records'

const approval = approvable('project', projects, {
  number: 'projectNo', title: 'projectName', creator: 'userId', created: 'createTime',
  status: { waiting: CHECKED, approved: OPEN, rejected: REFUSED },
  // Clears `inUse` because from here on the status alone tells whether documents can choose the
  // project.
  approved: (project) => void Object.assign(project, { status: project.finished ? FINISHED : OPEN, inUse: false }),
})

const listed = (call: Call) => (project: Project) => {
  // Takes the two internal flags out of the reply; clients see their effect through the status
  // filter and `statusName`.
  const { finished: _finished, inUse: _inUse, ...fields } = project
  return {
    ...fields,
    groupName: projectGroups.find(call.company, project.groupId)?.groupName ?? '',
    realName: nameOf(project.responsibleId),
    responsibleName: nameOf(project.responsibleId),
    ...approval.turn(call, project),
  }
}

post('/api/sys/selectErProject', (call) => {
  const { company, body } = call
  // A request for OPEN projects also finds those in approval or rejected that were open before. A
  // CHECKED project with `inUse` set is listed under OPEN as well as under CHECKED.
  const open = (project: Project) => project.status === OPEN || !!project.inUse
  const rows = search(projects.of(company), body.keyword, 'projectNo', 'projectName').filter((project) =>
    matches(body.groupId, project.groupId) &&
    (matches(body.status, project.status) || (sameId(body.status, OPEN) && open(project))) &&
    !(body.excludeFinished && project.status === FINISHED) &&
    !(body.unBudgetRelated && budgetOf(company, project.projectId)))
  return page([...rows].reverse(), body, listed(call))
})

post('/api/sys/getProject', (call): Omit<ProjectRow, 'system'> => {
  const project = projects.get(call.company, call.body.projectId)
  const { status, finished, memberUser, fjList = [] } = project
  // `statusName` mirrors the rule in `save`: a CHECKED project with `finished` set gives 是, an
  // OPEN one gives 否.
  return {
    ...listed(call)(project),
    ...approval.of(call, project),
    fjList,
    userName: nameOf(project.userId),
    memberName: memberUser.map((id) => ({ id, name: nameOf(id) })),
    statusName: status === FINISHED || (status !== OPEN && finished) ? '是' : '否',
  }
})

const numberOf = (company: Company, typed: unknown, former?: Project) =>
  ownNumber(company, projects, 'projectNo', { typed, former, prefix: 'XM', name: '项目编号' })

/**
 * An empty id gives undefined, which removes an existing link when it is assigned.
 */
const groupOf = (company: Company, groupId: unknown) =>
  (groupId ? projectGroups.get(company, groupId).groupId : undefined)

/** Saves a project and submits it for approval. */
function save(call: Call, body: Body, former?: Project) {
  const { company, user } = call
  const ids: unknown[] = body.memberUser ?? []
  // Converted because the comparisons below are strict. A missing status becomes NaN, so
  // `statusName` decides.
  const status = Number(body.status)
  // `inUse` reads the former status, so it must be computed before the submission. It also carries
  // over: an open project that is changed, rejected and changed again stays selectable.
  const fields = {
    projectNo: numberOf(company, textOf(body.projectNo), former),
    projectName: textOf(body.projectName) || refuse('请填写项目名称'),
    groupId: groupOf(company, body.groupId),
    responsibleId: employee(company, body.responsibleId)?.id,
    memberUser: ids.filter((id) => employee(company, id)).map(Number),
    introduction: textOf(body.introduction),
    fjList: attachments(company, body.fjList, former?.fjList),
    // While a project is in approval or rejected, only `statusName` (是 or 否) says whether it is to be finished.
    finished: status === FINISHED || (status !== OPEN && body.statusName === '是'),
    inUse: !!former && (former.status === OPEN || !!former.inUse),
  }
  const project = former ? Object.assign(former, fields) : projects.add(company, {
    ...fields, userId: user.id, status: CHECKED, system: BY_USER, createTime: now(),
  })
  approval.submit(call, project, body.workflowInfo)
  return project.projectId
}

const [ADD, MODIFY] = ['setting:fin:pro:add', 'setting:fin:pro:modify'] as const

post('/api/sys/project', [ADD, MODIFY], (call) => reply('提交成功！', save(call, call.body)))

post('/api/sys/updateProject', MODIFY, (call) => {
  const { company, body } = call
  const project = projects.get(company, body.projectId)
  // A request with only these two fields links the project to a group, which needs no approval.
  if (Object.keys(body).every((key) => ['projectId', 'groupId'].includes(key))) {
    // A body with only `projectId` also gets here and clears the group.
    project.groupId = groupOf(company, body.groupId)
    return reply('关联成功')
  }
  // Stands after the group branch, so a project in approval can still be linked.
  if (project.status === CHECKED) refuse('项目正在审批中，不能修改')
  return reply('提交成功！', save(call, body, project))
})

deletable('sys_project', MODIFY, ({ company }, id) => {
  const project = projects.get(company, id)
  if (project.system === SYSTEM) refuse('系统项目不能删除！')
  if (project.status === CHECKED) refuse('项目正在审批中，不能删除')
  refuseIfUsed(company, project, project.projectId)
  projects.remove(company, project)
})
