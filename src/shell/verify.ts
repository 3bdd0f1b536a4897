/** What a value must meet, and what the user reads when it does not. */
export interface Rule<V = unknown> {
  required?: boolean
  validator?(value: V): boolean | Promise<boolean>
  message: string
}

export type Rules<T> = { [K in keyof T]?: Rule<T[K]>[] }

function isEmpty(value: unknown) {
  if (value === undefined || value === null || value === '') return true
  return typeof value === 'object' && !(value instanceof Date) && !Object.keys(value).length
}

async function passes<V>({ required, validator }: Rule<V>, value: V) {
  return validator ? validator(value) : !(required && isEmpty(value))
}

/** Goes through the rules in their order. The first that fails is told, and nothing after it is checked. */
export async function checkRules<T extends object>(rules: Rules<T>, values: T, tell: (message: string) => void) {
  for (const field of Object.keys(rules) as (keyof T)[]) {
    for (const rule of rules[field] ?? []) {
      if (await passes(rule, values[field])) continue
      tell(rule.message)
      return false
    }
  }
  return true
}
