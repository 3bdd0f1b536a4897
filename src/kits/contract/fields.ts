import { dateFormat, DAY } from '@/shell/format'
import { DATE, TODAY, type FormField, type LineField } from './records'

export const dayOnWire = (date: unknown) => dateFormat(date, `${DAY} 00:00:00`)

export const isDate = ({ type }: Pick<FormField, 'type'>) => type === TODAY || type === DATE

/** Returns whether a field has a text or the id of a chosen record. */
export const filled = ({ code, value }: Pick<FormField, 'code' | 'value'>) =>
  [code, value].some((one) => one !== '' && one !== null && one !== undefined)

/** The props of the form cell for a field. */
export const cellProps = ({ displayName: label, placeholder, required }: FormField) =>
  ({ label, placeholder, required: !!required })

/** Returns the custom fields with the contents of a stored record or, without one, with their defaults. */
export function ownFields(defined: readonly FormField[], stored?: readonly Pick<LineField, 'name' | 'code'>[]): FormField[] {
  return defined.filter(({ system }) => !system).map((field) => {
    if (!stored) return { ...field, code: field.type === TODAY ? dateFormat(new Date()) : field.code, value: '' }
    const code = (stored.find(({ name }) => name === field.name)?.code ?? '') as string
    return { ...field, code: isDate(field) ? dateFormat(code) : code, value: code }
  })
}
