/*
 * Converts projects and project groups between the server's format and their forms. The `empty`
 * functions supply the values of new records, and the `take` functions fill in missing lists and
 * derive `statusName`, the 是 or 否 that tells whether the record is finished.
 */
import { listOf } from '@/shell/http'
import { BY_USER, CHECKED, FINISHED, OPEN, type Project, type ProjectGroup } from './records'

export type ProjectForm = Partial<Project> & Pick<Project, 'memberName' | 'status' | 'statusName' | 'system'>

export const emptyProject = (): ProjectForm => ({
  projectNo: '', projectName: '', groupId: '', introduction: '', fjList: [], memberName: [], status: CHECKED, statusName: '否',
  system: String(BY_USER),
})

/** While a project awaits approval or is rejected, only `statusName` says whether it will be finished. */
export const takeProject = (project: Project): ProjectForm => ({
  ...project,
  memberName: listOf(project.memberName),
  fjList: listOf(project.fjList),
  statusName: project.status === FINISHED || (project.status !== OPEN && project.statusName === '是') ? '是' : '否',
})

/**
 * The ids are taken from `memberName`, the list kept in the form, and replace any `memberUser`
 * that came with the stored project.
 */
export const projectBody = (form: ProjectForm) => ({ ...form, memberUser: form.memberName.map(({ id }) => id) })

type GroupForm = Partial<ProjectGroup>

/** Common fields of both forms. */
export type CommonForm = Omit<GroupForm, 'groupId'> & Pick<Partial<Project>, 'projectNo' | 'projectName'>

export const emptyGroup = (): GroupForm => ({
  groupCode: '', groupName: '', introduction: '', fjList: [], status: OPEN, statusName: '否',
})

/**
 * `status` alone decides here, and a stored `statusName` is overwritten.
 */
export const takeGroup = (group: ProjectGroup): GroupForm => ({
  ...group, fjList: listOf(group.fjList), statusName: group.status === OPEN ? '否' : '是',
})
