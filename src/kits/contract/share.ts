import { dateFormat } from '@/shell/format'
import { ddShareWithImage } from '@/shell/host/dd'
import { useSession } from '@/shell/session'
import { API_ORIGIN, settings } from '@/shell/settings'
import type { SellsOrder } from './records'

type Shared = Pick<SellsOrder, 'sellsOrderId' | 'sellsOrderNo' | 'sellsOrderAbstract' | 'userName' | 'signTime'>

/** Shares a link to the contract in the host app. `amount` must be masked if the user may not see it. */
export function shareContract(kind: string, route: string, contract: Shared, amount: string) {
  const { sellsOrderId, sellsOrderNo, sellsOrderAbstract, userName, signTime } = contract
  const { corpId, currentUser } = useSession()
  const [corp, org] = [corpId, currentUser.orgId ?? ''].map(encodeURIComponent)
  const keys = `dd_nav_bgcolor=FF3296FA&corpId=${corp}&link=${route}/${sellsOrderId}&orgId=${org}`
  const text = [sellsOrderAbstract, userName, dateFormat(signTime), amount].join('|')
  void ddShareWithImage(1, `${API_ORIGIN}${settings.webPath}?${keys}`, `${kind}${sellsOrderNo}`, text).catch(() => undefined)
}
