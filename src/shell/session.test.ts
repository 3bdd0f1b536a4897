/*
 * Runs the session functions and reads the results back from localStorage, sessionStorage and the
 * stores. applySession writes to localStorage, from which restoreSession copies token, permissions
 * and flags to sessionStorage and fills the store; the cases step in between these stages. They
 * share this state, so signOut empties it before each one.
 */
import { defineStore } from 'pinia'
import { beforeEach, expect, test } from 'vitest'
import { HOME_STEPS, useGuide } from './guide'
import {
  applySession, can, flagOn, restoreSession, useSession, signOut, sameId, stockOn, updateUser, type LoginUser,
} from './session'

const useLetter = defineStore('letter', { state: () => ({ letter: '' }) })

const user: LoginUser = {
  id: 5,
  token: 'one',
  orgId: 9,
  mainCorpId: 'corp',
  realName: '甲',
  roleName: 'xsry',
  permissions: ['om:sale:view'],
  customOptions: [{ type: 9, action: 0 }, { type: 15, action: '1' }, { type: 100, action: 0 }],
}

beforeEach(signOut)

test('options are stored as flags; a missing option removes its key', () => {
  localStorage.setItem('zdjf', '0')
  applySession(user)
  for (const storage of [localStorage, sessionStorage]) {
    // Type 9 with action 0 gives "0" and type 15 with action "1" gives "". Type 4 is not among the
    // options, so the "0" set beforehand disappears.
    expect([storage.project, storage.isAutoProject, storage.stock, storage.zdjf]).toEqual(['0', '', '0', undefined])
  }
  expect([flagOn('project'), flagOn('isAutoProject'), stockOn()]).toEqual([true, false, true])
})

test('a reload restores the stored session, not flags of a previous one in this tab', () => {
  applySession(user)
  updateUser({ realName: '乙' })
  sessionStorage.clear()
  // localStorage has no such key, and restoreSession must then remove this leftover rather than
  // skip it.
  sessionStorage.setItem('zdjf', '0')
  useSession().$reset()
  restoreSession()
  expect(useSession()).toMatchObject({ token: 'one', userId: 5, corpId: 'corp', currentUser: { realName: '乙', orgId: 9 } })
  expect([can('om:sale:view'), can('om:sale:add'), can('-1')]).toEqual([true, false, true])
  expect(flagOn('zdjf')).toBe(false)
})

test('a tab with a replaced session does not overwrite the stored user', () => {
  applySession(user)
  const other = JSON.stringify({ ...user, id: 6, token: 'two' })
  // The company is 9 in both records, so the token alone tells updateUser to leave localStorage as
  // it is.
  localStorage.setItem('token', 'two')
  localStorage.setItem('currentUser', other)
  updateUser({ realName: '乙' })
  expect(useSession().currentUser.realName).toBe('乙')
  expect(localStorage.currentUser).toBe(other)
})

test.each([
  [7, '7', true], [0, '0', true], [7, 8, false], [undefined, undefined, false], [null, 'null', false], ['', '', false],
])('the ids %j and %j are the same: %s', (one, other, same) => expect(sameId(one, other)).toBe(same))

test('signing out removes all data of the user and keeps the keys of the device', () => {
  // A store is reset only if it has been created, so both are opened before signing out.
  const [letter, guide] = [useLetter(), useGuide()]
  applySession(user)
  letter.letter = '草稿'
  localStorage.setItem('setSalesData', '{}')
  localStorage.setItem('newerStep', '1')
  signOut()
  expect(letter.letter).toBe('')
  expect(Object.keys(localStorage)).toEqual(['newerStep'])
  expect(guide.newerStep).toBe(HOME_STEPS)
  expect(sessionStorage).toHaveLength(0)
  expect(useSession().token).toBeUndefined()
})
