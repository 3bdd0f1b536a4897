import type { Source } from '@/components/list/pagedList'
import { pickFrom } from '@/components/pick/pick'
import type { PickItem } from '@/components/pick/PickRow.vue'
import type { Employee, PartnerRow } from '@/components/pick/records'
import { openCover } from '@/shell/covers'
import { call, pageOf, type PageList } from '@/shell/http'
import { lazy } from '@/shell/lazy'
import { orders, procedures } from './api'
import { IN_HOUSE, procedureKinds, type MaterialLine, type OrderProcedure, type ProcedureKind } from './records'

const JobBooking = lazy(() => import('./JobBooking.vue'))
const StepEditor = lazy(() => import('./StepEditor.vue'))
const MaterialEditor = lazy(() => import('./MaterialEditor.vue'))

export const pickProcedure = () =>
  pickFrom('选择工序', {
    source: procedures,
    size: 10,
    placeholder: '工序名称，工序编号',
    empty: '暂无数据\n请到“设置 - 工序管理”中添加',
    item: ({ proceName, proceType, principalName, deptName, imgUrl }) => ({
      title: proceName,
      picture: imgUrl ?? '',
      lines: [['工序类型', procedureKinds[proceType]], ['负责人', principalName], ['加工车间', deptName]],
    }),
  })

export const pickOrder = () =>
  pickFrom('选择生产加工单', {
    source: orders,
    size: 10,
    placeholder: '工单号',
    item: ({ processSummary, processNo, processTime, serviceNo, serviceName, specification, serviceUnit }) => ({
      title: processSummary,
      lines: [
        ['工单号', processNo],
        ['生产时间', processTime],
        ['产成品', [serviceNo, serviceName, specification || '无规格', serviceUnit || '无单位'].join('/')],
      ],
    }),
  })

export interface StepSettings {
  /** Default sequence number of a new step. */
  place: number
  /** For steps of a production order: shows the planned times, and hides the wage, which the procedure determines. */
  ofOrder?: boolean
  /** The order is in production: work may have been booked on the step. */
  changing?: boolean
}

/** Edits a copy of the step, or a new step. */
export const editStep = (step: Partial<OrderProcedure> | undefined, settings: StepSettings) =>
  openCover(StepEditor, { step, ...settings }, '工序')

export const editMaterial = (line?: MaterialLine) => openCover(MaterialEditor, { line }, '物料')

interface Partner extends PartnerRow {
  phone?: string
}

interface Person {
  id: number
  name: string
  item: PickItem
}

const asEmployee = ({ userId: id, realName: name, imgUrl, deptName, mobile }: Employee): Person => ({
  id, name, item: { title: name, person: { realName: name, imgUrl }, lines: [['部门', deptName], ['电话', mobile]] },
})
const asPartner = ({ relatedId: id, relatedName: name, phone }: Partner): Person => ({
  id, name, item: { title: name, lines: [['电话', phone]] },
})

/** The response contains a page of employees and a page of partners; only the page for `kind` is used. */
const people = (kind: ProcedureKind, pmanId: unknown): Source<Person> => async (query) => {
  const answer = await call<{ user?: PageList<Employee>; gs?: PageList<Partner> }>(
    '/api/work/getRelatedanduser', { ...query, pmanId }, { quiet: true },
  )
  const { rows, isLastPage } = pageOf<Employee & Partner>(kind === IN_HOUSE ? answer.data?.user : answer.data?.gs)
  return { ...answer, data: { list: rows.map(kind === IN_HOUSE ? asEmployee : asPartner), isLastPage: isLastPage ?? true } }
}

/** Picks who did the work on a step: an employee for in-house procedures, otherwise a partner. */
export const pickResponsible = (kind: ProcedureKind, pmanId: unknown) =>
  pickFrom('选择负责人', { source: people(kind, pmanId), size: 10, placeholder: '姓名', item: ({ item }) => item })

/** Opens a panel for booking work on a step of an order. */
export const bookWork = (item: OrderProcedure, processId: number) =>
  openCover(JobBooking, { item, processId }, '新建报工单')
