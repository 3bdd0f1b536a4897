import { openCover } from '@/shell/covers'
import { pickFrom } from '@/components/pick/pick'
import { late } from '@/shell/late'
import { orders, procedures } from './api'
import { procedureKinds, type MaterialLine, type OrderProcedure } from './records'

const StepEditor = late(() => import('./StepEditor.vue'))
const MaterialEditor = late(() => import('./MaterialEditor.vue'))

export const pickProcedure = () =>
  pickFrom('选择工序', {
    source: procedures,
    placeholder: '工序名称，工序编号',
    item: ({ proceName, proceType, principalName, deptName, imgUrl }) => ({
      title: proceName,
      picture: imgUrl,
      lines: [['工序类型', procedureKinds[proceType]], ['负责人', principalName], ['加工车间', deptName]],
    }),
  })

export const pickOrder = () =>
  pickFrom('选择生产加工单', {
    source: orders,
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
  /** Its place in the order of work, unless it has one. */
  place: number
  /** It belongs to a production order: with the times that are planned, while its wage is that of the procedure. */
  ofOrder?: boolean
  /** The order is in production: work may have been booked on it. */
  changing?: boolean
}

/** Edits a copy of a step, or a new one. */
export const editStep = (step: Partial<OrderProcedure> | undefined, settings: StepSettings) =>
  openCover(StepEditor, { step, ...settings }, '工序')

export const editMaterial = (line?: MaterialLine) => openCover(MaterialEditor, { line }, '物料')
