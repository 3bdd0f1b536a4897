import { cut, difference, sum, type Num } from '@/components/decimal'
import { editedFile, editedIn } from '@/components/document/conflicts'
import type { Attachment } from '@/components/files/attachment'
import { readLots } from '@/kits/attributes/attributes'
import type { AttributeRecord } from '@/kits/attributes/records'
import { divide } from '@/kits/goods/lines'
import { onBothSides } from '@/kits/goods/onHand'
import type { Direction } from '@/kits/goods/records'
import { editedGoods, type GoodsLine } from '@/kits/goods/settings'
import { DATE_TIME, dateFormat } from '@/shell/format'
import { askQuietly, listOf, recordOf, showError, type Envelope } from '@/shell/http'
import { mapLimited } from '@/shell/mapLimited'
import { toast } from '@/shell/notice'
import { sameId, useSession } from '@/shell/session'
import { lockedGoods, readCheck } from './checks'
import type { StockCheck, StockCheckLine } from './records'

/** `quantity` is the counted quantity, which is empty until the product has been counted. */
export interface CountLine extends GoodsLine {
  inventoryId?: number
  direction?: Direction
  /** Stock on hand in the system. */
  booked: number
  checkProfitNum: number
  checkLossNum: number
  /** The lots in stock when the user began to count the product. */
  lots?: AttributeRecord[]
}

/** Fields that are always present, even in a new count. */
type Held = 'checkNo' | 'inventoryCheckTime' | 'whName' | 'userId' | 'memo'

export interface CheckDraft extends Pick<StockCheck, Held>, Partial<Omit<StockCheck, Held | 'whId'>> {
  whId: number | ''
  operatorName: string
  fjList: Attachment[]
  lines: CountLine[]
}

// A count of 0 differs from no count.
const editedLine = (line: CountLine) => ({ ...editedGoods(line), counted: isCounted(line) })
const editedParts = editedIn<CheckDraft>(['checkNo', 'whId', 'userId', 'memo'], { lines: editedLine, fjList: editedFile })
export const editedCheck = (form: CheckDraft) => ({ ...editedParts(form), time: dateFormat(form.inventoryCheckTime, DATE_TIME) })

const now = () => new Date().toISOString()

export function blankCheck(): CheckDraft {
  const { id, realName = '' } = useSession().currentUser
  return {
    checkNo: '', inventoryCheckTime: now(), whId: '', whName: '', userId: id as number, operatorName: realName, memo: '',
    fjList: [], lines: [],
  }
}

export const isCounted = ({ quantity }: { quantity?: Num }) => quantity !== undefined && quantity !== null && quantity !== ''

const uncounted = { quantity: undefined, attributeList: undefined, lots: undefined, checkProfitNum: 0, checkLossNum: 0 }

/** Updates the surplus and the shortage of a line. The shortage is negative. */
export function compare(line: CountLine) {
  const counted = isCounted(line)
  if (counted) line.quantity = cut(line.quantity, 6)
  const found = counted ? difference(line.quantity, line.booked) : 0
  line.checkProfitNum = Math.max(found, 0)
  line.checkLossNum = Math.min(found, 0)
}

const lineOf = ({ quantity: booked, checkNum: quantity, ...line }: StockCheckLine): CountLine =>
  ({ ...line, booked, quantity, checkProfitNum: line.checkProfitNum || 0, checkLossNum: line.checkLossNum || 0 })

/** Loads the lines for counting a warehouse, one for each locked product. Shows an error and returns undefined if that fails. */
export async function linesToCount(whId: number) {
  const answer = await lockedGoods(whId)
  if (answer.status !== 200) return void showError(answer)
  return listOf<StockCheckLine>(answer.data).map(lineOf)
}

const isOf = ({ serviceId }: CountLine) => (line: CountLine) => sameId(line.serviceId, serviceId)

/** Returns the lines whose products are out of stock. Products in stock that are no longer locked are rejected by the server. */
async function goneFrom(whId: number, lines: CountLine[]) {
  if (!lines.length) return []
  const places = { inWh: whId, outWh: whId, inProject: '-1', outProject: '-1' }
  const stock = await onBothSides(lines.map(({ serviceId }) => serviceId), places)
  return stock && lines.filter(({ serviceId }) => !stock.get(Number(serviceId))?.outStock)
}

const textOf = (lots: AttributeRecord[] = []) => lots.map(({ code, quantity }) => `${code}:${quantity}`).sort().join()

