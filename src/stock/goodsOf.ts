/*
 * Turns a stock draft and its movement into the settings for the goods lines of a form. The kind
 * of the draft decides between two exclusive sets of rules: one for cost adjustments, one for
 * goods that move. Titles, warehouse, project and the locks on lines are common to both.
 */
import { h } from 'vue'
import { product } from '@/components/decimal'
import { moneyMask } from '@/components/document/money'
import { OF_PURCHASE } from '@/kits/attributes/records'
import { stockKindOf } from '@/kits/goods/kindTable'
import { IN } from '@/kits/goods/records'
import type { GoodsSettings } from '@/kits/goods/settings'
import { priceText } from '@/shell/format'
import { lockWhile } from '@/shell/http'
import { onHandIn } from './api'
import CostCells from './CostCells.vue'
import { MONEY, type Movement } from './directions'
import { pricesTyped, revalued, type DraftLine, type StockDraft } from './form'
import { TO_CONFIRM } from './records'

const ANYTHING = { stock: 1, cg: -1 }

/** Line settings of a cost adjustment, which changes the value of goods without moving them. */
function revaluation({ whId, projectId }: StockDraft, raises: boolean): Partial<GoodsSettings<DraftLine>> {
  const [money, price] = [moneyMask(MONEY), moneyMask(MONEY, priceText)]
  return {
    products: ANYTHING,
    average: true,
    cells: (props: object) => h(CostCells, { ...props, raises } as InstanceType<typeof CostCells>['$props']),
    // The amount is derived, so it is written back onto the line itself; `void` keeps the result
    // of the assignment from being returned.
    follow: (line) => void (line.amount = revalued(line)),
    // The empty string needs its own test, because Number('') is 0 and would pass as a price. The
    // negated comparison also catches undefined: Number gives NaN, and NaN >= 0 is false. A price
    // of 0 is accepted.
    fault: ({ serviceId, afterPrice }) => (!serviceId || afterPrice === '' || !(Number(afterPrice) >= 0)) && '请填写完整！',
    card: ({ afterPrice, whStock, amount }) => [
      ['调整后单价', price(afterPrice)],
      ['调整后金额', money(product(afterPrice, whStock))],
      ['调整金额', money(amount)],
    ],
    // Lock the form while the stock on hand is loading, since the amounts depend on it.
    stock: {
      on: [whId, projectId], fields: ['whStock'], read: (serviceIds) => lockWhile(onHandIn(serviceIds, whId, projectId)),
    },
  }
}

export function goodsOf(draft: StockDraft, { direction, word, tooMuch }: Movement): GoodsSettings<DraftLine> {
  const { whId, projectId, sellsOrderId, status, referId } = draft
  const { revalues, free, contract } = stockKindOf(draft)
  const ofPurchase = contract === 'purchase'
  const comesIn = direction === IN
  return {
    title: `${word}明细`,
    quantity: `${word}数量`,
    price: `${word}单价`,
    amount: `${word}金额`,
    money: MONEY,
    whId,
    projectId,
    notRemovable: status === TO_CONFIRM,
    fixed: !!referId,
    ...(revalues ? revaluation(draft, comesIn) : {
      products: free ? ANYTHING : undefined,
      average: free,
      atLeastOne: true,
      priceTyped: pricesTyped(draft, direction) && 'required',
      attributes: comesIn ? 'typed' : 'lots',
      // Only incoming goods of a purchase contract refer to a contract line, and only if both ids
      // are set. The contract's id, `sellsOrderId`, goes out as `inventoryId`.
      contract: ({ detailId }) =>
        comesIn && ofPurchase && detailId && sellsOrderId
          ? { detailId, inventoryId: sellsOrderId, type: OF_PURCHASE }
          : undefined,
      most: ({ most }) => most,
      tooMuch,
    }),
  }
}
