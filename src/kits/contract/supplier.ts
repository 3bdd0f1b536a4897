import { newPayee } from '@/components/document/payee'
import { EMPLOYEE, PARTNER, type PartyKind } from '@/components/pick/records'
import type { SellsOrder } from './records'

export type SuppliedContract = Pick<SellsOrder, 'relatedId' | 'relatedName' | 'subId' | 'subName'> & { relatedType?: PartyKind }

/** Who is paid for a purchase contract, and under which sub-account. */
export function supplierOf({ relatedType, relatedId, relatedName, subId, subName }: SuppliedContract) {
  const kind = Number(relatedType) === EMPLOYEE ? EMPLOYEE : PARTNER
  return Object.assign(newPayee({ kind, id: relatedId, name: relatedName }), { subId: subId ?? '', subName: subName ?? '' })
}
