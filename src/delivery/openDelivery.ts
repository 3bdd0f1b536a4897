import { go } from '@/shell/nav'
import { allowed } from '@/shell/session'
import type { DeliveryRow } from './records'

/** Opens a delivery or a return. `action` is the action to start there, if a button of the card was tapped. */
export function openDelivery({ deliverId, referDeliverId }: Pick<DeliveryRow, 'deliverId' | 'referDeliverId'>, action?: string) {
  if (!allowed('rs:deliver:view')) return
  if (referDeliverId) go('reverseDeliverEdit', { deliverId, edit: 1, action })
  else go('deliverEdit', { id: deliverId, action })
}
