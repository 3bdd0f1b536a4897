import { call, recordOf } from '@/shell/http'
import { sameId } from '@/shell/session'

/** Whether the server lets people register and sign in by code; otherwise a guest may look around. */
export async function fullEntry() {
  const { status, data } = await call('/api/public/iosApply?type=ios', {}, { method: 'GET', quiet: true })
  return status === 200 && sameId(recordOf<{ appId: unknown }>(data)?.appId, 0)
}
