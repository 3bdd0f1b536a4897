import { fixed, product, quotient, toPercent, type Num } from '@/components/decimal'
import { DATE_TIME, dateFormat } from '@/shell/format'
import { dayOnWire } from './fields'
import type { ContractKind } from './kind'
import type { FormField, LineField, SellsOrderDetail } from './records'

/** `discount` is the percentage of the price that remains: 95 is 5% off. */
export const lineAmount = (quantity: Num, price: Num, discount: Num = 100) =>
  fixed(product(quantity, price, quotient(discount, 100)))

/** The discount of a stored line as a percentage of the price; 100 if the line has none. */
export const discountOf = ({ discountRate }: SellsOrderDetail) =>
  discountRate === null || discountRate === '' ? 100 : toPercent(discountRate ?? 1)

/** The default effective date of a line: today or, if that is later, the signing date. */
export const firstDay = (signDate: string) => [dateFormat(new Date()), signDate].sort()[1]

export const blankLine: SellsOrderDetail = {
  serviceId: 0, serviceName: '', specification: '', quantity: 1, price: 0, amount: 0, taxRate: 0,
}

type Content = Partial<Pick<LineField, 'code' | 'value' | 'specification'>>

/** Maps a line to the contents of its system fields, except pictures, which are stored in `moreList` only. */
function contents(line: SellsOrderDetail, { lineTypes }: ContractKind): Record<string, Content | undefined> {
  const both = (code: FormField['code'] = '') => ({ code, value: code })
  return {
    service_id: { code: line.serviceId, value: line.serviceName, specification: line.specification },
    service_no: both(line.serviceNo),
    quantity: both(line.quantity),
    price: both(line.price),
    sumAll: both(line.amount),
    discountRate: both(line.discountRate),
    taxRate: both(line.taxRate),
    tax: both(line.tax),
    create_time: { code: dayOnWire(line.createTime), value: dateFormat(line.createTime) },
    endTime: both(dayOnWire(line.endTime)),
    unit: both(line.unit),
    yjr: { code: line.realName ?? '', value: line.yjr ?? '' },
    note1: { code: lineTypes.find(({ value }) => value === Number(line.note1))?.text ?? '', value: line.note1 ?? '' },
    note2: both(line.note2),
  }
}

/** Converts a line for a request: `moreList` repeats its values field by field, custom fields last. */
export function lineOnWire(line: SellsOrderDetail, kind: ContractKind, defined: readonly FormField[]) {
  const known = contents(line, kind)
  const more = new Map((line.moreList ?? []).map((entry) => [entry.name, entry]))
  const fixedFields = kind.lineFields.map((name): LineField => {
    const { displayName, placeholder, required, system, type } = defined.find((field) => field.name === name) ?? {}
    const stored = more.get(name)
    more.delete(name)
    return { name, displayName, placeholder, required, system, type, code: '', value: '', ...stored, ...known[name] }
  })
  // Stored lines that were not opened in the editor may lack custom fields: add these with their defaults.
  const own = defined
    .filter(({ name, system }) => !system && !more.has(name))
    .map(({ id, name, displayName, placeholder, required, system, type, defaultValue = '' }): LineField =>
      ({ id, name, displayName, placeholder, required, system, type, code: defaultValue, value: defaultValue }))
  // Stored entries have the id of their form field in `fieldId`, but it is sent as `id`.
  const others = [...more.values()].map((entry) => ({ ...entry, id: entry.fieldId ?? entry.id }))
  // The end date is sent in `moreList` only.
  const { attributesLost: _lost, endTime: _endTime, ...rest } = line
  return { ...rest, createTime: dateFormat(line.createTime, DATE_TIME), moreList: [...fixedFields, ...others, ...own] }
}
