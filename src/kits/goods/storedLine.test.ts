/*
 * Checks how `storedLine` turns a displayed line into the query for its attribute rows. The
 * document id that is set decides `inventoryId` and `type`, unless the ids of an assembly's stock
 * documents are passed.
 */
import { expect, test } from 'vitest'
import { storedLine, type Assembled, type ShownLine } from './storedLine'

type Case = [document: string, line: ShownLine, made: Assembled | undefined, detailId: number, inventoryId: number, type?: number]

// Direction 2 picks `outInventoryId` 41. An id of 0 is falsy, so the last case falls back to
// `processId` 60.
test.each<Case>([
  ['a stock document', { id: 5, direction: 1, inventoryId: 40 }, undefined, 5, 40],
  ['a transfer', { id: 5, direction: 2, transferId: 50 }, undefined, 5, 50, 9],
  ['a production order', { id: 5, direction: 1, processId: 60 }, undefined, 5, 60, 93],
  ['a contract', { id: 1, detailId: 7, direction: '1', sellsOrderId: 70, type: '95' }, undefined, 7, 70, 95],
  ['an assembly that has created its stock documents', { id: 5, direction: 2, processId: 60 }, { outInventoryId: 41 }, 5, 41],
  ['an assembly that has created none yet', { id: 5, direction: 1, processId: 60 }, { inInventoryId: 0 }, 5, 60],
])('storedLine returns the attribute query for a line of %s', (_document, line, assembled, detailId, inventoryId, type) => {
  const { serviceId, direction, ...question } = storedLine({ serviceId: 1, ...line }, assembled)
  expect([serviceId, direction]).toEqual([1, line.direction])
  expect(question).toEqual({ detailId, inventoryId, ...(type && { type }) })
})
