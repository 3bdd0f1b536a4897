/*
 * Keeps projects and project groups in two tables, answers the lists from which clients choose
 * them, and checks new spending against a project's contracts. checkBudget reads booked totals and
 * ends the request through refuse; it simply returns when the amount is acceptable. The demo data
 * adds the groups before the projects, because projects store the ids of groups.
 */
import {
  booked, daysAgo, demoData, many, matches, nameOf, page, pick, post, refuse, search, table, withRole, type Company,
  type Kind,
} from './core'

export interface Project {
  projectId: number
  projectNo: string
  projectName: string
  groupId?: number
  /** Creator, person in charge and team. */
  userId: number
  responsibleId: number
  memberUser: number[]
  introduction: string
  /** 0 open, 1 finished, 3 waits for approval. */
  status: number
  /** 1 belongs to the system, 2 made by a user. */
  system: number
  createTime: string
}

export interface ProjectGroup {
  groupId: number
  groupCode: string
  groupName: string
  introduction: string
  userId: number
  /** 0 open, 1 finished. */
  status: number
  createTime: string
}

export const projects = table<Project>('projectId')
export const projectGroups = table<ProjectGroup>('groupId')

const FINISHED = 1

const OVER_BUDGET = 308

/**
 * A project may cost what its contracts bring in, less the profit that its budget expects. Beyond that somebody has to agree;
 * more than the contracts bring in is refused.
 */
export function checkBudget(company: Company, projectId: number | undefined, amount: number, agreed: boolean) {
  const total = (kind: Kind) => booked(company, kind, {}, { projectId })
  const income = projectId ? total('saleSigned') : 0
  // Without a project or without signed sales there is no limit to compare with, so any amount
  // passes.
  if (!income) return
  // With contracts of 100,000, an expected profit of 20,000 and expenses of 70,000, an amount of
  // 15,000 makes the cost 85,000. That is above 80,000, so it needs agreed. An amount of 35,000
  // makes 105,000 and is refused even with agreed.
  const cost = total('expense') + amount
  if (cost > income) refuse(OVER_BUDGET, '项目支出将超过合同金额，不能提交', { excessSubmit: 1 })
  // Here excessSubmit is 0 because the same request passes with agreed; the 1 above marks a limit
  // that agreed cannot lift.
  if (cost > income - total('budgeted') && !agreed) refuse(OVER_BUDGET, '项目支出将超过预算，是否继续提交？', { excessSubmit: 0 })
}

const listed = (company: Company) => (project: Project) => ({
  ...project,
  groupName: projectGroups.find(company, project.groupId)?.groupName ?? '',
  realName: nameOf(project.responsibleId),
  responsibleName: nameOf(project.responsibleId),
})

post('/api/sys/selectErProject', ({ company, body }) => {
  const rows = search(projects.of(company), body.keyword, 'projectNo', 'projectName').filter((project) =>
    matches(body.groupId, project.groupId) && !(body.excludeFinished && project.status === FINISHED))
  return page([...rows].reverse(), body, listed(company))
})

post('/api/sys/getAllProjectGroup', ({ company, body }) => {
  // With a groupId the answer is one bare group, not a page, and it lacks realName.
  if (body.groupId) return projectGroups.get(company, body.groupId)
  const rows = search(projectGroups.of(company), body.keyword, 'groupCode', 'groupName')
  return page(rows.filter((group) => matches(body.status, group.status)), body, (group) => ({
    ...group, realName: nameOf(group.userId),
  }))
})

const groupNames = ['华东智能工厂', '售后改造', '研发专项', '海外交付']
const places = ['苏州', '宁波', '无锡', '合肥', '嘉兴', '常州', '绍兴', '金华', '南通', '台州']
const works = ['装配线升级', '立体仓库', '视觉检测站', '涂装车间改造', '能耗监测', '备件供应']

demoData((company) => {
  const sellers = withRole(company, 'xsry')
  const boss = withRole(company, 'cjgly')[0]
  const groups = groupNames.map((groupName, i) => projectGroups.add(company, {
    groupCode: `FXM${String(i + 1).padStart(4, '0')}`,
    groupName,
    introduction: '',
    userId: boss.id,
    status: 0,
    createTime: daysAgo(380 - i * 20),
  }))
  // Project 0 stands for daily business: it belongs to the system, boss is in charge and it has no
  // team. The others get up to two, three or four sellers, and every fourth project has no group.
  many(46, (i) => projects.add(company, {
    projectNo: `XM${String(i + 1).padStart(4, '0')}`,
    projectName: i ? `${pick(places, i)}${pick(works, i + 3)}项目${i % 5 ? '' : '（二期，含控制系统联调与操作培训）'}` : '日常经营',
    groupId: i % 4 === 3 ? undefined : pick(groups, i).groupId,
    userId: boss.id,
    responsibleId: i ? pick(sellers, i).id : boss.id,
    memberUser: i ? sellers.slice(0, 2 + (i % 3)).map(({ id }) => id) : [],
    introduction: '',
    status: i % 11 === 10 ? FINISHED : 0,
    system: i ? 2 : 1,
    createTime: daysAgo(370 - i * 7),
  }))
})
