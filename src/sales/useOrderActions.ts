/*
 * Offers the actions on a loaded sales contract and decides by status, creator and permission
 * which of them a page shows. `detail` supplies the document along with `change` and `end`, which
 * carry out status changes and closing requests. The helpers read the contract at the moment they
 * run, so they need it to be loaded by then. The result has three entrances: buttons for the foot
 * of the page, a short list for use inside another document, and actions started by name on
 * arrival.
 */
import { h } from 'vue'
import { chooseAction, type Action } from '@/components/document/actions'
import { sendDocument } from '@/components/document/send'
import type { useDocDetail } from '@/components/document/useDocDetail'
import {
  ABORTED, DONE, DRAFT, IN_EXECUTION, REJECTED, RUNNING, WAITING, type SellsOrder,
} from '@/kits/contract/records'
import { addSurcharge } from '@/kits/contract/surcharge'
import { ask, call, listOf, refused } from '@/shell/http'
import { go } from '@/shell/nav'
import { confirm, toast } from '@/shell/notice'
import { can, isMe } from '@/shell/session'

type Detail = Pick<ReturnType<typeof useDocDetail<SellsOrder>>, 'doc' | 'change' | 'end'>

interface Company {
  orgId: number
  orgName: string
}

const RESET = '/api/om/resetSellOrderStatus'
/** The server's question about documents that are still under way. */
const UNDER_WAY = 2017

