import { difference, type Num } from '@/components/decimal'
import { editedIn } from '@/components/document/conflicts'
import type { Needs } from '@/components/document/lacking'
import { openCover } from '@/shell/covers'
import { moneyFormat } from '@/shell/format'
import { call, listOf, recordOf, type Envelope } from '@/shell/http'
import { lazy } from '@/shell/lazy'
import { readContract } from '../contract/api'
import { PURCHASES } from '../contract/records'

const TermPanel = lazy(() => import('./TermPanel.vue'))

type Id = number | string

/** A term of a payment plan with an open amount. */
export interface OpenTerm {
  settlementId: Id
  settlementName?: string
  termName?: string
  /** Part of the contract amount, as a fraction. */
  ration?: Num
  amount?: Num
  /** Still to be settled. */
  wjamount?: Num
  /** Settled so far. */
  yjamount?: Num
}

/** A term with the amount that a document allocates to it. */
export type TermShare<T extends OpenTerm = OpenTerm> = T & { inputAmount: Num }

export const editedTerm = editedIn<TermShare>(['settlementId', 'inputAmount'], {}, 'settlementId')

export interface TermQuestion {
  /** Loads the terms to choose from. */
  read: () => Promise<Envelope<OpenTerm[]>>
  /** Has to be allocated completely, to the cent. */
  amount: Num
  /** The current shares of the document: these terms are ticked at the start. */
  held?: Pick<TermShare, 'settlementId' | 'inputAmount'>[]
}

/** Lets the user tick the terms that cover an amount. The first one takes as much as is open on it, the next one the rest. */
export const shareOverTerms = <T extends OpenTerm = OpenTerm>(question: TermQuestion) =>
  openCover(TermPanel, question, '关联付款计划') as Promise<TermShare<T>[] | undefined>

/** Form requirement that the terms cover the amount to the cent. Its label shows the difference, missing or excess. */
export const missingTerms = (rest: number): Needs =>
  ({ [`付款计划（${rest < 0 ? '多' : '待'}关联${moneyFormat(Math.abs(rest))}）`]: !rest })

/** Loads the open terms of a purchase contract. `settlement` 3 includes automatically settled terms, to settle them early. */
export const termsOfContract = (soId: Id, settlement: 2 | 3 = 2) => async () => {
  const answer = await readContract(soId, { docType: PURCHASES, settlement })
  const terms = listOf<OpenTerm>(recordOf<{ sevo: OpenTerm[] }>(answer.data)?.sevo)
  return { ...answer, data: terms.filter(({ amount, yjamount }) => difference(amount, yjamount) !== 0) }
}

/** Loads the terms that an expense report or a purchase settlement has settled. */
export const termsOfReport = (erId: Id) => async () => {
  const answer = await call('/api/es/ErOnlyOne', { erId }, { quiet: true })
  const terms = listOf<OpenTerm & { ratio: Num; alreadyAmount: Num; shouldAmount: Num }>(
    recordOf<{ settlements: unknown }>(answer.data)?.settlements)
  return {
    ...answer,
    data: terms.map((term) => ({
      ...term, termName: term.settlementName, ration: term.ratio, yjamount: term.alreadyAmount, wjamount: term.shouldAmount,
    })),
  }
}
