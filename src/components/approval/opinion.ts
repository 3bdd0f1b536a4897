import { reactive } from 'vue'
import { openSheet } from '@/shell/covers'
import { lazy } from '@/shell/lazy'
import type { Attachment } from '../files/attachment'
import type { Employee } from '../pick/records'

const OpinionBox = lazy(() => import('./OpinionBox.vue'))

export interface Opinion {
  text: string
  fjList: Attachment[]
  /** The users to notify of a comment. If empty, the server notifies the creator of the document. */
  receivers: Employee[]
}

export interface OpinionQuestion {
  title: string
  required?: boolean
  placeholder?: string
  rows?: number
  /** Hides the attachments. */
  bare?: boolean
  /** Lets the user choose who is notified. */
  receivers?: boolean
}

export const newOpinion = (): Opinion => reactive({ text: '', fjList: [], receivers: [] })

/**
 * Asks for a text with attachments; returns nothing if the user cancels. The input is kept in `draft`, so that a retry after a
 * failed request starts with it.
 */
export const askOpinion = (question: OpinionQuestion, draft = newOpinion()) =>
  openSheet(OpinionBox, { question, draft })

/** Asks an approver for an opinion, and returns it with the decision as fields of the request. */
export async function askDecision(agrees: boolean, draft?: Opinion) {
  const opinion = await askOpinion(
    { title: agrees ? '同意意见' : '驳回意见', required: !agrees, placeholder: '请输入意见' },
    draft,
  )
  return opinion && { status: agrees ? 1 : 2, backMessage: opinion.text, fjList: opinion.fjList }
}
