import { chooseAction } from '@/components/document/actions'
import { go } from '@/shell/nav'
import { inFinance } from '@/shell/session'
import { GUARANTEE, kindName, LOAN, offeredKinds, OTHERS, PREPAYMENT } from './records'

export const listTitle = (billType: unknown) =>
  String(billType) === OTHERS ? '其他付款' : billType ? `${kindName(billType)}列表` : undefined

/** Opens the editor for a new advance of a kind. */
const writeNew = (billType: unknown) =>
  Number(billType) === PREPAYMENT
    ? go('advancePayment', { id: -1, sellId: -1 })
    : go('otherSellOrderAdd', { title: `新建${kindName(billType)}`, valueId: Number(billType) })

/** What a list of some kind adds: other payments let the user choose among those of the role. */
export function addTo(billType: unknown) {
  if (String(billType) !== OTHERS) return writeNew(billType)
  const kinds = offeredKinds(inFinance())
  return chooseAction(kinds.map(({ text, value }) => ({ label: text, run: () => writeNew(value) })))
}

/** The lists that have something to add. */
export const canAddTo = (billType: unknown) => [LOAN, PREPAYMENT, GUARANTEE, OTHERS].map(String).includes(String(billType))
