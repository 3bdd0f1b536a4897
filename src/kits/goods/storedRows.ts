import { mapLimited } from '@/shell/mapLimited'
import { toast } from '@/shell/notice'
import { readAttributes, type StoredLine } from '../attributes/attributes'
import type { AttributeRecord } from '../attributes/records'
import type { GoodsLine } from './settings'

/**
 * The attribute rows of a stored document, which lie elsewhere than its lines. `GoodsLines` begins to read them as soon as it
 * shows; the form itself stays as it was loaded, so that nobody is asked about changes that nobody made. `questionOf` tells how
 * the server finds the rows of a line, and nothing for a line that is not stored.
 */
export function useStoredRows<Line extends GoodsLine>(questionOf: (line: Line) => StoredLine | undefined | false) {
  const known = new Map<string, AttributeRecord[]>()
  const asked = new Map<string, Promise<string | undefined>>()

  /** Only what was never opened and has a quantity still has its rows on the server. */
  function keyOf(line: Line) {
    const open = Number(line.openAttri) === 1 && !line.attributeList?.length && Number(line.quantity) !== 0
    const stored = open && questionOf(line)
    return stored ? JSON.stringify(stored) : ''
  }

  /** Reads the rows of a line, once. Answers with why they could not be had. */
  function read(line: Line) {
    const key = keyOf(line)
    if (!key || known.has(key)) return Promise.resolve(undefined)
    const answer = asked.get(key) ?? readAttributes(JSON.parse(key)).then(({ status, message, data }) => {
      asked.delete(key)
      if (status !== 200) return message || '产品属性加载失败'
      known.set(key, data)
      return undefined
    })
    asked.set(key, answer)
    return answer
  }

  const whole = (line: Line): Line => {
    const rows = known.get(keyOf(line))
    return rows ? { ...line, attributeList: rows } : line
  }

  const readAll = (lines: Line[]) => mapLimited(lines, read)

  return {
    readAll,

    /** The line with its rows, for its editor; nothing when they could not be had. */
    async open(line: Line) {
      const failure = await read(line)
      return failure ? void toast(failure) : whole(line)
    },

    /** For the `check` of a form: all rows are there, and where they are `needed` no line goes without. */
    async check(lines: Line[], needed: boolean) {
      const failure = (await readAll(lines)).find(Boolean)
      const bare = needed && lines.map(whole).find((line) => Number(line.openAttri) === 1 && !line.attributeList?.length)
      return failure ?? (bare ? `请选择${bare.serviceName}的属性` : undefined)
    },

    /** The lines as they are sent, each with its rows. */
    whole: (lines: Line[]) => lines.map(whole),
  }
}

export type StoredRows<Line extends GoodsLine> = ReturnType<typeof useStoredRows<Line>>
