import { decisions } from '@/components/approval/decisions'
import type { Actions } from '@/components/document/actions'
import { ABORTED, DONE, DRAFT, REJECTED, RUNNING, UNNAMED, WAITING, type ContractRow } from '@/kits/contract/records'
import { can, isMe } from '@/shell/session'
import { isOneOf } from '@/shell/status'

/**
 * What a user can do with a contract from the list. Each button opens the contract and starts an action there, or nothing;
 * `handleOpen` needs no look at it.
 */
export function contractButtons(contract: ContractRow, open: (action?: string) => unknown): Actions {
  const { status, userId, jfFlag } = contract
  const draft = isOneOf(status, DRAFT, REJECTED)
  const running = status === RUNNING
  const decide = decisions(contract, open)
  const button = (label: string, action?: string) => ({ label, run: () => open(action) })
  return [
    running && jfFlag === false && can('om:purchase:pause') && button('中止', 'handleAbort'),
    draft && isMe(userId) && button('修改', 'edit'),
    draft && !isMe(userId) && button('查看'),
    ...decide,
    running && !jfFlag && button('预付', 'prepaidTo'),
    running && jfFlag && can('om:purchase:finish') && button('完成', 'handleDone'),
    status === ABORTED && can('om:purchase:resume') && button('开启', 'handleOpen'),
    status === DONE && can('om:purchase:continue') && button('续费', 'handleChange2'),
    isOneOf(status, WAITING, UNNAMED) && !decide.length && button('查看'),
    running && !jfFlag && can('es:purchase:new') && button('结算', 'expenseTo'),
  ]
}
