import { chooseAction, offered, type Action, type Actions } from '@/components/document/actions'
import { sendDocument } from '@/components/document/send'
import type { useDocDetail } from '@/components/document/useDocDetail'
import { go } from '@/shell/nav'
import type { ActionOn } from '@/shell/rightsTable'
import { can, isMe } from '@/shell/session'
import { isOneOf } from '@/shell/status'
import type { ContractKind, modes } from './kind'
import { ABORTED, DONE, DRAFT, PURCHASES, REJECTED, RUNNING, WAITING, type ContractStatus, type SellsOrder } from './records'
import { addSurcharge } from './surcharge'

export type Detail = Pick<ReturnType<typeof useDocDetail<SellsOrder>>, 'doc' | 'change' | 'end'>

const RESET = '/api/om/resetSellOrderStatus'
/** The response status that asks for a confirmation, since related documents are still in progress. */
export const UNDER_WAY = 2017

/** The actions on a sales or purchase contract. They need the contract to be loaded. */
export function useContractActions({ docType, editor, rights }: ContractKind, detail: () => Detail) {
  const order = () => detail().doc!
  const id = () => order().sellsOrderId
  const mine = () => isMe(order().userId)

  /** Opens the editor in one of its `modes`; the default is to edit the contract. */
  const open = (type?: keyof typeof modes) => go(editor, { soId: id(), docType, type })

  const question = (action: string) => (statement: string) =>
    `${statement},${action}后将不能对该合同进行后续操作，确定要${action}吗?`
  const reset = (status: ContractStatus, ...texts: [Parameters<Detail['change']>[2], Parameters<Detail['change']>[3]]) =>
    detail().change(RESET, { docType: docType === PURCHASES ? docType : undefined, sellsOrderId: id(), status }, ...texts)
  const finish = () => reset(DONE, (warning) => (warning === UNDER_WAY ? '操作成功' : '已完成！'), question('完成'))
  const abort = () => reset(ABORTED, '中止成功！', question('中止'))
  const reopen = () => reset(RUNNING, '开启成功！', (statement) => `${statement},确定要开启吗?`)

  /** Resets a contract in execution to a draft. A contract that waits for approval stays so until the editor submits it again. */
  async function withdraw() {
    if (order().status !== RUNNING) return open('chehui')
    if (await sendDocument(RESET, { sellsOrderId: id(), status: DRAFT })) open()
  }

  /** If a change is waiting for approval, the server deletes only the change, and says so in its message. */
  const remove = () => detail().end(`是否要删除${order().sellsOrderNo}?`, '/api/om/deleteSellsorder', { sellsOrderId: id() })

  const may = (action: ActionOn<'om:purchase'>) => can(`${rights}:${action}`)
  /** The creator of a purchase contract can always copy it. */
  const mayCopy = () => may('add') || (docType === PURCHASES && mine())
  const actions = {
    change: { label: '变更', run: () => open('biangeng') },
    finish: { label: '完成', run: finish },
    abort: { label: '中止', run: abort },
    copy: { label: '复制', run: () => open('copy') },
    remove: { label: '删除', run: remove },
    edit: { label: '修改', run: () => open() },
    withdraw: { label: '撤回修改', run: withdraw },
    reopen: { label: '开启', run: reopen },
    surcharge: { label: '添加附加费', run: () => addSurcharge(order()) },
  }

  return {
    order,
    id,
    mine,
    may,
    mayCopy,
    open,
    ...actions,

    /** The buttons at the bottom of the page: 更多 for a contract in execution, otherwise the actions for its status. */
    buttons(more: () => Actions, renew: () => unknown): Actions {
      const { status } = order()
      const draft = mine() && isOneOf(status, DRAFT, REJECTED)
      if (status === RUNNING) return [{ label: '更多', run: () => chooseAction(offered(more())) }]
      return [
        mayCopy() && actions.copy,
        draft && actions.remove,
        draft && { ...actions.edit, primary: true },
        status === WAITING && mine() && { ...actions.withdraw, primary: true },
        status === ABORTED && may('resume') && { ...actions.reopen, primary: true },
        status === DONE && may('continue') && { label: '续费', run: renew, primary: true },
      ]
    },

    /** The actions of the creator if the contract is shown in a panel over another document. */
    own({ status }: SellsOrder): Action[] {
      if (isOneOf(status, DRAFT, REJECTED)) return [actions.edit, actions.remove]
      return isOneOf(status, WAITING, RUNNING) ? [actions.withdraw] : []
    },

    /** Actions that start when the page opens, by the route parameter `action` that lists and messages set. */
    start: { edit: () => open(), handleAbort: abort, handleDone: finish, handleOpen: reopen },
  }
}
