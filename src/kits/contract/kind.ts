import type { Num } from '@/components/decimal'
import type { Attachment } from '@/components/files/attachment'
import type { ProductFilter } from '@/masterdata/pick'
import type { NamedProduct } from '@/masterdata/records'
import type { DocKindName } from '@/shell/docKinds'
import type { Envelope } from '@/shell/http'
import type { onlyLatest } from '@/shell/latest'
import type { RouteName } from '@/shell/routeTable'
import type { PickerItem } from '@/shell/widgets/WheelPicker.vue'
import type { KindRow } from './kindTable'
import type { ContractStatus, FormField, LineType, SellsOrder, SellsOrderDetail, SettlementCondition } from './records'

/** Why a contract is edited, by the route parameter `type`. */
export const modes = {
  xiugai: 'edit',
  /** Sent again while it waits for approval. */
  chehui: 'withdraw',
  copy: 'copy',
  biangeng: 'change',
  xufei: 'renew',
} as const

export type Mode = 'new' | (typeof modes)[keyof typeof modes]

export const LOCKED = '当前状态不能修改字段'

/** A product as its picker hands it over. */
export interface ProductChoice extends NamedProduct {
  price: number
  /** What it costs to buy, where that is known. */
  cost?: number
  taxRatio: number
  openAttri: number
}

export interface ContractDraft {
  /** It is in execution while it is changed. */
  runs: boolean
  /** The fields that every contract has, by name. */
  header: Record<string, FormField>
  own: FormField[]
  /** The fields that the company has given the lines. */
  lineFields: FormField[]
  /** The contract takes amount and tax rates from its lines. */
  withLines: boolean
  devo: SellsOrderDetail[]
  withPlan: boolean
  /** While they are edited, their shares are percentages. */
  sevo: SettlementCondition[]
  /** 1: the server makes a project for the contract. */
  autoCreateProject: 1 | 2
  bz: string
  fjList: Attachment[]
}

/** What sales and purchase contracts have of their own in the screens that they share. */
export interface ContractKind extends KindRow {
  docKind: DocKindName
  list: RouteName
  detail: RouteName
  /** Where a new contract is written, and where a stored one. */
  creator: RouteName
  editor: RouteName
  /** The operation that sums up what a list shows. */
  totals: string
  registration: Registration
  /** The fields that every contract has, in the order in which they travel. */
  fields: readonly string[]
  /** The same on the screen, without amount and tax rate, which stand after the company's own fields. */
  cells: (mode: Mode) => readonly string[]
  /** The fields that every line has, in the order in which they travel. */
  lineFields: readonly string[]
  plan: string
  /**
   * What stays as it is, besides fields of the header: `lines` and `plan` the parts as a whole, `agreed` the plan once there is
   * one, `stored` the lines and terms that were there before, `marked` those of them that the server has marked, `draft` that no
   * draft can be kept.
   */
  locks: Partial<Record<Mode, readonly string[]>>
  /** What a copy does not take over from the header. */
  unique: readonly string[]
  types: () => Promise<PickerItem<number>[] | undefined>
  /** The products that its lines can be made of. */
  products: ProductFilter
  /** Reads what the editor begins from, where that is not a contract of this kind. */
  read?: (soId: number | string) => Promise<Envelope<SellsOrder>>
  /** The lines that the user wants in place of the stored ones, if any. Whoever has left meanwhile is not asked. */
  replaceLines?: (soId: number, latest: ReturnType<typeof onlyLatest>) => Promise<SellsOrderDetail[] | undefined>
  /** How lines can come about. */
  lineTypes: PickerItem<LineType>[]
  /** How they do in this mode; without it the user says so. */
  lineType?: (mode: Mode) => LineType
  /** What a new line holds of its own besides the product, from the contract's header. */
  newLine: (header: ContractDraft['header']) => Partial<SellsOrderDetail>
  /** No line counts before the contract is signed. */
  linesFollowSigning?: boolean
  /** The status that a submission asks for. */
  submitted: (mode: Mode) => ContractStatus
  /** Further parts of what is sent. */
  body?: (form: ContractDraft, total: Num) => object
  /** A question before the contract is sent, if there is any. */
  question?: (form: ContractDraft) => string | undefined | false
}

/** The same for the older registration, in which each step is a screen of its own. */
interface Registration {
  header: RouteName
  line: RouteName
  terms: RouteName
  partners: RouteName
  products: RouteName
  /** How a line comes about unless the user says otherwise. */
  lineType: LineType
}
