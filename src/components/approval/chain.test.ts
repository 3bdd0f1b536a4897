/*
 * Follows an approver chain through its life: a new flow is merged in, the result is turned into
 * request data, and a stored document is turned back into the submitter's choices. The fixtures
 * are shared, so the expected values show which people survive each step.
 */
import { expect, test } from 'vitest'
import { choicesOf, merged, workflowInfo, type Chain } from './chain'

const node = { verifierId: 1, type: 1, userId: 11, realName: '沈嘉禾' }
/**
 * Type 8 is above 7, which makes this a slot; `node` with type 1 is a fixed approver.
 */
const slot = { verifierId: 31, type: 8, realName: '' }
const chosen = { realName: ['周宁', '何舟'], userList: [5, 6], imgUrl: 'group.svg' }

const chain: Chain = {
  flowId: 1,
  approvers: [{ ...node, delete: true }, { ...slot, ...chosen, delete: true }, { userId: 9, delete: false }],
  copies: [{ userId: 21, delete: true }, { userId: 22, delete: false }],
}

test('a new flow replaces the people of the old one and keeps those chosen by the submitter', () => {
  // Slot 31 is in both flows and keeps its people, while slot 32 is new and starts empty. Copy
  // recipient 21 came from the old flow and goes.
  const next = merged(chain, { flowId: 2, verifierTabs: [slot, { verifierId: 32, type: 8 }, node] })
  expect(next).toEqual({
    flowId: 2,
    approvers: [
      { ...slot, ...chosen, delete: true },
      { verifierId: 32, type: 8, delete: true },
      { ...node, delete: true },
      { userId: 9, delete: false },
    ],
    copies: [{ userId: 22, delete: false }],
  })
  // Slot 32 really has a `userList` of undefined, which `toEqual` ignores.
  expect(workflowInfo(next)).toEqual({
    flowId: 2,
    ccTabs: [{ userId: 22, delete: false }],
    verifierTabs: [{ userId: 9 }],
    verifierMaker: [{ verifierId: 31, type: 8, userList: [5, 6] }, { verifierId: 32, type: 8 }],
  })
})

test('without a flow, only the people added by the submitter remain', () => {
  expect(merged(chain, {})).toEqual({
    flowId: '', approvers: [{ userId: 9, delete: false }], copies: [{ userId: 22, delete: false }],
  })
})

test('added copy recipients come last; with `addedFirst`, they come first and replace duplicates', () => {
  const answer = { ccTabs: [{ userId: 22 }, { userId: 23 }] }
  const ids = (addedFirst: boolean) => merged(chain, answer, addedFirst).copies.map(({ userId }) => userId)
  // User 22 is both in the flow and added, and the default order keeps both entries.
  expect(ids(false)).toEqual([22, 23, 22])
  expect(ids(true)).toEqual([22, 23])
})

test('only the added people and the slots of a stored document are restored', () => {
  // Stored people have no `delete` flag here, so `type` decides: 5 marks an added approver, 4 an
  // added copy recipient.
  const stored = {
    verifiers: [node, { ...slot, ...chosen }, { type: 5, userId: 9 }],
    ccList: [{ userId: 21, type: 1 }, { userId: 22, type: 4 }],
  }
  expect(choicesOf(stored)).toEqual({
    flowId: '',
    approvers: [{ ...slot, ...chosen, delete: true }, { type: 5, userId: 9, delete: false }],
    copies: [{ userId: 22, type: 4, delete: false }],
  })
})
