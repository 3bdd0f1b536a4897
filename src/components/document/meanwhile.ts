/*
 * What colleagues have stored of a record while it was open in a form: `then` is the form as it was opened, `now` as it would
 * open by now, `mine` as the user leaves it.
 */
import { mergeRows, type Row } from './mergeRows'

const textOf = (value: unknown) => JSON.stringify(value)

const isRows = (value: unknown): value is Row[] =>
  Array.isArray(value) && value.every((row) => row && typeof row === 'object' && !Array.isArray(row))

/** A record of which everybody keeps what he has changed, field by field and in its lists row by row. */
export function mergeRecord<Form extends object>(mine: Form, then: Form, now: Form): Form {
  const fields = Object.entries(mine).map(([key, own]) => {
    const [former, stored] = [then, now].map((form) => form[key as keyof Form])
    if (textOf(own) === textOf(former)) return [key, stored]
    return [key, [own, former, stored].every(isRows) ? mergeRows(own, former as Row[], stored as Row[]) : own]
  })
  return { ...now, ...Object.fromEntries(fields) }
}

/** Figures that follow from other documents, by their names. */
const FIGURE = new RegExp(`^(${[
  // How much is settled or delivered, and how much can be.
  '[wy]j.*|recordundeliver.*|allset|total.*|most.*|whole.*|left.*|(settlement|already|should|shallbe)amount',
  // What is on hand, and what it has cost.
  '.*stock|whnum|(avg|purchase)price',
  // How far the work has come.
  '(in|end)(quantity|usetime)|comparename',
].join('|')})$`, 'i')

/**
 * What else moves by itself in a row: its ids and seals, which the server may give anew, and what has become of it. An id that
 * names what was chosen is none: it may travel without any words.
 */
const OF_ROW = new RegExp(`^(${[
  '(?!(service|dept|receiv)id$).*id|.*token|status|zt|newtag|isedit|attributelist',
  'settlementbillno|isernolist|receivabledate|(start|end)time',
].join('|')})$`, 'i')

/** Of a time only its day counts, since not all clients send more, and of a number no zeros at its end. */
const wordingOf = (value: unknown) =>
  String(value ?? '').replace(/[ T]\d\d:\d\d(:\d\d)?(\.\d+)?Z?$/, '').replace(/^(-?\d+)(\.0+|(\.\d+?)0+)$/, '$1$3')

/** Whether a version says all that another one does. What the server has added to it may stand there, too. */
function repeats(version: unknown, other: unknown): boolean {
  if (Array.isArray(other)) {
    const rows = Array.isArray(version) ? version : []
    return rows.length === other.length && other.every((row, at) => repeats(rows[at], row))
  }
  if (!other || typeof other !== 'object') return wordingOf(version) === wordingOf(other)
  const fields = (version ?? {}) as Row
  return Object.entries(other).every(([key, field]) => FIGURE.test(key) || OF_ROW.test(key) || repeats(fields[key], field))
}

/**
 * Whether sending `mine` would take back what somebody else has stored. What a form sends tells it: of every version in the same
 * words, and only of the fields that a new document has, too.
 */
export function takesBack<Form extends object>(
  request: (form: Form) => object, blank: Form, mine: Form, then: Form, now: Form,
) {
  const fields = Object.keys(blank).filter((key) => key !== 'stored') as (keyof Form)[]
  const sent = (form: Form) =>
    request({ ...blank, ...Object.fromEntries(fields.map((key) => [key, form[key]])) }) as Row
  const [own, former, stored] = [sent(mine), sent(then), sent(now)]
  return Object.keys({ ...former, ...stored }).some((key) => {
    const same = repeats(stored[key], former[key]) && repeats(former[key], stored[key])
    return !same && !FIGURE.test(key) && !repeats(stored[key], own[key])
  })
}
