/*
 * Converts stock transfers between the stored record, the form and the request body. The form
 * holds transferQuantity and transferAmount as quantity and amount, the names of GoodsLine; lineOf
 * renames them and transferBody writes them back under the stored names. The result of draftOf is
 * partial and can be laid over blankTransfer. A transferId in the draft marks a stored transfer,
 * whose lines are sent as they are, while other lines go through newLines.
 */
import { editedFile, editedIn } from '@/components/document/conflicts'
import type { Attachment } from '@/components/files/attachment'
import { newLines, totalAmount } from '@/kits/goods/lines'
import { editedGoods, type GoodsLine } from '@/kits/goods/settings'
import { DATE_TIME, dateFormat, timeNow } from '@/shell/format'
import { listOf } from '@/shell/http'
import { useSession } from '@/shell/session'
import type { StockTransfer, TransferLine, TransferStatus } from './records'

/** Basis for showing the stock on hand: the stock of the projects, or of the whole warehouses. */
const BY_PROJECT = 1
export const BY_WAREHOUSE = 2
/**
 * The texts are more than labels: transferBody sends the text of the chosen basis as selectCount.
 */
export const bases = [{ text: '仓库库存', value: BY_WAREHOUSE }, { text: '项目库存', value: BY_PROJECT }]

export interface DraftLine extends GoodsLine {
  transferId?: number
  transferPrice?: number
  inStock?: number
  outStock?: number
}

export interface TransferDraft {
  /** Missing for a new transfer. */
  transferId?: number
  status?: TransferStatus
  transferNo: string
  transferDate: string
  /**
   * An empty string means that no warehouse has been chosen yet.
   */
  transferInWh: number | ''
  transferInWhName: string
  transferOutWh: number | ''
  transferOutWhName: string
  inProjectId?: number
  inProjectName: string
  outProjectId?: number
  outProjectName: string
  transferUser: number
  operatorName: string
  basis: number
  remarks: string
  attachments: Attachment[]
  lines: DraftLine[]
}

export const editedTransfer = editedIn<TransferDraft>([
  'transferNo', 'transferDate', 'transferInWh', 'transferOutWh', 'inProjectId', 'outProjectId', 'transferUser', 'remarks',
], { lines: editedGoods, attachments: editedFile })

export function blankTransfer(): TransferDraft {
  const { id, realName = '' } = useSession().currentUser
  return {
    transferNo: '', transferDate: timeNow(), transferInWh: '', transferInWhName: '', transferOutWh: '',
    transferOutWhName: '', inProjectName: '', outProjectName: '', transferUser: id as number, operatorName: realName,
    basis: BY_WAREHOUSE, remarks: '', attachments: [], lines: [],
  }
}

const lineOf = (line: TransferLine): DraftLine => {
  const { transferQuantity: quantity, transferAmount: amount, ...rest } = line
  // A price that is missing, 0 or not a number gives way to transferPrice: a line with only a
  // transferPrice of 3.33 gets the price 3.33. The amount is taken over without calculating it
  // again.
  return { ...rest, quantity, price: Number(line.price) ? line.price : line.transferPrice, amount }
}

/** The form for changing a stored transfer or, without `changes`, for a new transfer with the same content. */
export function draftOf(stored: StockTransfer, changes: boolean): Partial<TransferDraft> {
  const lines = listOf<TransferLine>(stored.transferDetail).map(lineOf)
  // A stored transfer has no basis, so the form starts with the stock of the warehouses.
  const content = {
    transferInWh: stored.transferInWh, transferInWhName: stored.inWhName,
    transferOutWh: stored.transferOutWh, transferOutWhName: stored.outWhName,
    inProjectId: stored.inProjectId, inProjectName: stored.inProjectName,
    outProjectId: stored.outProjectId, outProjectName: stored.outProjectName,
    transferUser: stored.transferUser, operatorName: stored.transfer, basis: BY_WAREHOUSE, lines,
  }
  // A copy ends here, without the number, date, remarks and attachments of the old transfer.
  if (!changes) return content
  const { transferId, status, transferNo, transferDate, remarks, attachments } = stored
  return { ...content, transferId, status, transferNo, transferDate, remarks, attachments: attachments ?? [] }
}

/**
 * Without a project id the result is an empty object, even if a name is present.
 */
const project = (projectId: number | undefined, projectName: string) => (projectId ? { projectId, projectName } : {})

/** The request body. `lines` are the lines of the form, with the stored attribute rows added. */
export function transferBody({ lines: _lines, basis, ...draft }: TransferDraft, lines: DraftLine[]) {
  // The project names are taken out here because they are sent inside inProject and outProject.
  // The lines in the draft are ignored in favour of the second argument.
  const { inProjectName, outProjectName, ...document } = draft
  return {
    ...document,
    transferDate: dateFormat(draft.transferDate, DATE_TIME),
    inProject: project(draft.inProjectId, inProjectName),
    outProject: project(draft.outProjectId, outProjectName),
    selectCount: bases.find(({ value }) => value === basis)?.text,
    fjList: [],
    transferAmount: totalAmount(lines),
    transferDetails: (draft.transferId ? lines : newLines(lines)).map((line) => ({
      ...line,
      transferQuantity: line.quantity,
      transferAmount: line.amount,
    })),
  }
}
