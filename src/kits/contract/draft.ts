import { ensureRateList } from '@/masterdata/rates'
import { round, sum } from '@/components/decimal'
import { editedFile, editedIn } from '@/components/document/conflicts'
import type { Attachment } from '@/components/files/attachment'
import { listOf, recordOf, type Envelope } from '@/shell/http'
import type { onlyLatest } from '@/shell/latest'
import { mapLimited } from '@/shell/mapLimited'
import { flagOn } from '@/shell/session'
import type { PickerItem } from '@/shell/widgets/WheelPicker.vue'
import { asNew, storedAttributes } from '../attributes/attributes'
import { IN, OUT } from '../goods/records'
import { contractForm, readContract } from './api'
import { ownFields } from './fields'
import { fixedFields, proposed, stored } from './header'
import type { ContractDraft, ContractKind, Mode } from './kind'
import { copyTerm, shareOut, termFromWire } from './plan'
import {
  editedLine, editedTerm, PICTURES, PURCHASES, RUNNING, TEXT, type
  LineField, WAITING, type ContractForm, type DefinedField,
  type FormField, type SellsOrder, type SellsOrderDetail,
} from './records'

/** The data that the contract editor loads before it shows the form. */
export interface Opened {
  /** The sections of the contract form: first the fields of the header, then those of a contract line. */
  fields: FormField[][]
  order?: SellsOrder
  /** The user has replaced the stored lines, so that the payment plan must be recalculated. */
  replaced?: boolean
  /** The default contract type of a new contract. */
  type?: PickerItem<number>
  /** The default tax rate of a new contract. */
  rate?: PickerItem<number>
}

/** Adds the attributes to a stored line, since they are loaded separately. Returns undefined if that fails. */
export async function withAttributes({ docType }: ContractKind, line: SellsOrderDetail, soId?: number | string) {
  const { serviceId, detailId, openAttri, attributeList } = line
  if (Number(openAttri) !== 1 || !detailId || attributeList) return line
  const purchased = docType === PURCHASES
  const stored = await storedAttributes({
    serviceId, detailId, inventoryId: purchased ? soId : undefined, direction: purchased ? IN : OUT,
  })
  return stored ? { ...line, attributeList: stored } : undefined
}

/** Copies a line for another contract, without ids of stored rows. */
async function copyOf(kind: ContractKind, line: SellsOrderDetail, soId?: number | string): Promise<SellsOrderDetail> {
  const whole = await withAttributes(kind, line, soId)
  const { detailId, sellsOrderId, newTag, attributeList, ...rest } = whole ?? line
  if (!whole) return { ...rest, attributesLost: true }
  return { ...rest, attributeList: attributeList && asNew(attributeList) }
}

const failure = (message: string) => ({ status: 0, message, data: undefined as never })

/** With `docType`, the server returns the payment plan of a purchase contract as `ses`. */
const readStored = ({ docType, read }: ContractKind, soId: number | string) =>
  read ? read(soId) : readContract(soId, docType === PURCHASES ? { docType } : {})

/** Loads the stored contract again, to detect conflicts with the open form. Lines that the user has replaced are kept. */
export async function contractNow(
  kind: ContractKind, soId: number | string, opened: Opened,
): Promise<Envelope<Opened | undefined>> {
  const answer = await readStored(kind, soId)
  const order = recordOf<SellsOrder>(answer.data)
  const { devo, amount } = opened.order ?? {}
  return { ...answer, data: order && { ...opened, order: { ...order, ...(opened.replaced && { devo, amount }) } as SellsOrder } }
}

/** Converts flags to numbers: the server may send them as texts, and "0" would count as true. */
const fieldOf = (field: FormField) =>
  ({ ...field, required: Number(field.required), system: Number(field.system), type: Number(field.type) }) as FormField

