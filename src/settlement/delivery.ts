import { h } from 'vue'
import { alert } from '@/shell/notice'

const red = (text?: string) => h('span', { class: 'status-refused' }, text)
const grey = (text: string) => h('span', { class: 'status-stopped' }, text)

interface Settled {
  autoDeliver?: number
  sellsOrderNo?: string
  /** The delivered amount. If given, the message shows it instead of the contract number. */
  delivered?: string
}

/** Tells the user after a settlement whether the contract is delivered automatically. */
export async function tellDelivery({ autoDeliver, sellsOrderNo, delivered }: Settled) {
  if (autoDeliver === 2) return alert('该合同不能进行自动交付，请手动进行合同交付')
  if (autoDeliver !== 1) return undefined
  return alert(() => h('div', delivered
    ? ['将自动进行合同交付，交付金额 ', red(delivered), grey(' (不含税)')]
    : ['该合同( ', red(sellsOrderNo), grey(' ) 将自动进行合同交付，在合同交付列表可以查看到改交付记录')]))
}
