import { call, recordOf } from '@/shell/http'

/**
 * Returns true if the server allows registration and sign-in by SMS code. Otherwise the login screen offers a guest account.
 * Only the number 0 means yes, not the text "0".
 */
export async function allowsRegistration() {
  const { status, data } = await call('/api/public/iosApply?type=ios', {}, { method: 'GET', quiet: true })
  return status === 200 && recordOf<{ appId: unknown }>(data)?.appId === 0
}
