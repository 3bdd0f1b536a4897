import { appCid } from '@/shell/host/plus'
import { call, recordOf, showError } from '@/shell/http'
import { beginAtHome, go } from '@/shell/nav'
import { toast } from '@/shell/notice'
import { applySession, signedIn, signOut, type LoginUser } from '@/shell/session'
import { device } from '@/shell/storage'

/** Either a password or an SMS code. */
interface Credentials {
  mobile: string
  pwd?: string
  smsCaptcha?: string
}

const REFUSALS: Record<number, string> = {
  201: '验证码不正确',
  205: '手机号或者密码错误',
  211: '验证码不正确',
}

/** Ends the session that another tab may have started while this one showed the login screen. */
function endOtherSession() {
  if (!signedIn()) return
  const token = device.get('token')
  signOut()
  void call('/api/my/quit', { token }, { method: 'GET', quiet: true })
}

/** Starts a session. The result has a `user` only if that succeeded. */
export async function openSession(credentials: Credentials) {
  const path = credentials.smsCaptcha ? '/api/login/loginByCode' : '/api/login/loginByMobile'
  const { status, message, data } = await call<LoginUser>(path, { appCid: appCid(), ...credentials })
  const user = status === 200 ? recordOf<LoginUser>(data) : undefined
  if (user?.token) {
    endOtherSession()
    applySession(user)
  } else if (status === 200) return { status: 500, message: '登录失败，请稍后再试' }
  return { status, message, user }
}

/**
 * Signs in and opens the next screen: Home, the registration or the creation of a first company. `typed` is the number in the
 * form, with which an unknown user can register.
 */
export async function enter(credentials: Credentials, typed = credentials.mobile) {
  const { mobile, pwd } = credentials
  const register = () => {
    toast('尚未注册，请先注册')
    go('appRegister', { mobile: typed })
  }

  const answer = await call('/api/register/selectActiveOrgByUser', credentials)
  if (answer.status === 204) return register()
  if (answer.status !== 200) return showError({ ...answer, message: REFUSALS[answer.status] ?? answer.message })
  const next = Number(recordOf<{ selectLogin: unknown }>(answer.data)?.selectLogin)
  if (next === 2) {
    toast('当前用户无账套，需要先创建账套')
    return go('createAccount', { mobile, pwd })
  }
  if (next !== 1 && next !== 3) return

  const login = await openSession(credentials)
  if (login.status === 213) register()
  else if (!login.user) showError(login)
  else if (login.user.orgId) beginAtHome()
  else go('createAccount', { mobile, pwd })
}
