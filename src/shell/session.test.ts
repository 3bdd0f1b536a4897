import { beforeEach, expect, test } from 'vitest'
import {
  applySession, can, clearSession, flagOn, restoreSession, signIn, signOut, stockOn, updateUser, type LoginUser,
} from './session'
import { defineSlice } from './store'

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

beforeEach(clearSession)

test('options become flags; one that the answer lacks leaves no key behind', () => {
  localStorage.setItem('zdjf', '0')
  applySession(user)
  for (const storage of [localStorage, sessionStorage]) {
    expect([storage.project, storage.isAutoProject, storage.stock, storage.zdjf]).toEqual(['0', '', '0', undefined])
  }
  expect([flagOn('project'), flagOn('isAutoProject'), stockOn()]).toEqual([true, false, true])
})

test('a reload takes up the stored session, whatever this tab kept of another one', () => {
  applySession(user)
  updateUser({ realName: '乙' })
  sessionStorage.clear()
  sessionStorage.setItem('zdjf', '0')
  signIn.UserUpdateToken()
  signIn.UserUpdateCurrentUser({ currentUser: {} })
  restoreSession()
  expect(signIn.state).toMatchObject({ token: 'one', userId: 5, corpId: 'corp', currentUser: { realName: '乙', orgId: 9 } })
  expect([can('om:sale:view'), can('om:sale:add'), can('-1')]).toEqual([true, false, true])
  expect(flagOn('zdjf')).toBe(false)
})

test('signing out leaves nothing of the user, only the markers of the device', () => {
  const letter = defineSlice(() => ({ letter: '' }), { WriteLetter: 'letter' }, 'LetterReset')
  applySession(user)
  letter.WriteLetter({ letter: '草稿' })
  localStorage.setItem('setSalesData', '{}')
  localStorage.setItem('newerStep', '1')
  signOut()
  expect(letter.state.letter).toBe('')
  expect(Object.keys(localStorage)).toEqual(['newerStep'])
  expect(sessionStorage).toHaveLength(0)
  expect(signIn.state.token).toBeUndefined()
})
