/*
 * Fills a company with demo project groups and 46 projects, at fixed distances from today. The
 * groups come first, because the projects take their ids.
 */
import { BY_USER, FINISHED, OPEN, SYSTEM } from '../../src/projects/records'
import { daysAgo, demoData, many, pick, withRole } from '../core'
import { projectGroups, projects } from './records'

const groupNames = ['华东智能工厂', '售后改造', '研发专项', '海外交付']
const places = ['苏州', '宁波', '无锡', '合肥', '嘉兴', '常州', '绍兴', '金华', '南通', '台州']
/**
 * Ten places and six kinds of work first repeat a pair after 30, their least common multiple.
 * Project 1 combines 宁波 with 立体仓库; project 31 has 宁波 again, but the shift gives it 视觉检测站.
 */
const works = ['装配线升级', '立体仓库', '视觉检测站', '涂装车间改造', '能耗监测', '备件供应']

/** Combines a place and a kind of work. The combinations repeat after 30 projects, so the kind of work is then shifted by one. */
const nameOf = (i: number) => `${places[i % places.length]}${works[(i + Math.floor(i / 30)) % works.length]}项目`

demoData((company) => {
  const sellers = withRole(company, 'xsry')
  const boss = withRole(company, 'cjgly')[0]
  const groups = groupNames.map((groupName, i) => projectGroups.add(company, {
    groupCode: `FXM${String(i + 1).padStart(4, '0')}`,
    groupName,
    introduction: '',
    userId: boss.id,
    status: OPEN,
    createTime: daysAgo(380 - i * 20),
  }))
  // Project 0 is the system's own, without a team. Projects 10, 21, 32 and 43 are finished, and
  // every fourth one has no group.
  many(46, (i) => projects.add(company, {
    projectNo: `XM${String(i + 1).padStart(4, '0')}`,
    projectName: i ? `${nameOf(i)}${i % 5 ? '' : '（二期，含控制系统联调与操作培训）'}` : '日常经营',
    groupId: i % 4 === 3 ? undefined : pick(groups, i).groupId,
    userId: boss.id,
    responsibleId: i ? pick(sellers, i).id : boss.id,
    memberUser: i ? sellers.slice(0, 2 + (i % 3)).map(({ id }) => id) : [],
    introduction: '',
    status: i % 11 === 10 ? FINISHED : OPEN,
    system: i ? BY_USER : SYSTEM,
    createTime: daysAgo(370 - i * 7),
  }))
})
