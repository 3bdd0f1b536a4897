import { app } from './app'
import type { Body, Envelope } from './core/operations'

interface User {
  id: number
  orgId: number
  token: string
}

/** Sends a request in the format of the app. */
export async function request(path: string, body: Body = {}, orgId?: number) {
  const headers = { 'Content-Type': 'application/json', ...(orgId && { orgId: String(orgId) }) }
  const response = await app.request(path, { method: 'POST', headers, body: JSON.stringify(body) })
  return { http: response.status, ...((await response.json()) as Envelope) }
}

/** Signs in a demo user and returns a function that sends requests: `const ask = await signIn('13800000003')`. */
export async function signIn(mobile: string) {
  const { data } = await request('/api/login/loginByMobile', { mobile, pwd: 'quorvel1' })
  const user = data as User
  // eslint-disable-next-line @typescript-eslint/no-explicit-any
  const ask = async <T = any>(path: string, body: Body = {}) => {
    const answer = await request(path, { ...body, token: user.token }, user.orgId)
    return { ...answer, data: answer.data as T }
  }
  /** For GET operations. */
  async function get(path: string, query: Record<string, unknown>) {
    const search = new URLSearchParams({ ...query, token: user.token } as Record<string, string>)
    const response = await app.request(`${path}?${search}`, { headers: { orgId: String(user.orgId) } })
    return (await response.json()) as Envelope
  }
  return Object.assign(ask, { user, get })
}
