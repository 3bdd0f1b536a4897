import {
  ABORTED, DONE, DRAFT, IN_EXECUTION, REJECTED, WAITING, type ContractRow,
} from '@/kits/contract/records'
import { can, isMe } from '@/shell/session'

/** A button of a card: it opens the contract and starts this there, or nothing. 交付 leads to the delivery. */
type OrderButton = readonly [label: string, action?: string]

/** What a user can do with a contract from the list. */
export function orderButtons(order: ContractRow): OrderButton[] {
  const { status, userId, verifierUserId, jsFlag, jfFlag } = order
  const draft = [DRAFT, REJECTED].includes(status)
  const running = IN_EXECUTION.includes(status)
  const approver = !!verifierUserId && isMe(verifierUserId)
  const buttons: [shown: boolean, ...OrderButton][] = [
    [draft && isMe(userId), '修改', 'edit'],
    [draft && !isMe(userId), '查看'],
    [approver, '驳回', 'reject'],
    [approver, '同意', 'agree'],
    [running && !jfFlag && can('rs:deliver:add'), '交付', 'deliver'],
    [running && jsFlag && jfFlag && can('om:sale:finish'), '完成', 'handleDone'],
    [running && !jsFlag !== !jfFlag && can('om:sale:pause'), '中止', 'handleAbort'],
    [status === ABORTED && can('om:sale:resume'), '开启', 'handleOpen'],
    [status === DONE && can('om:sale:continue'), '续费', 'handleChange2'],
    [status === WAITING || (status === 5 && !approver), '查看'],
    [running && !jsFlag && can('rs:sale:add'), '结算', 'handleSettlement'],
  ]
  return buttons.filter(([shown]) => shown).map(([, ...button]) => button)
}
