/*
 * Builds the payee from a contract's related party and adds the sub-account, with empty strings
 * where it has none.
 */
import { newPayee } from '@/components/document/payee'
import { EMPLOYEE, PARTNER, type PartyKind } from '@/components/pick/records'
import type { SellsOrder } from './records'

export type SuppliedContract = Pick<SellsOrder, 'relatedId' | 'relatedName' | 'subId' | 'subName'> & { relatedType?: PartyKind }

/** The payee of a purchase contract, with its sub-account. */
export function supplierOf({ relatedType, relatedId, relatedName, subId, subName }: SuppliedContract) {
  // A missing type becomes NaN, which equals nothing, so the payee is a PARTNER.
  const kind = Number(relatedType) === EMPLOYEE ? EMPLOYEE : PARTNER
  return Object.assign(newPayee({ kind, id: relatedId, name: relatedName }), { subId: subId ?? '', subName: subName ?? '' })
}
