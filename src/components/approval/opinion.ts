import { reactive } from 'vue'
import { openSheet } from '@/shell/covers'
import { lazy } from '@/shell/lazy'
import type { Attachment } from '../files/attachment'
import type { Employee } from '../pick/records'

const OpinionBox = lazy(() => import('./OpinionBox.vue'))

export interface Opinion {
  text: string
  fjList: Attachment[]
  /** Who is told of a comment; without any, the creator of the document. */
  receivers: Employee[]
}

export interface OpinionQuestion {
  title: string
  required?: boolean
  placeholder?: string
  rows?: number
  /** Takes no attachments. */
  bare?: boolean
  /** Lets the user say who is told. */
  receivers?: boolean
}

export const newOpinion = (): Opinion => reactive({ text: '', fjList: [], receivers: [] })

/**
 * Asks for a text with attachments; answers nothing when the user gives up. What was written stays in `draft`, so that
 * the next try after a refusal begins with it.
 */
export const askOpinion = (question: OpinionQuestion, draft = newOpinion()) =>
  openSheet(OpinionBox, { question, draft })

/** Asks an approver for the opinion on a decision, and answers both as they are sent. */
export async function askDecision(agrees: boolean, draft?: Opinion) {
  const opinion = await askOpinion(
    { title: agrees ? '同意意见' : '驳回意见', required: !agrees, placeholder: '请输入意见' },
    draft,
  )
  return opinion && { status: agrees ? 1 : 2, backMessage: opinion.text, fjList: opinion.fjList }
}
