import { ensureRateList } from '@/masterdata/rates'
import { round, sum } from '@/components/decimal'
import { editedFile, editedIn } from '@/components/document/conflicts'
import type { Attachment } from '@/components/files/attachment'
import { listOf, recordOf, type Envelope } from '@/shell/http'
import { inTurns } from '@/shell/inTurns'
import type { onlyLatest } from '@/shell/latest'
import { flagOn } from '@/shell/session'
import type { PickerItem } from '@/shell/widgets/WheelPicker.vue'
import { asNew, storedAttributes } from '../attributes/attributes'
import { IN, OUT } from '../goods/records'
import { contractForm, readContract } from './api'
import { ownFields } from './fields'
import { fixedFields, proposed, stored } from './header'
import type { ContractDraft, ContractKind, Mode } from './kind'
import { shareOut, termFromWire, unsettled } from './plan'
import {
  editedLine, editedTerm, PICTURES, PURCHASES, RUNNING, TEXT, WAITING, type ContractForm, type DefinedField, type FormField, type
  LineField, type SellsOrder, type SellsOrderDetail,
} from './records'

/** What an editor has to know before anything can be typed. */
export interface Opened {
  /** The fields of the header, then those of a line, as the company has defined them. */
  fields: FormField[][]
  order?: SellsOrder
  /** Its lines are not the stored ones: the plan shares out their amount. */
  replaced?: boolean
  /** What a new contract proposes. */
  type?: PickerItem<number>
  rate?: PickerItem<number>
}

/** A line with its attributes, which a stored one has elsewhere; nothing when they could not be had. */
export async function withAttributes({ docType }: ContractKind, line: SellsOrderDetail, soId?: number | string) {
  const { serviceId, detailId, openAttri, attributeList } = line
  if (Number(openAttri) !== 1 || !detailId || attributeList) return line
  const purchased = docType === PURCHASES
  const stored = await storedAttributes({
    serviceId, detailId, inventoryId: purchased ? soId : undefined, direction: purchased ? IN : OUT,
  })
  return stored ? { ...line, attributeList: stored } : undefined
}

/** The same line for another contract: nothing in it points to a stored row. One whose attributes could not be had says so. */
async function copyOf(kind: ContractKind, line: SellsOrderDetail, soId?: number | string): Promise<SellsOrderDetail> {
  const whole = await withAttributes(kind, line, soId)
  const { detailId, sellsOrderId, newTag, attributeList, ...rest } = whole ?? line
  if (!whole) return { ...rest, attributesLost: true }
  return { ...rest, attributeList: attributeList && asNew(attributeList) }
}

const failure = (message: string) => ({ status: 0, message, data: undefined as never })

/** Purchase contracts come with their plan by its other name. */
const readStored = ({ docType, read }: ContractKind, soId: number | string) =>
  read ? read(soId) : readContract(soId, docType === PURCHASES ? { docType } : {})

/** The contract as it is stored now, for a form that is open already. Lines that the user has taken from elsewhere stay. */
export async function contractNow(
  kind: ContractKind, soId: number | string, opened: Opened,
): Promise<Envelope<Opened | undefined>> {
  const answer = await readStored(kind, soId)
  const order = recordOf<SellsOrder>(answer.data)
  const { devo, amount } = opened.order ?? {}
  return { ...answer, data: order && { ...opened, order: { ...order, ...(opened.replaced && { devo, amount }) } as SellsOrder } }
}

/** The form may write its marks as texts, and "0" is no yes. */
const fieldOf = (field: FormField) =>
  ({ ...field, required: Number(field.required), system: Number(field.system), type: Number(field.type) }) as FormField

export async function openContract(
  kind: ContractKind, mode: Mode, soId: number | string | undefined, latest: ReturnType<typeof onlyLatest>,
): Promise<Envelope<Opened>> {
  const begins = mode === 'new'
  const [form, contract, types, [rate]] = await Promise.all([
    contractForm(kind.docType),
    begins ? undefined : readStored(kind, soId ?? ''),
    begins ? kind.types() : undefined,
    begins ? ensureRateList() : [],
  ])
  const failed = [form, contract].find((answer) => answer && answer.status !== 200)
  if (failed) return failure(failed.message)
  const order = contract && recordOf<SellsOrder>(contract.data)
  // A link may name a contract of the other kind, which would lose what this form does not know.
  if (contract && (!order || (order.docType && order.docType !== kind.docType))) return failure('')
  const others = order && (await kind.replaceLines?.(order.sellsOrderId, latest))
  if (others) Object.assign(order, { devo: others, amount: sum(others.map(({ amount }) => amount)) })
  if (order && mode === 'copy') {
    order.devo = await inTurns(order.devo, (line) => copyOf(kind, line, soId))
  }
  const sections = listOf<ContractForm[number]>(form.data)
  const fields = sections.map((section) => listOf<FormField>(section.sysUserDefinedFormFields).map(fieldOf))
  if (!fields[0]?.length) return failure('合同表单尚未设置，请联系系统管理员')
  return { ...form, data: { fields, order, replaced: !!others, type: types?.[0], rate } }
}

