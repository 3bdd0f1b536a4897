/*
 * Turns the billType of a list into its title and into the way a new advance is started from it.
 * The value may be a number or a string, so it is converted before each comparison.
 */
import { chooseAction } from '@/components/document/actions'
import { go } from '@/shell/nav'
import { inFinance } from '@/shell/session'
import { GUARANTEE, kindName, LOAN, offeredKinds, OTHERS, PREPAYMENT } from './records'

export const listTitle = (billType: unknown) =>
  String(billType) === OTHERS ? '其他付款' : billType ? `${kindName(billType)}列表` : undefined

/**
 * The route of the prepayment editor has both ids in its path, so both need a value even for a new
 * prepayment.
 */
const openEditor = (billType: unknown) =>
  Number(billType) === PREPAYMENT
    ? go('advancePayment', { id: -1, sellId: -1 })
    : go('otherSellOrderAdd', { title: `新建${kindName(billType)}`, valueId: Number(billType) })

/** Creates an advance of the kind that the list shows. For other payments, the user chooses a kind first. */
export function addTo(billType: unknown) {
  if (String(billType) !== OTHERS) return openEditor(billType)
  // These kinds start at GUARANTEE, so openEditor never leads to the prepayment editor from here.
  const kinds = offeredKinds(inFinance())
  return chooseAction(kinds.map(({ text, value }) => ({ label: text, run: () => openEditor(value) })))
}

export const canAddTo = (billType: unknown) => [LOAN, PREPAYMENT, GUARANTEE, OTHERS].map(String).includes(String(billType))
