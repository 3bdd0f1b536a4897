import { randomBytes, randomInt, scryptSync, timingSafeEqual } from 'node:crypto'
import type { Person } from './people'
import { registerState } from './store'
import { testAids } from './settings'

const sessions = registerState(new Map<string, number>())

export function openSession({ id }: Person) {
  const token = randomBytes(24).toString('hex')
  sessions.set(token, id)
  return token
}

/** Called when a password changes, since others may have signed in with the old one. */
export function closeSessionsOf({ id }: Person) {
  for (const [token, owner] of sessions) if (owner === id) sessions.delete(token)
}

export const closeSession = (token: string) => void sessions.delete(token)
export const personIdOf = (token: unknown) => sessions.get(String(token))
export const isSignedIn = (id: number) => [...sessions.values()].includes(id)

const hash = (password: string, salt: string) => scryptSync(password, salt, 32)

export function hashed(password: string) {
  const salt = randomBytes(16).toString('hex')
  return `${salt}:${hash(password, salt).toString('hex')}`
}

export function passwordFits({ password }: Person, given: unknown) {
  const [salt, stored] = (password ?? '').split(':')
  return !!stored && timingSafeEqual(hash(String(given), salt), Buffer.from(stored, 'hex'))
}

interface Code {
  code: string
  sent: number
  tries: number
}

const codes = registerState(new Map<string, Code>())

const MINUTE = 60_000

/** Prints the code to the console instead of sending a text message. Returns false within a minute of the last code. */
export function sendCode(mobile: string) {
  // The app starts its 60-second countdown after the response, so it never asks too early.
  if (Date.now() - (codes.get(mobile)?.sent ?? 0) < MINUTE) return false
  const code = testAids ? '1234' : String(randomInt(10_000)).padStart(4, '0')
  codes.set(mobile, { code, sent: Date.now(), tries: 0 })
  console.log(`  短信验证码 ${mobile}: ${code}`)
  return true
}

/** A code expires after ten minutes or five wrong attempts. */
export function codeFits(mobile: string, given: unknown) {
  const entry = codes.get(mobile)
  if (!entry || Date.now() - entry.sent > 10 * MINUTE || entry.tries >= 5) return false
  if (entry.code === String(given)) return true
  entry.tries++
  return false
}

export const useUpCode = (mobile: string) => void codes.delete(mobile)