/** The company's own fields of a stored contract. Those that its form has lost go on as plain texts. */
function ownOf(defined: FormField[], list: DefinedField[]): FormField[] {
  const own = list
    .filter(({ system }) => !Number(system))
    .map(({ name, key, value }) => ({ name, displayName: key, code: value, value }))
  const lost = own.filter(({ name }) => !defined.some((field) => field.name === name))
  const text = { placeholder: '', required: 0, system: 0, type: TEXT } as const
  // What was left empty stays so: a default is for new contracts.
  const kept = ownFields(defined, own).map((field) => ({ ...field, defaultValue: undefined }))
  return [...kept, ...lost.map((field) => ({ ...field, ...text }))]
}

/** Stored lines have their end date among their fields only. */
const endOf = ({ endTime, moreList }: SellsOrderDetail) =>
  endTime ?? (listOf<LineField>(moreList).find(({ name }) => name === 'endTime')?.code as string | undefined)

export function draftOf(kind: ContractKind, mode: Mode, { fields, order, replaced, type, rate }: Opened): ContractDraft {
  const [defined = [], ...ofLines] = fields
  const copy = mode === 'copy'
  const contents = order ? stored(order) : proposed(type, rate)
  if (copy) for (const name of kind.unique) delete contents[name]
  const wantsProject = !order || (Number(order.autoCreateProject) === 1 && !contents.project_id_sales?.[1])
  const locks = kind.locks[mode] ?? []
  const stays = ({ detailId, newTag }: SellsOrderDetail) =>
    (locks.includes('stored') && !!detailId) || (locks.includes('marked') && String(newTag) === '0') || undefined
  const devo = (order?.devo ?? []).map((line) => ({ ...line, endTime: endOf(line), isEdit: stays(line) }))
  const marked = order?.status === WAITING && devo.some(({ isEdit }) => isEdit)
  const isEdit = locks.includes('stored') || marked || undefined
  // A contract may have an amount of its own beside its lines: opening it must not change that.
  const withLines = !!devo.length && round(sum(devo.map(({ amount }) => amount))) === round(order?.amount)
  const plan = (order?.sevo ?? []).map((term) => ({ ...termFromWire(term), isEdit }))
  const terms = replaced ? shareOut(order!.amount, plan) : plan
  return {
    runs: !copy && order?.status === RUNNING,
    header: fixedFields(kind.fields, defined, contents),
    own: order ? ownOf(defined, order.definedList) : ownFields(defined),
    lineFields: ofLines.flat(),
    withLines,
    devo,
    withPlan: !!terms.length,
    sevo: copy ? terms.map(unsettled) : terms,
    autoCreateProject: flagOn('isAutoProject') && wantsProject ? 1 : 2,
    bz: (!copy && order?.bz) || '',
    fjList: (!copy && order?.fjList) || [],
  }
}

/** What fields hold: the id of what was chosen, or the text. The company's own fields are edited as texts only. */
const editedFields = (fields: FormField[]) => Object.fromEntries(fields.map(({ name, system, code, value, defaultValue }) =>
  [name, (system && value) || code || defaultValue]))
const editedParts = editedIn<ContractDraft>(['autoCreateProject', 'bz'], { sevo: editedTerm, fjList: editedFile })

const picturesOf = ({ moreList }: SellsOrderDetail) =>
  listOf<Attachment>(listOf<LineField>(moreList).find(({ name }) => name === PICTURES)?.code)

export const editedContract = ({ docType }: ContractKind) => (form: ContractDraft) => {
  const { amount, taxRate, ...header } = form.header
  return {
    ...editedParts(form),
    // With lines, both follow from them.
    ...editedFields([...Object.values(header), ...(form.withLines ? [] : [amount, taxRate]), ...form.own]),
    devo: form.devo.map((line) => ({
      ...editedLine[docType](line), [PICTURES]: picturesOf(line).map(editedFile),
      ...editedFields(ownFields(form.lineFields, listOf(line.moreList))),
    })),
  }
}

/** What the form holds until the company's definition is there. */
export const blankDraft = (kind: ContractKind) => draftOf(kind, 'new', { fields: [] })
