import { PARTNER } from '@/components/pick/records'
import { readContract } from '@/kits/contract/api'
import type { SellsOrder } from '@/kits/contract/records'
import { SALES } from '@/kits/contract/records'
import { listOf, recordOf, type Envelope } from '@/shell/http'
import { readSettlement, settleableTerms } from './api'
import { newLine, refundOf, storedSettlement, type SettlementDraft } from './draft'
import { kindName, RECEIVABLE, REFUND, type Settlement, type SettlementKind, type Term } from './records'

/** The route parameters of the settlement editor. */
export interface Opening {
  /** The settlement to edit, or -1. If `jstype` is `REFUND` and this is a receivable settlement, a refund of it is created. */
  id: number
  jstype: SettlementKind
  /** The contract to settle with a new settlement, or -1. */
  soId: number
  /** The contract of the term `settlementId`. */
  sellsOrderId: number
  /** The term to settle with a new settlement. */
  settlementId: number
  /** The term has automatic settlement, but is settled early. */
  isSettlement: boolean
}

export type SettledContract = Pick<
  SellsOrder, 'sellsOrderId' | 'sellsOrderNo' | 'relatedId' | 'relatedName' | 'subId' | 'subName' | 'autoDeliver'
>

/** The fields that a settlement copies from its contract. */
export const ofContract = ({
  sellsOrderId, sellsOrderNo, relatedId, relatedName, subId, subName, autoDeliver,
}: SettledContract) => ({ sellsOrderId, sellsOrderNo, relatedId, relatedName, relatedType: PARTNER, subId, subName, autoDeliver })

export const subjectOf = ({ sellsOrderAbstract }: Pick<SellsOrder, 'sellsOrderAbstract'>) => `${sellsOrderAbstract ?? ''}结算`

type Opened = Envelope<Partial<SettlementDraft> | undefined>

async function fromSettlement({ id, jstype }: Partial<Opening>): Promise<Opened> {
  const answer = await readSettlement(id)
  const stored = recordOf<Settlement>(answer.data)
  const createsRefund = Number(jstype) === REFUND && stored?.jstype === RECEIVABLE
  return { ...answer, data: stored && (createsRefund ? refundOf : storedSettlement)(stored) }
}

async function fromContract(soId: number): Promise<Opened> {
  const answer = await readContract(soId, { docType: SALES, settlement: 2 })
  const contract = recordOf<SellsOrder>(answer.data)
  return { ...answer, data: contract && { ...ofContract(contract), subject: subjectOf(contract) } }
}

async function fromTerm({ sellsOrderId = -1, settlementId, isSettlement }: Partial<Opening>): Promise<Opened> {
  const query = { jstype: RECEIVABLE, sellsOrderId, settlementId, advanceAccount: !!isSettlement } as const
  const [contract, terms] = await Promise.all([fromContract(sellsOrderId), settleableTerms(query)])
  const refused = [contract, terms].find(({ status }) => status !== 200)
  if (refused) return { ...refused, data: undefined }
  const [term] = listOf<Term>(terms.data)
  if (!term) return { status: 500, message: '该收款计划已结算', data: undefined }
  const settlementList = [newLine(term, RECEIVABLE)]
  return { ...contract, data: { ...contract.data, settlementId, settlementList, jstypeName: kindName(RECEIVABLE) } }
}

const given = (id?: number): id is number => id !== undefined && String(id) !== '-1'

/** Returns the function that loads the initial data of the editor, or false if the form starts blank. */
export function openSettlement(opening: Partial<Opening>) {
  if (given(opening.id)) return () => fromSettlement(opening)
  if (given(opening.sellsOrderId)) return () => fromTerm(opening)
  const { soId } = opening
  return given(soId) && (() => fromContract(soId))
}