/** True if the count has more of some lots and less of others than the stock. */
function swaps({ attributeList }: CountLine, lots: AttributeRecord[]) {
  const counted = attributeList ?? []
  const quantityOf = (rows: AttributeRecord[], lot: string) =>
    sum(rows.filter(({ code }) => code === lot).map(({ quantity }) => quantity))
  const more = [...counted, ...lots].map(({ code }) => difference(quantityOf(counted, code), quantityOf(lots, code)))
  return more.some((quantity) => quantity > 0) && more.some((quantity) => quantity < 0)
}

/**
 * Compares a count with the current stock of the warehouse. Lines whose stock or lots have changed are emptied, so that the user
 * counts them again. For stored lines, the lots at the beginning of the count are unknown: if the count has more of some lots and
 * less of others than the stock, the line is also returned in `swapped`, for the user to confirm. Shows an error and returns
 * undefined if the stock cannot be loaded.
 */
export async function countAgain(lines: CountLine[], whId: number) {
  const found = await linesToCount(whId)
  const gone = found && (await goneFrom(whId, lines.filter((line) => line.booked && !found.some(isOf(line)))))
  if (!gone) return undefined
  const answers = await mapLimited(lines, async ({ lots, attributeList, serviceId }) =>
    (lots || attributeList?.length ? readLots({ serviceId, whId }) : undefined))
  const failed = answers.find((answer) => answer && answer.status !== 200)
  if (failed) return void showError(failed)
  const again = lines.map((line, at) => {
    const { id, inventoryId, direction } = line
    if (gone.includes(line)) return { ...line, ...uncounted, booked: 0 }
    const now = found.find(isOf(line))
    const moved = line.lots && textOf(line.lots) !== textOf(answers[at]?.data)
    return now && (now.booked !== line.booked || moved) ? { ...now, id, inventoryId, direction } : line
  })
  return {
    found,
    lines: again,
    added: found.filter((line) => !lines.some(isOf(line))),
    swapped: lines.filter((line, at) => again[at] === line && !line.lots && answers[at] && swaps(line, answers[at].data)),
  }
}

/** Shows a message if the warehouse has no locked products, since only those can be counted. */
export function tellUnlocked(whName: string, lines: CountLine[]) {
  if (!lines.length) toast(`${whName}没有锁定的产品，请先锁定`)
}

/** Loads a stored count for changing or, with `copies`, starts a new count of the same warehouse. */
export async function openCheck(id: unknown, copies: boolean): Promise<Envelope<Partial<CheckDraft> | undefined>> {
  const answer = await readCheck(id)
  const check = answer.status === 200 ? recordOf<StockCheck>(answer.data) : undefined
  if (!check) return { ...answer, data: undefined }
  const { whId, whName, userId, operator: operatorName, attachments, ccList } = check
  if (!copies) {
    const lines = listOf<StockCheckLine>(check.inventoryCheckDetails).filter((line) => !line.delete).map(lineOf)
    return { ...answer, data: { ...check, operatorName, fjList: attachments ?? [], lines } }
  }
  const [locked, checkNo] = await Promise.all([
    lockedGoods(whId), askQuietly<string>('/api/public/getAutoCode', { autoCode: 'PD' }),
  ])
  if (locked.status !== 200) return { ...locked, data: undefined }
  const lines = listOf<StockCheckLine>(locked.data).map(lineOf)
  tellUnlocked(whName, lines)
  return { ...answer, data: { whId, whName, userId, operatorName, ccList, checkNo: checkNo ?? '', lines } }
}

/** Starts the count of a product with attributes: fills in the lots in stock, for the user to correct. */
export async function beginCount(line: CountLine, whId: number) {
  const begun = { ...line }
  const answer = await readLots({ serviceId: line.serviceId, whId })
  if (answer.status !== 200) {
    showError(answer)
    return begun
  }
  begun.lots = answer.data
  divide(begun, answer.data)
  compare(begun)
  return begun
}

/** The request body. `lines` are the lines of the form, with the stored attribute rows added. */
export function checkBody({ lines: _lines, ...draft }: CheckDraft, lines: CountLine[], submit: boolean) {
  const removed = listOf<StockCheckLine>(draft.inventoryCheckDetails).filter((line) => line.delete)
  const counted = lines.map(({ booked: quantity, quantity: checkNum, amount: _amount, lots: _lots, ...line }) =>
    ({ ...line, quantity, checkNum }))
  return { ...draft, status: submit ? '1' : '0', inventoryCheckDetails: [...counted, ...removed] }
}
