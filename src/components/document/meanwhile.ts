/*
 * What colleagues have stored of a record while it was open in a form: `then` is the form as it was opened, `now` as it would
 * open by now, `mine` as the user leaves it.
 */
import { mergeRows, type Row } from './mergeRows'

const textOf = (value: unknown) => JSON.stringify(value)

const isRows = (value: unknown): value is Row[] =>
  Array.isArray(value) && value.every((row) => row && typeof row === 'object' && !Array.isArray(row))

/** A record of which everybody keeps what he has changed, field by field and in its lists row by row. */
export function merged<Form extends object>(mine: Form, then: Form, now: Form): Form {
  const fields = Object.entries(mine).map(([key, own]) => {
    const [former, stored] = [then, now].map((form) => form[key as keyof Form])
    if (textOf(own) === textOf(former)) return [key, stored]
    return [key, [own, former, stored].every(isRows) ? mergeRows(own, former as Row[], stored as Row[]) : own]
  })
  return { ...now, ...Object.fromEntries(fields) }
}

/** What a form keeps of the stored document and nobody changes in it. */
const KEPT = ['stored', 'status', 'held', 'kept', 'runs']

/** Names of what moves by itself in a row: ids and seals that the server gives anew, and what it tells of other documents. */
const MOVING = new RegExp(`^(${[
  '.*id|.*token|status|zt|newtag|isedit|attributelist',
  // How much is settled, how much can be, and by which documents.
  '[wy]j.*|recordundeliver.*|total.*|most.*|whole.*|left.*|(settlement|already|should|shallbe)amount',
  'settlementbillno|isernolist|receivabledate',
  // What is on hand.
  '.*stock|whnum',
  // How far the work has come.
  '(start|end)time|(in|end)(quantity|usetime)|comparename',
].join('|')})$`, 'i')

const TIME = /[ T]\d\d:\d\d(:\d\d)?(\.\d+)?Z?$/

/**
 * What of it somebody has written, however the server words it: without what is empty, in any order, numbers also as texts, and
 * of a time its day, since not all clients send more.
 */
function contentOf(value: unknown): string {
  if (Array.isArray(value)) return value.map(contentOf).join('\n')
  if (value && typeof value === 'object') {
    const fields = Object.entries(value).filter(([key]) => !MOVING.test(key)).map(([key, field]) => [key, contentOf(field)])
    return fields.filter(([, text]) => text).map((field) => field.join(':')).sort().join(';')
  }
  const text = String(value ?? '').replace(TIME, '')
  return text && Number.isFinite(Number(text)) ? String(Number(text)) : text
}

/**
 * Whether sending `mine` would take back what somebody else has stored. What a form sends tells it: of every version in the same
 * words, and only of the fields that a new document has, too.
 */
export function takesBack<Form extends object>(
  request: (form: Form) => object, blank: Form, mine: Form, then: Form, now: Form,
) {
  const fields = Object.keys(blank).filter((key) => !KEPT.includes(key)) as (keyof Form)[]
  const [own, former, stored] = [mine, then, now].map((form) => {
    const written = Object.fromEntries(fields.map((key) => [key, form[key]]))
    return new Map(Object.entries(request({ ...blank, ...written })).map(([key, value]) => [key, contentOf(value)]))
  })
  return [...stored!].some(([key, text]) => text !== former!.get(key) && text !== own!.get(key))
}
