import { dateFormat, DAY } from '@/shell/format'
import { DATE, TODAY, type FormField, type LineField } from './records'

export const dayOnWire = (date: unknown) => dateFormat(date, `${DAY} 00:00:00`)

export const isDate = ({ type }: Pick<FormField, 'type'>) => type === TODAY || type === DATE

/** What a field shows is an id's text or a typed one. */
export const filled = ({ code, value }: Pick<FormField, 'code' | 'value'>) =>
  [code, value].some((one) => one !== '' && one !== null && one !== undefined)

/** How a field stands on the screen. */
export const face = ({ displayName: label, placeholder, required }: FormField) => ({ label, placeholder, required: !!required })

/** The company's own fields with what a stored record has in them; without one, as a new record begins. */
export function ownFields(defined: readonly FormField[], stored?: readonly Pick<LineField, 'name' | 'code'>[]): FormField[] {
  return defined.filter(({ system }) => !system).map((field) => {
    if (!stored) return { ...field, code: field.type === TODAY ? dateFormat(new Date()) : field.code, value: '' }
    const code = (stored.find(({ name }) => name === field.name)?.code ?? '') as string
    return { ...field, code: isDate(field) ? dateFormat(code) : code, value: code }
  })
}
