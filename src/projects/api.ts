import { confirmAndSend } from '@/components/document/send'
import { pages, type Source } from '@/components/list/pagedList'
import { call } from '@/shell/http'
import type { Project, ProjectGroup, ProjectRow } from './records'

const quiet = { quiet: true }

/** An empty keyword is left out. */
const searched = <Row>(source: Source<Row>): Source<Row> => ({ keyword, ...query }) =>
  source({ ...query, ...(!!keyword && { keyword }) })

export const projectRows = searched(pages<ProjectRow>('/api/sys/selectErProject'))
export const groupRows = searched(pages<ProjectGroup>('/api/sys/getAllProjectGroup'))
export const readProject = (projectId: unknown) => call<Project>('/api/sys/getProject', { projectId }, quiet)
export const readGroup = (groupId: unknown) => call<ProjectGroup>('/api/sys/getAllProjectGroup', { groupId }, quiet)
export const deleteGroup = (groupId: number) =>
  confirmAndSend('是否删除此项目组？', '/api/sys/deleteProjectGroup', { groupId }, '删除成功！')
