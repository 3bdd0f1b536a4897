import { messageSource } from './docKinds'
import { call, showError } from './http'
import { go, hasRoute, leaveFor, type Params } from './nav'
import type { RouteName } from './routeTable'
import { staleGuard } from './visits'

/** Parses the query of a link. The first value of each key counts; empty values are ignored. */
function parseQuery(link: string) {
  const keys = new Map<string, string>()
  for (const pair of link.slice(link.indexOf('?') + 1).split('&')) {
    const [key, value] = pair.split('=')
    if (link.includes('?') && value && !keys.has(key)) keys.set(key, value)
  }
  return keys
}

interface Target {
  route: string
  params?: Params
}

const advance = (valueId: number, typeName: string): Target =>
  ({ route: 'otherSellOrderAdd', params: { title: `新建${typeName}`, valueId } })

/** New documents and lists that a link opens by its parameter `type`. */
const messageLinkTypeRoutes: Record<number, (status?: string) => Target> = {
  16: () => ({ route: 'processingAdd', params: { type: '1', title: '内部加工单' } }),
  2: () => ({ route: 'processingAdd', params: { type: '2', title: ' 来料加工单' } }),
  3: () => ({ route: 'processingAdd', params: { type: '3', title: '委外加工单' } }),
  7: (status) => ({ route: 'expense', params: { erType: '7', title: '采购结算列表', ...(status && { status }) } }),
  4: () => ({ route: 'projectSetting', params: { id: -1 } }),
  5: () => ({ route: 'allocationEdit', params: { id: -1 } }),
  8: () => ({ route: 'advancePayment', params: { id: -1, sellId: -1 } }),
  9: () => ({ route: 'inInventoryEdit', params: { id: -1, type: 3 } }),
  10: () => ({ route: 'outInventoryEdit', params: { id: -1, type: 3 } }),
  11: () => ({ route: 'procurementHasOrder', params: { id: -1, soId: -1 } }),
  12: () => ({ route: 'addOtherExpenses', params: { id: -1 } }),
  13: () => ({ route: 'reimbursement', params: { title: '费用报销', id: '-1' } }),
  14: () => advance(4, '保证金'),
  15: () => advance(1, '员工借款'),
}

function targetOf(link: string): Target {
  const keys = parseQuery(link)
  const [route = 'Home', id] = (keys.get('link') ?? 'Home').split('/')
  const [index, date, status] = [keys.get('index'), keys.get('date'), keys.get('status')]

  if (!keys.has('msgId')) {
    if (date && !status) return { route, params: { nowDate: date, id } }
    if (index) return { route, params: { index, id } }
    if (keys.has('billType')) return { route: 'otherSellOrder', params: { billType: '1', title: '员工借款列表' } }
    if (keys.has('type')) {
      const known = messageLinkTypeRoutes[Number(keys.get('type'))]
      return known ? known(status) : { route: 'expense', params: { erType: '6', title: '费用报销' } }
    }
    if (status) return { route, params: { ...(date && { nowDate: date }), status, id } }
  }
  if (route === 'regist') return { route, params: { invoiceId: id, show: false } }
  if (route.includes('myWages')) return { route: 'mySalary' }
  return { route, params: { id } }
}

/** Passes the message id to the inbox, which asks the server about it: some documents can only be approved on a computer. */
const openScreen = (route: RouteName, params: Params | undefined, msgId: unknown) =>
  go(route, route === 'billDocument' ? { ...params, msgId } : params)

/** Opens the screen of a push message. A message with an id is marked as read first. */
export async function goMessageLink(link: string) {
  if (!link) return
  const msgId = parseQuery(link).get('msgId')
  if (msgId) {
    const isCurrent = staleGuard()
    const answer = await call('/api/sys/readMessage', { delList: [msgId] })
    if (answer.status !== 200) return showError(answer)
    if (!isCurrent()) return
  }
  const { route, params } = targetOf(link)
  if (!hasRoute(route)) return
  // Opening Home ends all open screens, so this may ask about unsaved changes.
  if (route === 'Home') await leaveFor(route, params)
  else openScreen(route, params, msgId)
}

interface BusinessMessage {
  source?: number | string
  targetId?: unknown
  msgId?: unknown
}

/** Opens the document of a message in the message centre. */
export function goMessageSource({ source, targetId, msgId }: BusinessMessage) {
  const target = messageSource(Number(source), targetId)
  if (target && hasRoute(target.route)) openScreen(target.route, target.params, msgId)
}
