/*
 * Adds what is special to sales contracts, namely renewal, settlement and the move to another
 * company, to the actions that `useContractActions` supplies. Both work on the same `detail`,
 * which must hold a loaded contract when an action runs. Actions that wait for the server take a
 * guard first and stop if it no longer holds afterwards. The returned object merges the shared
 * buttons and start actions with the ones defined here.
 */
import { h } from 'vue'
import { chooseAction } from '@/components/document/actions'
import { IN_EXECUTION, SALES } from '@/kits/contract/records'
import { UNDER_WAY, useContractActions, type Detail } from '@/kits/contract/useContractActions'
import { askRows, call, showError } from '@/shell/http'
import { go } from '@/shell/nav'
import { confirm, toast } from '@/shell/notice'
import { can, sameId } from '@/shell/session'
import { isOneOf } from '@/shell/status'
import { staleGuard } from '@/shell/visits'
import { saleContract } from './contractKind'

interface Company {
  orgId: number
  orgName: string
}

/** Actions for a loaded sales contract. */
export function useSaleActions(detail: () => Detail) {
  const contract = useContractActions(saleContract, detail)
  const { order, id, may } = contract

  async function renew() {
    // Has to be taken before the request, since it marks the point that `isCurrent` compares with.
    // Without the check a late answer could open the editor over whatever the user is doing by
    // then.
    const isCurrent = staleGuard()
    const answer = await call('/api/om/checkoutManySales', { sellsOrderId: id() })
    if (!isCurrent()) return
    // `UNDER_WAY` is no failure here: its message becomes the question below.
    if (answer.status !== 200 && answer.status !== UNDER_WAY) return showError(answer)
    if (answer.status === 200 || (await confirm(answer.message))) contract.open('xufei')
  }

  function settle() {
    if (!can('rs:sale:add')) return toast('您无此权限！')
    go('saleSettlement', { id: -1, jstype: 1, soId: id() })
  }

  async function changeCompany() {
    const isCurrent = staleGuard()
    const companies = await askRows<Company>('/api/sys/selectOrg')
    // Ends without a message if there are no rows to work with or the guard no longer holds; an
    // empty array goes on to the toast.
    if (!companies || !isCurrent()) return
    const others = companies.filter(({ orgId }) => !sameId(orgId, order().orgId))
    if (!others.length) return toast('您没有加入其他公司')
    await chooseAction(others.map((company) => ({ label: company.orgName, run: () => moveTo(company) })))
  }

  async function moveTo({ orgId, orgName }: Company) {
    const text = () => h('div', { style: 'text-align: left; white-space: pre-line' }, [
      '执行主体变更为',
      h('span', { class: 'status-refused' }, orgName),
      `\n提示:
1、该合同将会移动到主体公司，在主体公司执行；
2、该合同的客户将会复制到主体公司；
3、请确保当前销售员、合同自定义字段、产品服务、收款计划与主体公司的设置是否保持一致，如果不一致时，该操作将会失败。`,
    ])
    // Hands over the pending dialog, not its answer, so waiting for the user is left to `end`.
    await detail().end(confirm(text, { title: '变更执行主体' }), '/api/om/changeOrderOrg', { sellsOrderId: id(), orgId }, '')
  }

  /** Menu 更多 of a contract in execution. */
  const more = () => [
    may('change') && contract.change,
    may('finish') && contract.finish,
    may('pause') && contract.abort,
    may('change') && { label: '变更执行主体', run: changeCompany },
    can('om:purchase:add') && { label: '生成采购单', run: () => go('purchaseEditOrder', { soId: id(), docType: SALES }) },
    can('wh:product:add') && { label: '生成加工单', run: () => go('processingAdd', { soId: id() }) },
    may('add') && contract.copy,
    may('delete') && contract.remove,
    can('er:er:add') && contract.surcharge,
    contract.mine() && contract.withdraw,
  ]

  // The local `handleSettlement` and `handleChange2` follow the spread and so replace entries of
  // the same name in `contract.start`.
  return {
    /** Buttons at the foot of the page. */
    buttons: (settlementShow = false) => [
      ...contract.buttons(more, renew),
      settlementShow && isOneOf(order().status, ...IN_EXECUTION) && { label: '结算', run: settle, primary: true },
    ],
    own: contract.own,
    start: { ...contract.start, handleSettlement: settle, handleChange2: renew },
  }
}
