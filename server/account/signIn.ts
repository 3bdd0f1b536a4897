/*
 * Registers people, signs them in and lets them found or switch companies. A password or a code is
 * checked first; signIn then notes the success in verifiedAt, settles the company, opens a session
 * and lets signedIn build the answer. Founding a company works without a session and relies on
 * verifiedAt instead, so one of the checks must come before it. The selected company is kept in
 * the person's orgId, which sign-in, founding and switching write and signedIn reads.
 */
import { anyone, get, isPeriod, post, refuse, reply, textOf } from '../core'
import { ACTIVE, companies, companyOf, employee, isMobile, membership, people, person, type Person } from '../core/people'
import { permissionsOf } from '../core/permissions'
import { closeSession, closeSessionsOf, codeFits, hashed, openSession, passwordFits, sendCode, useUpCode } from '../core/sessions'
import { registerState } from '../core/store'
import { addPerson, foundCompany, join } from './companies'

/** Mode of the login screen: `full` offers registration and sign-in by code, otherwise only guest access. */
export const entry = { full: true }

const byMobile = (mobile: unknown) => people.find((one) => one.mobile === String(mobile))

/** Time of the last correct password or code, by mobile number. Needed to register a company, which works without a session. */
const verifiedAt = registerState(new Map<string, number>())
const VERIFICATION_LASTS = 30 * 60_000

const setVerified = ({ mobile }: Person) => void verifiedAt.set(mobile, Date.now())

function workplaces(who: Person) {
  // Both the company and the membership must be active. signIn falls back to the first entry, so
  // the order of companies decides the default.
  return companies.filter((company) => company.status === 0 && membership(company, who.id)?.status === ACTIVE)
}

function signedIn(who: Person, token: string) {
  const company = companyOf(who.orgId)
  const user = company && employee(company, who.id)
  // A company with a parent reports the parent's corpId as mainCorpId, one without a parent
  // reports its own. Only one level is climbed.
  const top = company && (companyOf(company.pid) ?? company)
  // Takes the password out of the person's fields before they are copied into the answer. The
  // named fields below come after both spreads and so win over fields of the same name.
  const { password: _password, ...fields } = who
  return {
    ...fields,
    ...user,
    token,
    userId: who.id,
    orgId: company?.orgId ?? null,
    orgName: company?.orgName ?? '',
    orgAbbrName: company?.orgAbbrName ?? '',
    mainCorpId: top?.corpId ?? '',
    // Despite the field name, the app expects the role code here.
    roleName: user?.roleCode ?? '',
    permissions: permissionsOf(user?.roleCode ?? ''),
    customOptions: company?.options.map(({ type, action }) => ({ type, action })) ?? [],
  }
}

function signIn(who: Person) {
  setVerified(who)
  // The user may have lost access to the last selected company.
  const places = workplaces(who)
  // Without any workplace, orgId becomes undefined. The sign-in still succeeds and answers with
  // orgId null, so the user can go on to found a company.
  if (!places.some(({ orgId }) => orgId === who.orgId)) who.orgId = places[0]?.orgId
  return signedIn(who, openSession(who))
}

get('/api/public/iosApply', anyone, () => ({ appId: entry.full ? 0 : 1 }))

get('/api/register/sendSMS', anyone, ({ body }) => {
  const mobile = String(body.mobileNum)
  if (!isMobile(mobile)) refuse('手机号格式不正确')
  if (!sendCode(mobile)) refuse('验证码发送过于频繁，请稍后再试')
  return reply('发送成功')
})

post('/api/register/selectActiveOrgByUser', anyone, ({ body }) => {
  const who = byMobile(body.mobile) ?? refuse(204, '尚未注册，请先注册')
  // A code takes precedence when a password is sent as well. It is not used up here, so it still
  // serves a sign-in that follows.
  if (body.smsCaptcha !== undefined) {
    if (!codeFits(who.mobile, body.smsCaptcha)) refuse(211, '验证码不正确')
  } else if (!passwordFits(who, body.pwd)) {
    refuse(205, '手机号或者密码错误')
  }
  setVerified(who)
  return { selectLogin: workplaces(who).length ? 1 : 2 }
})

