import { mapLimited } from '@/shell/mapLimited'
import { toast } from '@/shell/notice'
import { readAttributes, type StoredLine } from '../attributes/attributes'
import type { AttributeRecord } from '../attributes/records'
import type { GoodsLine } from './settings'

/**
 * Loads the attribute rows of a stored document, which the server returns separately from its lines. `GoodsLines` starts this
 * as soon as it is shown. The rows are cached here and not written to the form, where they would count as unsaved changes.
 * `queryOf` returns the server query for the rows of a line, or nothing for a line that is not stored.
 */
export function useStoredRows<Line extends GoodsLine>(queryOf: (line: Line) => StoredLine | undefined | false) {
  const loaded = new Map<string, AttributeRecord[]>()
  const pending = new Map<string, Promise<string | undefined>>()

  /** Cache key of a line. Empty if there is nothing to load: the form already has rows, or the server cannot have any. */
  function keyOf(line: Line) {
    const missing = Number(line.openAttri) === 1 && !line.attributeList?.length && Number(line.quantity) !== 0
    const query = missing && queryOf(line)
    return query ? JSON.stringify(query) : ''
  }

  /** Loads the rows of a line once. Returns the error message if that fails. */
  function read(line: Line) {
    const key = keyOf(line)
    if (!key || loaded.has(key)) return Promise.resolve(undefined)
    const answer = pending.get(key) ?? readAttributes(JSON.parse(key)).then(({ status, message, data }) => {
      pending.delete(key)
      if (status !== 200) return message || '产品属性加载失败'
      loaded.set(key, data)
      return undefined
    })
    pending.set(key, answer)
    return answer
  }

  const whole = (line: Line): Line => {
    const rows = loaded.get(keyOf(line))
    return rows ? { ...line, attributeList: rows } : line
  }

  const readAll = (lines: Line[]) => mapLimited(lines, read)

  return {
    readAll,

    /** Returns the line with its rows, for the line editor. Shows a failure as a toast and returns undefined. */
    async open(line: Line) {
      const failure = await read(line)
      return failure ? void toast(failure) : whole(line)
    },

    /** For the `check` of a form: returns an error if rows cannot be loaded or, with `needed`, if a line has none. */
    async check(lines: Line[], needed: boolean) {
      const failure = (await readAll(lines)).find(Boolean)
      const incomplete = needed && lines.map(whole).find((line) => Number(line.openAttri) === 1 && !line.attributeList?.length)
      return failure ?? (incomplete ? `请选择${incomplete.serviceName}的属性` : undefined)
    },

    /** Returns the lines with their rows, to be sent. */
    whole: (lines: Line[]) => lines.map(whole),
  }
}

export type StoredRows<Line extends GoodsLine> = ReturnType<typeof useStoredRows<Line>>