export async function openContract(
  kind: ContractKind, mode: Mode, soId: number | string | undefined, latest: ReturnType<typeof onlyLatest>,
): Promise<Envelope<Opened>> {
  const isNew = mode === 'new'
  const [form, contract, types, [rate]] = await Promise.all([
    contractForm(kind.docType),
    isNew ? undefined : readStored(kind, soId ?? ''),
    isNew ? kind.types() : undefined,
    isNew ? ensureRateList() : [],
  ])
  const failed = [form, contract].find((answer) => answer && answer.status !== 200)
  if (failed) return failure(failed.message)
  const order = contract && recordOf<SellsOrder>(contract.data)
  // A link may open a contract of the other kind. Refuse it, since saving would lose the fields that this form lacks.
  if (contract && (!order || (order.docType && order.docType !== kind.docType))) return failure('')
  const newLines = order && (await kind.replaceLines?.(order.sellsOrderId, latest))
  if (newLines) Object.assign(order, { devo: newLines, amount: sum(newLines.map(({ amount }) => amount)) })
  if (order && mode === 'copy') {
    order.devo = await mapLimited(order.devo, (line) => copyOf(kind, line, soId))
  }
  const sections = listOf<ContractForm[number]>(form.data)
  const fields = sections.map((section) => listOf<FormField>(section.sysUserDefinedFormFields).map(fieldOf))
  if (!fields[0]?.length) return failure('合同表单尚未设置，请联系系统管理员')
  return { ...form, data: { fields, order, replaced: !!newLines, type: types?.[0], rate } }
}

/** The custom fields of a stored contract. Fields that have been removed from the contract form are kept as text fields. */
function ownOf(defined: FormField[], list: DefinedField[]): FormField[] {
  const own = list
    .filter(({ system }) => !Number(system))
    .map(({ name, key, value }) => ({ name, displayName: key, code: value, value }))
  const lost = own.filter(({ name }) => !defined.some((field) => field.name === name))
  const text = { placeholder: '', required: 0, system: 0, type: TEXT } as const
  // No defaults, so that empty fields of a stored contract stay empty.
  const kept = ownFields(defined, own).map((field) => ({ ...field, defaultValue: undefined }))
  return [...kept, ...lost.map((field) => ({ ...field, ...text }))]
}

/** Stored lines may have their end date in `moreList` only. */
const endOf = ({ endTime, moreList }: SellsOrderDetail) =>
  endTime ?? (listOf<LineField>(moreList).find(({ name }) => name === 'endTime')?.code as string | undefined)

export function draftOf(kind: ContractKind, mode: Mode, { fields, order, replaced, type, rate }: Opened): ContractDraft {
  const [defined = [], ...ofLines] = fields
  const copy = mode === 'copy'
  const contents = order ? stored(order) : proposed(type, rate)
  if (copy) for (const name of kind.unique) delete contents[name]
  const wantsProject = !order || (Number(order.autoCreateProject) === 1 && !contents.project_id_sales?.[1])
  const locks = kind.locks[mode] ?? []
  const isLocked = ({ detailId, newTag }: SellsOrderDetail) =>
    (locks.includes('stored') && !!detailId) || (locks.includes('marked') && String(newTag) === '0') || undefined
  const devo = (order?.devo ?? []).map((line) => ({ ...line, endTime: endOf(line), isEdit: isLocked(line) }))
  const marked = order?.status === WAITING && devo.some(({ isEdit }) => isEdit)
  const isEdit = locks.includes('stored') || marked || undefined
  // The stored amount may differ from the sum of the lines. Then keep it, so that opening the contract does not change it.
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
    sevo: copy ? terms.map(copyTerm) : terms,
    autoCreateProject: flagOn('isAutoProject') && wantsProject ? 1 : 2,
    bz: (!copy && order?.bz) || '',
    fjList: (!copy && order?.fjList) || [],
  }
}

/** The contents of fields by name: the id of the chosen record or, for typed and custom fields, the text. */
const editedFields = (fields: FormField[]) => Object.fromEntries(fields.map(({ name, system, code, value, defaultValue }) =>
  [name, (system && value) || code || defaultValue]))
const editedParts = editedIn<ContractDraft>(['autoCreateProject', 'bz'], { sevo: editedTerm, fjList: editedFile })

const picturesOf = ({ moreList }: SellsOrderDetail) =>
  listOf<Attachment>(listOf<LineField>(moreList).find(({ name }) => name === PICTURES)?.code)

export const editedContract = ({ docType }: ContractKind) => (form: ContractDraft) => {
  const { amount, taxRate, ...header } = form.header
  return {
    ...editedParts(form),
    // With lines, amount and tax rate are calculated from them.
    ...editedFields([...Object.values(header), ...(form.withLines ? [] : [amount, taxRate]), ...form.own]),
    devo: form.devo.map((line) => ({
      ...editedLine[docType](line), [PICTURES]: picturesOf(line).map(editedFile),
      ...editedFields(ownFields(form.lineFields, listOf(line.moreList))),
    })),
  }
}

/** The form while the contract and its field definitions are loading. */
export const blankDraft = (kind: ContractKind) => draftOf(kind, 'new', { fields: [] })
