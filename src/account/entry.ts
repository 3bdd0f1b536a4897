import { call, recordOf } from '@/shell/http'

/** Whether the server lets people register and sign in by code; otherwise a guest may look around. Only the number says so. */
export async function fullEntry() {
  const { status, data } = await call('/api/public/iosApply?type=ios', {}, { method: 'GET', quiet: true })
  return status === 200 && recordOf<{ appId: unknown }>(data)?.appId === 0
}
