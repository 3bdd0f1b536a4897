import { reactive } from 'vue'
import { call, recordOf, showError, type Envelope } from '@/shell/http'
import { alert, confirm, toast } from '@/shell/notice'

/** Status codes of warnings, each with the value of `force` that confirms it. */
const FORCE: Record<number, number> = { 1001: 1, 2012: 1, 2017: 2 }
const OVER_BUDGET = 308

/** Counts saved and rejected changes. A rejection may mean that another user has changed the data. */
export const saves = reactive({
  count: 0,
  refusals: 0,
  /** The server's message for the last rejection. */
  reason: '',
})

/** Counts a rejected change, so that lists and details reload. */
export const countRefusal = (reason = '') => void Object.assign(saves, { refusals: saves.refusals + 1, reason })

/** Increases when displayed data may be stale: lists, details and open sections then reload. */
export const dataVersion = () => saves.count + saves.refusals

/** A successful response. `asked` is the status code of the first warning that the user has confirmed. */
export type Sent<T> = Envelope<T> & { asked?: number }

/**
 * Saves, submits or changes a document. If the server asks for a confirmation, the user decides, and the same body is sent again.
 * Returns nothing if the user declines or the change fails; the error has then been shown.
 */
export async function sendDocument<T = unknown>(
  path: string,
  body: object = {},
  /** Turns the server's warning into a question. */
  question = (statement: string) => statement,
  /** Tells the user that the answer was lost, instead of a plain alert. */
  lost?: (text: string) => unknown,
): Promise<Sent<T> | undefined> {
  const answer = await call<T>(path, body, { changes: true, lost })
  const { status, message } = answer
  // Without an answer, the change may or may not have been saved: count it as both.
  if (status === 200 || !status) saves.count++
  if (status === 200) return answer

  async function resend(confirmation: object) {
    const sent = await sendDocument<T>(path, { ...body, ...confirmation }, question, lost)
    return sent && { ...sent, asked: status }
  }
  // Ask about exceeding the budget only once per submission.
  if (status === OVER_BUDGET && !('excessSubmit' in body)) {
    const mayExceed = String(recordOf<{ excessSubmit?: number | string }>(answer.data)?.excessSubmit) === '0'
    if (!mayExceed) await alert(message)
    else if (await confirm(message, { confirm: '继续提交' })) return resend({ excessSubmit: true })
  } else if (FORCE[status]) {
    const force = FORCE[status]
    const text = force === 1 ? question(String(answer.data ?? message)) : message
    if (await confirm(text)) return resend({ force })
  } else {
    countRefusal(message)
    showError(answer)
  }
  return undefined
}

/** Asks before a new document is sent again after a lost answer. */
export const confirmResend = () => confirm('上次操作可能已经成功，再次提交会产生重复单据，确定继续吗？')

/**
 * Asks the user, sends the change and shows `success` or, without it, the server's message.
 * `confirmAndSend('确认要删除吗？', '/api/rs/delRecei', { receivableId }, '删除成功')`
 */
export async function confirmAndSend<T = unknown>(
  /** A question, or the user's answer from another dialog. */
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
