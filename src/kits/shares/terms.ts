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

/** A term of a payment plan with something open. */
export interface OpenTerm {
  settlementId: Id
  settlementName?: string
  termName?: string
  /** A fraction of the contract. */
  ration?: Num
  amount?: Num
  /** What is to be settled, and what has been. */
  wjamount?: Num
  yjamount?: Num
}

/** A term with the share that a document takes of it. */
export type TermShare<T extends OpenTerm = OpenTerm> = T & { inputAmount: Num }

export const editedTerm = editedIn<TermShare>(['settlementId', 'inputAmount'], {}, 'settlementId')

export interface TermQuestion {
  /** Reads the terms that are offered. */
  read: () => Promise<Envelope<OpenTerm[]>>
  /** What has to be shared out, to the cent. */
  amount: Num
  /** The terms on which the document holds a share. */
  held?: Pick<TermShare, 'settlementId' | 'inputAmount'>[]
}

/** Lets the user tick the terms that take up an amount: the first takes what it can, the next what is left. */
export const shareOverTerms = <T extends OpenTerm = OpenTerm>(question: TermQuestion) =>
  openCover(TermPanel, question, '关联付款计划') as Promise<TermShare<T>[] | undefined>

/** What is not linked yet, or too much, as a form names what it lacks: its terms take up its amount to the cent. */
export const toLink = (rest: number): Needs =>
  ({ [`付款计划（${rest < 0 ? '多' : '待'}关联${moneyFormat(Math.abs(rest))}）`]: !rest })

/** The terms of a purchase contract that are not settled. `settlement` 3 offers automatic ones ahead of their time. */
export const termsOfContract = (soId: Id, settlement: 2 | 3 = 2) => async () => {
  const answer = await readContract(soId, { docType: PURCHASES, settlement })
  const terms = listOf<OpenTerm>(recordOf<{ sevo: OpenTerm[] }>(answer.data)?.sevo)
  return { ...answer, data: terms.filter(({ amount, yjamount }) => difference(amount, yjamount) !== 0) }
}

/** The terms that an expense report or a purchase settlement has settled. */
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
