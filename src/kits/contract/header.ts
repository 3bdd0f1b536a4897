import { fixed, product, round } from '@/components/decimal'
import { dateFormat } from '@/shell/format'
import { flagOn, useSession } from '@/shell/session'
import type { PickerItem } from '@/shell/widgets/WheelPicker.vue'
import { dayOnWire, filled, isDate } from './fields'
import type { ContractDraft, ContractKind } from './kind'
import { TEXT, type BasicEntry, type FormField, type SellsOrder } from './records'

/** The displayed text of a field and, for a chosen record, its id. */
type Content = readonly [code?: string | number | null, value?: string | number | null]

const rateOf = (rate: number | string = ''): Content => (rate === '' ? [] : [`${product(rate, 100)}%`, Number(rate)])

/** The default contents of the header fields in a new contract. */
export function proposed(type?: PickerItem<number>, rate?: PickerItem<number>): Record<string, Content> {
  const { realName, id, deptName, deptId } = useSession().currentUser
  const today = dateFormat(new Date())
  return {
    order_type: [type?.text, type?.value],
    suser_id: [realName, id],
    dept_id: [deptName, deptId],
    sign_time: [today],
    delivery_time: [today],
    taxRate: [rate?.text ?? '0%', rate?.value ?? 0],
  }
}

export const stored = (order: SellsOrder): Record<string, Content> => ({
  order_type: [order.categoryName, order.orderType],
  sells_order_no: [order.sellsOrderNo],
  sells_order_abstract: [order.sellsOrderAbstract],
  suser_id: [order.userName, order.suserId],
  dept_id: [order.deptName, order.deptId],
  related_id: [order.relatedName, order.relatedId],
  sub_id: [order.subName, order.subId],
  project_id: [order.projectName, order.projectId],
  project_id_sales: [order.projectName, order.projectId],
  project_group: [order.groupName, order.groupId],
  sign_time: [dateFormat(order.signTime)],
  delivery_time: [dateFormat(order.deliveryTime)],
  amount: [order.amount],
  taxRate: rateOf(order.taxRate),
})

/** Returns the system fields by name, with their contents. Fields that the company's form lacks get a blank definition. */
export function fixedFields(
  names: readonly string[], defined: readonly FormField[], contents: Record<string, Content | undefined> = {},
) {
  return Object.fromEntries(names.map((name): [string, FormField] => {
    const [code, value] = contents[name] ?? []
    const field = defined.find((one) => one.system && one.name === name)
    const unknown = { name, displayName: '', placeholder: '', required: 0, system: 1, type: TEXT } as const
    return [name, { ...(field ?? unknown), code: code ?? '', value: value ?? '' }]
  }))
}

/** Returns the names of empty required fields, except hidden and read-only ones. */
export function missingFields({ fields }: ContractKind, { header, withLines }: ContractDraft) {
  // The project is never empty: 不关联项目 is one of its options.
  const exempt = ['project_id_sales', ...(withLines ? ['amount', 'taxRate'] : []), ...(flagOn('showSub') ? [] : ['sub_id'])]
  return fields.filter((name) => {
    const field = header[name]
    return !exempt.includes(name) && field.required && !field.readFlag && !filled(field)
  })
}

function onWire({ name, code, value }: FormField): BasicEntry {
  if (name === 'sign_time' || name === 'delivery_time') return { name, code: dayOnWire(code), value }
  if (name === 'amount') return { name, code: code === '' ? code : round(code), value }
  return { name, code: name === 'taxRate' && value !== '' ? fixed(value, 4) : code, value }
}

function ownOnWire(field: FormField): BasicEntry {
  const { name, defaultValue = '' } = field
  const code = isDate(field) ? dayOnWire(field.code) : field.code || defaultValue
  return { name, code, value: code }
}

/** Converts the header fields for a request. */
export const basic = ({ fields }: ContractKind, { header, own }: ContractDraft): BasicEntry[] => [
  ...fields.map((name) => onWire(header[name])),
  ...own.map(ownOnWire),
]
