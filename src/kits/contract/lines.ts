import { fixed, product, quotient, toPercent, type Num } from '@/components/decimal'
import { DATE_TIME, dateFormat } from '@/shell/format'
import { dayOnWire } from './fields'
import type { ContractKind } from './kind'
import type { FormField, LineField, SellsOrderDetail } from './records'

/** The discount is what remains of the price, in per cent. */
export const lineAmount = (quantity: Num, price: Num, discount: Num = 100) =>
  fixed(product(quantity, price, quotient(discount, 100)))

/** That of a stored line. Without one it costs its full price. */
export const discountOf = ({ discountRate }: SellsOrderDetail) =>
  discountRate === null || discountRate === '' ? 100 : toPercent(discountRate ?? 1)

/** Today, unless the contract is signed later. */
export const firstDay = (signDate: string) => [dateFormat(new Date()), signDate].sort()[1]

/** What every new line begins with. */
export const blankLine: SellsOrderDetail = {
  serviceId: 0, serviceName: '', specification: '', quantity: 1, price: 0, amount: 0, taxRate: 0,
}

type Content = Partial<Pick<LineField, 'code' | 'value' | 'specification'>>

/** What the fields that every line has hold of it. Those that are missing here, pictures, are kept in `moreList`. */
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

/** A line as it travels: field by field too, with the company's own ones last. */
export function lineOnWire(line: SellsOrderDetail, kind: ContractKind, defined: readonly FormField[]) {
  const known = contents(line, kind)
  const more = new Map((line.moreList ?? []).map((entry) => [entry.name, entry]))
  const fixedFields = kind.lineFields.map((name): LineField => {
    const { displayName, placeholder, required, system, type } = defined.find((field) => field.name === name) ?? {}
    const stored = more.get(name)
    more.delete(name)
    return { name, displayName, placeholder, required, system, type, code: '', value: '', ...stored, ...known[name] }
  })
  // A stored line that nobody has opened has the company's own fields all the same.
  const own = defined
    .filter(({ name, system }) => !system && !more.has(name))
    .map(({ id, name, displayName, placeholder, required, system, type, defaultValue = '' }): LineField =>
      ({ id, name, displayName, placeholder, required, system, type, code: defaultValue, value: defaultValue }))
  // Stored ones call the field that they belong to by another name.
  const others = [...more.values()].map((entry) => ({ ...entry, id: entry.fieldId ?? entry.id }))
  // The end date travels among the fields alone.
  const { attributesLost: _told, endTime: _field, ...rest } = line
  return { ...rest, createTime: dateFormat(line.createTime, DATE_TIME), moreList: [...fixedFields, ...others, ...own] }
}
