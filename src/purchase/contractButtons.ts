/*
 * Builds the row of buttons for one contract from its status, its owner, its `jfFlag` and the
 * permissions of the current user. Conditions that fail leave a falsy value in the array where the
 * button would be.
 */
import { decisions } from '@/components/approval/decisions'
import type { Actions } from '@/components/document/actions'
import { ABORTED, DONE, DRAFT, REJECTED, RUNNING, UNNAMED, WAITING, type ContractRow } from '@/kits/contract/records'
import { can, isMe } from '@/shell/session'
import { isOneOf } from '@/shell/status'

/**
 * Buttons on the card of a contract. Each one opens the contract, most of them with an action that starts there. Only
 * `handleOpen` runs in the list.
 */
export function contractButtons(contract: ContractRow, open: (action?: string) => unknown): Actions {
  const { status, userId, jfFlag } = contract
  const draft = isOneOf(status, DRAFT, REJECTED)
  const running = status === RUNNING
  // Kept in a variable because it is used twice: its buttons are spread into the list, and 查看 is
  // offered to a waiting contract only if there are none.
  const decide = decisions(contract, open)
  // Without an action, `open` receives undefined and the contract is opened with nothing started.
  const button = (label: string, action?: string) => ({ label, run: () => open(action) })
  // `jfFlag === false` is stricter than `!jfFlag`: a running contract whose flag is undefined gets
  // 预付 but not 中止.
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