/** Everything that can be done to a sales contract, once it is there. */
export function useOrderActions(detail: () => Detail) {
  // A function and not a constant, so that an action sees the current document after a reload. The
  // assertion fails to protect a call made before `doc` is set, so callers have to wait for it.
  const order = () => detail().doc!
  const id = () => order().sellsOrderId
  const mine = () => isMe(order().userId)

  const edit = (type?: string) => go('editSalesOrder', { soId: id(), type })

  // Works in two steps: `question('完成')` fixes the verb, and the function it returns puts an
  // opening text in front of the warning.
  const question = (action: string) => (open: string) =>
    `${open},${action}后将不能对该合同进行后续操作，确定要${action}吗?`
  // The types of both texts are taken from the third and fourth parameters of `change`, so they
  // follow its signature.
  const reset = (status: number, ...texts: [Parameters<Detail['change']>[2], Parameters<Detail['change']>[3]]) =>
    detail().change(RESET, { sellsOrderId: id(), status }, ...texts)
  // The success text depends on the code passed in: 2017 gives 操作成功, another value 已完成！.
  const finish = () => reset(DONE, (asked) => (asked === UNDER_WAY ? '操作成功' : '已完成！'), question('完成'))
  const abort = () => reset(ABORTED, '中止成功！', question('中止'))
  const reopen = () => reset(RUNNING, '开启成功！', (late) => `${late},确定要开启吗?`)

  /** A contract in execution first becomes a draft again; one that waits for approval is taken back by its editor. */
  async function withdraw() {
    // No request is sent in this branch; the editor receives 'chehui' and deals with the
    // withdrawal.
    if (order().status !== RUNNING) return edit('chehui')
    // The editor opens after the reset to draft has succeeded; on a falsy result the user stays on
    // the page.
    if (await sendDocument(RESET, { sellsOrderId: id(), status: DRAFT })) edit()
  }

  async function renew() {
    const answer = await call('/api/om/checkoutManySales', { sellsOrderId: id() })
    // Two codes may go on: 200 opens the editor at once, 2017 first shows the server's message as
    // a question. Another code is reported and ends the renewal.
    if (answer.status !== 200 && answer.status !== UNDER_WAY) return refused(answer)
    if (answer.status === 200 || (await confirm(answer.message))) edit('xufei')
  }

  async function remove() {
    if (!(await confirm(`是否要删除${order().sellsOrderNo}?`))) return
    await detail().end('/api/om/deleteSellsorder', { sellsOrderId: id() }, '删除成功')
  }

  function settle() {
    // Checked here because the 结算 button depends on `settlementShow` and the status, and `start`
    // can call this without a button.
    if (!can('rs:sale:add')) return toast('您无此权限！')
    go('saleSettlement', { id: -1, jstype: 1, soId: id() })
  }

  async function changeCompany() {
    const companies = await ask('/api/sys/selectOrg')
    if (!companies) return
    // `Number` is needed for the strict comparison: an `orgId` of '3' would otherwise differ from
    // 3, and the current company would be offered as a target.
    const others = listOf<Company>(companies).filter(({ orgId }) => orgId !== Number(order().orgId))
    if (!others.length) return toast('您没有加入其他公司')
    await chooseAction(others.map((company) => ({ label: company.orgName, run: () => moveTo(company) })))
  }

  async function moveTo({ orgId, orgName }: Company) {
    // `pre-line` keeps the line breaks of the template string, so each numbered hint stays on its
    // own line.
    const text = () => h('div', { style: 'text-align: left; white-space: pre-line' }, [
      '执行主体变更为',
      h('span', { class: 'status-refused' }, orgName),
      `\n提示:
1、该合同将会移动到主体公司，在主体公司执行；
2、该合同的客户将会复制到主体公司；
3、请确保当前销售员、合同自定义字段、产品服务、收款计划与主体公司的设置是否保持一致，如果不一致时，该操作将会失败。`,
    ])
    if (!(await confirm(text, { title: '变更执行主体' }))) return
    await detail().end('/api/om/changeOrderOrg', { sellsOrderId: id(), orgId }, '')
  }

  /** Behind 更多, for a contract in execution. */
  const more = () => [
    can('om:sale:change') && { label: '变更', run: () => edit('biangeng') },
    can('om:sale:finish') && { label: '完成', run: finish },
    can('om:sale:pause') && { label: '中止', run: abort },
    can('om:sale:change') && { label: '变更执行主体', run: changeCompany },
    can('om:purchase:add') && { label: '生成采购单', run: () => go('purchaseEditOrder', { soId: id(), docType: 1 }) },
    can('wh:product:add') && { label: '生成加工单', run: () => go('processingAdd', { soId: id() }) },
    can('om:sale:add') && { label: '复制', run: () => edit('copy') },
    can('om:sale:delete') && { label: '删除', run: remove },
    can('er:er:add') && { label: '添加附加费', run: () => addSurcharge(order()) },
    mine() && { label: '撤回修改', run: withdraw },
  ].filter((action): action is Action => !!action)

  return {
    /** At the foot of the page. */
    buttons(settlementShow = false): (Action | false)[] {
      const { status } = order()
      const draft = mine() && [DRAFT, REJECTED].includes(status)
      // Unmet conditions leave `false` in the array, as the return type says. A creator's own
      // draft gives 复制 (with permission), 删除 and 修改. 更多 requires RUNNING itself, while 结算 accepts
      // the statuses in `IN_EXECUTION`.
      return [
        status === RUNNING && { label: '更多', run: () => chooseAction(more()) },
        status !== RUNNING && can('om:sale:add') && { label: '复制', run: () => edit('copy') },
        draft && { label: '删除', run: remove },
        draft && { label: '修改', run: () => edit('xiugai'), primary: true },
        status === WAITING && mine() && { label: '撤回修改', run: withdraw, primary: true },
        settlementShow && IN_EXECUTION.includes(status) && { label: '结算', run: settle, primary: true },
        status === ABORTED && can('om:sale:resume') && { label: '开启', run: reopen, primary: true },
        status === DONE && can('om:sale:continue') && { label: '续费', run: renew, primary: true },
      ]
    },

    /** What the creator can do from inside another document. */
    own({ status }: SellsOrder): Action[] {
      // Looks at the status alone, so the caller has to make sure that the user is the creator.
      // The actions work on the contract from `detail`, which therefore has to be the one passed
      // in.
      if ([DRAFT, REJECTED].includes(status)) return [{ label: '修改', run: () => edit('xiugai') }, { label: '删除', run: remove }]
      return [WAITING, RUNNING].includes(status) ? [{ label: '撤回修改', run: withdraw }] : []
    },

    /** What a list or a message starts on arrival. */
    start: {
      // The keys are action names that `orderButtons` hands out, such as 'handleDone'; renaming
      // one here cuts off its button.
      edit: () => edit('xiugai'),
      handleSettlement: settle,
      handleAbort: abort,
      handleDone: finish,
      handleChange2: renew,
      handleOpen: reopen,
    },
  }
}
