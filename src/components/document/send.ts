import { reactive } from 'vue'
import { call, recordOf, refused, type Envelope } from '@/shell/http'
import { alert, confirm, toast } from '@/shell/notice'

/** The server has doubts and asks; these answers carry the user's yes. */
const FORCE: Record<number, number> = { 1001: 1, 2012: 1, 2017: 2 }
const OVER_BUDGET = 308

/** How often something was saved or changed, and how often that was refused: then somebody else may have been quicker. */
export const saves = reactive({
  count: 0,
  refusals: 0,
  /** What the server said at the last refusal. */
  reason: '',
})

/** Says so, with what the server had against it. */
export const countRefusal = (reason = '') => void Object.assign(saves, { refusals: saves.refusals + 1, reason })

/** Whenever this has changed, what is shown may be out of date: lists, details and open sections read it again. */
export const dataVersion = () => saves.count + saves.refusals

/** A success, and the first doubt that the user had to put aside for it. */
export type Sent<T> = Envelope<T> & { asked?: number }

/**
 * Saves, submits or changes a document. Where the server asks before it goes on, the user decides and the same body is
 * sent again. Answers with a success only: everything else has been told by then, and nothing was saved.
 */
export async function sendDocument<T = unknown>(
  path: string,
  body: object = {},
  /** Turns what the server states into the question. */
  question = (statement: string) => statement,
  lost?: (text: string) => unknown,
): Promise<Sent<T> | undefined> {
  const answer = await call<T>(path, body, { changes: true, lost })
  const { status, message } = answer
  // Without an answer it may have been saved all the same: that counts as both.
  if (status === 200 || !status) saves.count++
  if (status === 200) return answer

  async function again(yes: object) {
    const sent = await sendDocument<T>(path, { ...body, ...yes }, question, lost)
    return sent && { ...sent, asked: status }
  }
  // Whoever has gone over the budget already is not asked again.
  if (status === OVER_BUDGET && !('excessSubmit' in body)) {
    const mayExceed = String(recordOf<{ excessSubmit?: number | string }>(answer.data)?.excessSubmit) === '0'
    if (!mayExceed) await alert(message)
    else if (await confirm(message, { confirm: '继续提交' })) return again({ excessSubmit: true })
  } else if (FORCE[status]) {
    const force = FORCE[status]
    const text = force === 1 ? question(String(answer.data ?? message)) : message
    if (await confirm(text)) return again({ force })
  } else {
    countRefusal(message)
    refused(answer)
  }
  return undefined
}

/**
 * Asks the user, sends the change and tells of its success: by this text or, without one, by what the server says.
 * `confirmAndSend('确认要删除吗？', '/api/rs/delRecei', { receivableId }, '删除成功')`
 */
export async function confirmAndSend<T = unknown>(
  /** Or, where a question needs more than its text, what the user has said to it. */
  question: string | Promise<boolean>,
  path: string,
  body: object,
  success?: string,
) {
  const sure = await (typeof question === 'string' ? confirm(question) : question)
  const sent = sure ? await sendDocument<T>(path, body) : undefined
  if (sent) toast(success ?? sent.message)
  return sent
}
