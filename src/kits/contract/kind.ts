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

/** The modes of the contract editor, by the route parameter `type`. */
export const modes = {
  xiugai: 'edit',
  /** Edits a contract that waits for approval and submits it again. */
  chehui: 'withdraw',
  copy: 'copy',
  biangeng: 'change',
  xufei: 'renew',
} as const

export type Mode = 'new' | (typeof modes)[keyof typeof modes]

export const LOCKED = '当前状态不能修改字段'

/** A product as returned by the product picker. */
export interface ProductChoice extends NamedProduct {
  price: number
  /** The purchase price, if known. */
  cost?: number
  taxRatio: number
  /** 1: the product has attributes. */
  openAttri: number
}

/** The form of the contract editor. */
export interface ContractDraft {
  /** The contract was in execution when the editor was opened. */
  runs: boolean
  /** The system fields of the header, by name. */
  header: Record<string, FormField>
  /** The custom fields of the header. */
  own: FormField[]
  /** All fields of a contract line, system and custom, without contents. */
  lineFields: FormField[]
  /** The check box 合同明细. If set, amount and tax rates come from the contract lines, otherwise from the header. */
  withLines: boolean
  /** The contract lines. */
  devo: SellsOrderDetail[]
  /** The check box that shows the payment plan. */
  withPlan: boolean
  /** The payment plan; `ration` is a percentage here. */
  sevo: SettlementCondition[]
  /** 1: the server creates a project for the contract. */
  autoCreateProject: 1 | 2
  /** The remark. */
  bz: string
  fjList: Attachment[]
}

/** The differences between sales and purchase contracts in the screens that both share. */
export interface ContractKind extends KindRow {
  docKind: DocKindName
  /** The route of the contract list. */
  list: RouteName
  /** The route of the contract detail. */
  detail: RouteName
  /** The route for creating a contract. */
  creator: RouteName
  /** The route for editing a stored contract. */
  editor: RouteName
  /** The server path that returns the totals of a contract list. */
  totals: string
  registration: Registration
  /** The system fields of the header, in the order in which they are sent. */
  fields: readonly string[]
  /** The same fields in display order, without amount and tax rate, which are shown below the custom fields. */
  cells: (mode: Mode) => readonly string[]
  /** The system fields of a contract line, in the order in which they are sent. */
  lineFields: readonly string[]
  /** The screen text for the payment plan. */
  plan: string
  /**
   * The parts of the form that are locked in a mode: names of header fields, and
   * - `options`: custom header fields with a list of options
   * - `lines`: the check box 合同明细, if the contract has lines
   * - `plan`: the check box of the payment plan and the buttons that add and remove terms
   * - `agreed`: the same as `plan`, but only if the contract has a payment plan
   * - `stored`: stored lines and terms
   * - `marked`: lines with `newTag` 0 and, if there are such lines, all terms
   * - `draft`: saving as a draft
   */
  locks: Partial<Record<Mode, readonly string[]>>
  /** The header fields that are left out when a contract is copied. */
  unique: readonly string[]
  /** Loads the contract types (单据类型). */
  types: () => Promise<PickerItem<number>[] | undefined>
  /** The filter for choosing the product of a line. */
  products: ProductFilter
  /** Loads the initial contract if it is not of this kind, for example a sales contract for a new purchase contract. */
  read?: (soId: number | string) => Promise<Envelope<SellsOrder>>
  /**
   * Asks whether to replace the lines of a loaded contract, and returns the new lines if the user agrees. `latest` prevents
   * the question after the user has left the screen.
   */
  replaceLines?: (soId: number, latest: ReturnType<typeof onlyLatest>) => Promise<SellsOrderDetail[] | undefined>
  /** The business types that a line can have. */
  lineTypes: PickerItem<LineType>[]
  /** The fixed business type of lines that are edited in this mode. Without it, the user chooses the type. */
  lineType?: (mode: Mode) => LineType
  /** The default values of a new line. */
  newLine: (header: ContractDraft['header']) => Partial<SellsOrderDetail>
  /** Lines cannot be effective before the signing date. */
  linesFollowSigning?: boolean
  /** The status to send when the contract is submitted. */
  submitted: (mode: Mode) => ContractStatus
  /** Additional fields of the request that saves the contract. */
  body?: (form: ContractDraft, total: Num) => object
  /** The question to confirm before the contract is sent, if there is one. */
  question?: (form: ContractDraft) => string | undefined | false
}

/** Routes and defaults of the older contract wizard, in which each step is a separate screen. */
interface Registration {
  /** The first step: the header with the list of lines. */
  header: RouteName
  /** The form of a contract line. */
  line: RouteName
  /** The last step: the payment plan. */
  terms: RouteName
  /** The list for choosing the partner. */
  partners: RouteName
  /** The list for choosing the product of a line. */
  products: RouteName
  /** The default business type of a line. */
  lineType: LineType
}
