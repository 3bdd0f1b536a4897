import { defaultWarehouse } from '@/masterdata/api'
import { DATE_TIME, dateFormat, timeNow } from '@/shell/format'
import { listOf, recordOf as objectOf, type Envelope } from '@/shell/http'
import { can, sameId, stockOn } from '@/shell/session'
import { onHand, openLines, readDelivery, returnableLines } from './api'
import type { Direction } from './directions'
import { lineOf, recordOf, type Line } from './lines'
import { MONEY, PROJECT_STOCK, WAREHOUSE_STOCK, type Delivery, type DeliveryLine } from './records'

/** Fields that are always present, even in a new document. */
type Shown =
  | 'sellsOrderNo' | 'sellsOrderAmount' | 'relatedName' | 'projectId' | 'projectName' | 'whId' | 'whName' | 'oparateTime' | 'note'
  | 'rejectReason' | 'fjList' | 'selectCount'

export interface Draft extends Pick<Delivery, Shown>, Partial<Omit<Delivery, Shown | 'records'>> {
  records: Line[]
  /** Ids of the stored lines. Those that the user has removed are sent for deletion. */
  stored: number[]
}

/** Contract fields that a list passes to the editor. */
export type Contract =
  Pick<Draft, 'sellsOrderId' | 'sellsOrderNo' | 'sellsOrderAmount' | 'relatedName' | 'projectId' | 'projectName'>

/** The document to open: a new delivery of `contract`, a return of the delivery `source`, or the stored document `deliverId`. */
export interface Begin {
  contract?: Contract
  source?: number
  deliverId?: number
}

export const blankDraft = (): Draft => ({
  sellsOrderNo: '', sellsOrderAmount: null, relatedName: '', projectId: '', projectName: '', whId: '', whName: '',
  oparateTime: timeNow(), note: '', rejectReason: '', fjList: [], selectCount: WAREHOUSE_STOCK, records: [], stored: [],
})

/** Returns a function that loads the stock on hand: of the project or of the whole warehouse, depending on `selectCount`. */
export const stockFor = ({ whId, projectId, selectCount }: Draft) => (serviceIds: number[]) =>
  onHand(serviceIds, whId, selectCount === PROJECT_STOCK ? projectId : -1)

/** Lines of a new document, each with its full open quantity. Ids and figures of the source document are removed. */
export const proposed = (lines: unknown, returns = false) =>
  listOf<DeliveryLine>(lines).map((line) => lineOf({ ...line, recordId: undefined, recordUnit: 0, recordAmount: 0 }, returns))

async function proposedWarehouse() {
  const warehouse = stockOn() ? await defaultWarehouse() : undefined
  return warehouse && { whId: warehouse.id, whName: warehouse.name }
}

async function begin(contract?: Contract): Promise<Envelope<Draft | undefined>> {
  const [warehouse, lines] = await Promise.all([proposedWarehouse(), contract && openLines(contract.sellsOrderId)])
  if (lines && lines.status !== 200) return { ...lines, data: undefined }
  return { status: 200, message: '', data: { ...blankDraft(), ...warehouse, ...contract, records: proposed(lines?.data) } }
}

/** A return starts as a copy of its delivery, and refers to it by `referDeliverId`. Files are copied as new ones. */
function returnOf(source: Delivery, records: Line[]): Draft {
  const { deliverId: referDeliverId, fjList, ...rest } = source
  const files = (fjList ?? []).map(({ attachmentId: _stored, ...file }) => file)
  return { ...rest, referDeliverId, oparateTime: timeNow(), fjList: files, records, stored: [] }
}

type Opened = Promise<Envelope<Draft | undefined>>

export async function openDraft({ returns }: Direction, { contract, source, deliverId }: Begin): Opened {
  if (!source && !deliverId) return begin(contract)
  const answer = await readDelivery(source ?? deliverId)
  const delivery = answer.status === 200 ? objectOf<Delivery>(answer.data) : undefined
  if (!delivery) return { ...answer, data: undefined }
  const selectCount = delivery.selectCount || WAREHOUSE_STOCK
  if (source) {
    const lines = await returnableLines(delivery)
    if (lines.status !== 200) return { ...lines, data: undefined }
    const draft = returnOf({ ...delivery, selectCount }, proposed(lines.data, true))
    return { ...answer, data: { ...draft, ...(!draft.whId && (await proposedWarehouse())) } }
  }
  const records = delivery.records.map((line) => lineOf(line, returns))
  const stored = records.flatMap(({ id }) => id ?? [])
  return { ...answer, data: { ...delivery, selectCount, records, stored } }
}

/** Adds the stored attribute rows to lines that the user has not opened. */
type Whole = (lines: Line[]) => Line[]

export function draftOnWire({ records, stored, ...draft }: Draft, { returns }: Direction, whole: Whole) {
  const seesAmounts = can(MONEY)
  return {
    ...draft,
    oparateTime: dateFormat(draft.oparateTime, DATE_TIME),
    records: whole(records).map((line) => recordOf(line, returns, seesAmounts)),
    delList: stored.filter((id) => !records.some((line) => sameId(line.id, id))),
  }
}
