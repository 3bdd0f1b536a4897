import { ABORTED, DONE, DRAFT, REJECTED, RUNNING, WAITING, type ContractRow } from '@/kits/contract/records'
import { can, isMe } from '@/shell/session'

/** A button of a card: it opens the contract and starts this there, or nothing. 开启 needs no look at it. */
type ContractButton = readonly [label: string, action?: string]

/** What a user can do with a contract from the list. */
export function contractButtons({ status, userId, verifierUserId, jfFlag }: ContractRow): ContractButton[] {
  const draft = [DRAFT, REJECTED].includes(status)
  const running = status === RUNNING
  const approver = !!verifierUserId && isMe(verifierUserId)
  const buttons: [shown: boolean, ...ContractButton][] = [
    [running && jfFlag === false && can('om:purchase:pause'), '中止', 'handleAbort'],
    [draft && isMe(userId), '修改', 'edit'],
    [draft && !isMe(userId), '查看'],
    [approver, '驳回', 'reject'],
    [approver, '同意', 'agree'],
    [running && !jfFlag, '预付', 'prepaidTo'],
    [running && jfFlag && can('om:purchase:finish'), '完成', 'handleDone'],
    [status === ABORTED && can('om:purchase:resume'), '开启', 'handleOpen'],
    [status === DONE && can('om:purchase:continue'), '续费', 'handleChange2'],
    [[WAITING, 5].includes(status) && !approver, '查看'],
    [running && !jfFlag && can('es:purchase:new'), '结算', 'expenseTo'],
  ]
  return buttons.filter(([shown]) => shown).map(([, ...button]) => button)
}
