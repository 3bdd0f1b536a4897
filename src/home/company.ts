import { showError } from '@/shell/http'
import { toast } from '@/shell/notice'
import { applySession, sameId, useSession } from '@/shell/session'
import { emptyStores } from '@/shell/store'
import { signedInCompany, switchOrg } from './api'

/** Switches the current company, in the app and on the server. Returns false if that failed. */
export async function switchCompany(orgId: unknown) {
  const answer = await switchOrg(orgId)
  if (answer.status !== 200 || !answer.data?.token) {
    showError(answer.status === 200 ? { status: 500, message: '切换失败，请稍后再试' } : answer)
    return false
  }
  // Drafts and cached data belong to the previous company.
  emptyStores()
  applySession(answer.data)
  return true
}

/** Adopts a switch of the company that was made elsewhere, and then reloads the page. */
export async function resyncCompany() {
  const answer = await signedInCompany()
  if (answer.status !== 200) return showError(answer)
  const { orgId } = answer.data ?? {}
  if (!orgId || sameId(orgId, useSession().currentUser.orgId)) return
  toast('当前操作公司已切换')
  if (await switchCompany(orgId)) location.reload()
}
