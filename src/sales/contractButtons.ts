import { decisions } from '@/components/approval/decisions'
import { offered } from '@/components/document/actions'
import {
  ABORTED, DONE, DRAFT, IN_EXECUTION, REJECTED, UNNAMED, WAITING, type ContractRow,
} from '@/kits/contract/records'
import { can, isMe } from '@/shell/session'
import { isOneOf } from '@/shell/status'

/**
 * Buttons on the card of a contract. Each one opens the contract, most of them with an action that starts there. Only
 * `deliver` opens the form of a delivery instead.
 */
export function contractButtons(contract: ContractRow, open: (action?: string) => unknown) {
  const { status, userId, jsFlag, jfFlag } = contract
  const draft = isOneOf(status, DRAFT, REJECTED)
  const running = isOneOf(status, ...IN_EXECUTION)
  const decide = decisions(contract, open)
  const button = (label: string, action?: string) => ({ label, run: () => open(action) })
  return offered([
    draft && isMe(userId) && button('修改', 'edit'),
    draft && !isMe(userId) && button('查看'),
    ...decide,
    running && !jfFlag && can('rs:deliver:add') && button('交付', 'deliver'),
    running && jsFlag && jfFlag && can('om:sale:finish') && button('完成', 'handleDone'),
    running && !jsFlag !== !jfFlag && can('om:sale:pause') && button('中止', 'handleAbort'),
    status === ABORTED && can('om:sale:resume') && button('开启', 'handleOpen'),
    status === DONE && can('om:sale:continue') && button('续费', 'handleChange2'),
    (status === WAITING || (status === UNNAMED && !decide.length)) && button('查看'),
    running && !jsFlag && can('rs:sale:add') && button('结算', 'handleSettlement'),
  ])
}