post('/api/login/loginByMobile', anyone, ({ body }) => {
  const who = byMobile(body.mobile) ?? refuse(213, '尚未注册，请先注册')
  if (!passwordFits(who, body.pwd)) refuse(205, '手机号或者密码错误')
  return signIn(who)
})

post('/api/login/loginByCode', anyone, ({ body }) => {
  const who = byMobile(body.mobile) ?? refuse(213, '尚未注册，请先注册')
  if (!codeFits(who.mobile, body.smsCaptcha)) refuse(211, '验证码不正确')
  useUpCode(who.mobile)
  return signIn(who)
})

// Does not use up the code, since the app sends it again to set the password.
post('/api/register/register', anyone, ({ body }) => {
  const mobile = String(body.mobile)
  // Checked before the lookup, so only a sender with the right code learns that the number is
  // already registered.
  if (!codeFits(mobile, body.smsCaptcha)) refuse(211, '验证码不正确')
  if (byMobile(mobile)) refuse(209, '该手机号已注册，请直接登录')
  setVerified(addPerson({ mobile, realName: `用户${mobile.slice(-4)}` }))
  return reply('注册成功')
})

post('/api/login/pwdReset', anyone, ({ body }) => {
  const who = byMobile(body.mobile) ?? refuse(213, '尚未注册，请先注册')
  const password = String(body.pwd ?? '')
  if (!codeFits(who.mobile, body.smsCaptcha)) refuse(211, '验证码不正确或已失效')
  // Needs a digit, a letter and 6 to 16 characters: abc123 passes, abcdef does not. This comes
  // before useUpCode, so a refused password does not cost the code.
  if (!/^(?=.*\d)(?=.*[a-z]).{6,16}$/i.test(password)) refuse('密码须为6～16位，包含数字和字母')
  useUpCode(who.mobile)
  closeSessionsOf(who)
  who.password = hashed(password)
  return reply('设置成功')
})

post('/api/register/addOrgRegister', anyone, ({ body }) => {
  const who = byMobile(body.mobile)
  // A number that was never verified counts as verified in 1970 and so fails. After 29 minutes
  // founding still works, after 31 it does not.
  if (!who || Date.now() - (verifiedAt.get(who.mobile) ?? 0) > VERIFICATION_LASTS) refuse('请先登录后再创建账套')
  const orgName = textOf(body.orgName)
  if (!orgName) refuse('请输入账套名称')
  const places = workplaces(who)
  // A retry after a lost response succeeds, so that the app can continue with the sign-in.
  if (places.some((company) => company.orgName === orgName && company.phone === who.mobile)) return reply('创建成功')
  // Must follow the retry check, since a retry finds the company that the first request founded.
  if (places.length) refuse('您已有账套，请直接登录')
  if (!isPeriod(body.startPeriod)) refuse('请选择启用时间')
  const company = foundCompany({ orgName, startPeriod: body.startPeriod, contact: who.realName, phone: who.mobile })
  join(company, who, 'cjgly')
  who.orgId = company.orgId
  return reply('创建成功')
})

get('/api/my/quit', anyone, ({ token }) => {
  closeSession(token)
  return reply('退出成功')
})

/** Returns a dummy signature, which the simulated host accepts. */
post('/api/tb/isvddconfig', anyone, () => ({
  agentId: '1', timeStamp: Math.floor(Date.now() / 1000), nonceStr: 'stand-in', signature: 'stand-in',
}))

post('/api/sys/selectSignOrg', ({ company }) => ({ orgId: company.orgId }))

post('/api/sys/switchOrg', ({ user, token, body }) => {
  // The selection is stored in the person, not in the employee that the call carries. The session
  // and its token go on unchanged.
  const who = person(user.id)!
  const company = workplaces(who).find(({ orgId }) => orgId === Number(body.orgId)) ?? refuse('您不能切换到该公司')
  who.orgId = company.orgId
  return signedIn(who, token)
})
