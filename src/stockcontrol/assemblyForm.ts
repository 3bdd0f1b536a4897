/*
 * Turns assembly orders into editable drafts and drafts back into request bodies. The values from
 * draftOf can be laid over those of blankAssembly, so that whatever a copy leaves out keeps its
 * blank value. While a line is in the form, its totalPrice is held as amount; linesOf renames it
 * and assemblyBody renames it back. Whether the draft has a processId decides if its lines are
 * sent as stored lines or as new ones.
 */
import { editedFile, editedIn } from '@/components/document/conflicts'
import { newLines } from '@/kits/goods/lines'
import { IN, OUT, type Direction } from '@/kits/goods/records'
import type { GoodsLine } from '@/kits/goods/settings'
import { DATE_TIME, dateFormat } from '@/shell/format'
import { listOf } from '@/shell/http'
import { useSession } from '@/shell/session'
import { ASSEMBLY_DRAFT, type AssemblyLine, type AssemblyOrder } from './records'

export interface PartLine extends GoodsLine {
  /** Request fields for the attribute rows of a stored line. */
  inventoryId?: number
  direction?: Direction
}

/** Fields that are always present, even in a new order. */
type Held =
  | 'processNo' | 'processTime' | 'processSummary' | 'inWarehouseName' | 'inProjectName' | 'outWarehouseName'
  | 'outProjectName' | 'assemblerId' | 'remarks' | 'attachments'

export interface AssemblyDraft
  extends Pick<AssemblyOrder, Held>, Partial<Omit<AssemblyOrder, Held | 'inWhId' | 'outWhId' | 'inService' | 'outService'>> {
  /**
   * An empty string means that no warehouse has been chosen yet.
   */
  inWhId: number | ''
  outWhId: number | ''
  operatorName: string
  inService: PartLine[]
  outService: PartLine[]
}

const editedPart = editedIn<PartLine>(['serviceId', 'quantity', 'price'], {}, 'id')

export const editedAssembly = editedIn<AssemblyDraft>([
  'processNo', 'processTime', 'processSummary', 'inWhId', 'projectId', 'outWhId', 'outProjectId', 'assemblerId', 'remarks',
], { inService: editedPart, outService: editedPart, attachments: editedFile })

export function blankAssembly(): AssemblyDraft {
  const { id, realName = '' } = useSession().currentUser
  return {
    processNo: '', processTime: '', processSummary: '', inWhId: '', inWarehouseName: '', inProjectName: '', outWhId: '',
    outWarehouseName: '', outProjectName: '', assemblerId: id as number, operatorName: realName, remarks: '', attachments: [],
    inService: [], outService: [],
  }
}

/**
 * Takes processId off each line and puts it back only when the order itself is changed, so that
 * copied lines do not point to the old order. Spreading false adds nothing.
 */
const linesOf = (lines: AssemblyLine[], direction: Direction, inventoryId: number, copies: boolean) =>
  listOf<AssemblyLine>(lines).map(({ totalPrice: amount, processId, ...line }): PartLine =>
    ({ ...line, ...(!copies && { processId }), amount, direction, inventoryId }))

/** The form for changing a stored order or, with `copies`, for a new order with the same content. */
export function draftOf(order: AssemblyOrder, copies: boolean): Partial<AssemblyDraft> {
  const { processId, inInventoryId, outInventoryId, realName: operatorName } = order
  // Without a stock-in document, the id of the order is used: order 7 with no inInventoryId gives
  // its lines inventoryId 7.
  const inService = linesOf(order.inService, IN, inInventoryId || processId, copies)
  const outService = linesOf(order.outService, OUT, outInventoryId || processId, copies)
  if (!copies) return { ...order, operatorName, inService, outService }
  // Fields are listed one by one, so the number, status, attachments and expenses of the old order
  // do not reach the copy.
  const { processTime, processSummary, inWhId, inWarehouseName, projectId, inProjectName, outWhId, outWarehouseName } = order
  const { outProjectId, outProjectName, assemblerId, remarks } = order
  return {
    processTime, processSummary, inWhId, inWarehouseName, projectId, inProjectName, outWhId, outWarehouseName, outProjectId,
    outProjectName, assemblerId, operatorName, remarks, inService, outService,
  }
}

const SUBMIT = 1

/** The request body. `whole` adds the stored attribute rows. The server expects the lines under two names each. */
export function assemblyBody(draft: AssemblyDraft, whole: (lines: PartLine[]) => PartLine[], copies: boolean, submit: boolean) {
  // The lines must pass through whole before inventoryId is dropped, because it is a request field
  // for the stored attribute rows.
  const [inService, outService] = [draft.inService, draft.outService].map((lines) =>
    (draft.processId ? whole(lines) : newLines(whole(lines))).map(({ amount: totalPrice, inventoryId: _found, ...line }) =>
      ({ ...line, totalPrice })))
  // Entries after the draft override it: an empty processTime becomes the current time.
  return {
    ...draft,
    ...(copies && { processId: '' }),
    processTime: dateFormat(draft.processTime || new Date(), DATE_TIME),
    status: submit ? SUBMIT : ASSEMBLY_DRAFT,
    inService, outService, inWhList: inService, outWhList: outService,
  }
}
