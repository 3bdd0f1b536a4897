import { call, recordOf, refused, type Envelope } from '@/shell/http'
import { alert, confirm } from '@/shell/notice'

/** The server has doubts and asks; these answers carry the user's yes. */
const FORCE: Record<number, number> = { 1001: 1, 2012: 1, 2017: 2 }
const OVER_BUDGET = 308

/**
 * Saves, submits or changes a document. Where the server asks before it goes on, the user decides and the same body is
 * sent again. Answers with a success only: everything else has been told by then, and nothing was saved.
 */
export async function sendDocument<T = unknown>(
  path: string,
  body: object,
  /** Turns what the server states into the question. */
  question = (statement: string) => statement,
): Promise<Envelope<T> | undefined> {
  const answer = await call<T>(path, body)
  const { status, message } = answer
  if (status === 200) return answer

  if (status === OVER_BUDGET) {
    const mayExceed = recordOf<{ excessSubmit?: number | string }>(answer.data)?.excessSubmit
    if (String(mayExceed) !== '0') await alert(message)
    else if (await confirm(message, { confirm: '继续提交' })) {
      return sendDocument(path, { ...body, excessSubmit: true }, question)
    }
  } else if (FORCE[status]) {
    const force = FORCE[status]
    const text = force === 1 ? question(String(answer.data ?? message)) : message
    if (await confirm(text)) return sendDocument(path, { ...body, force }, question)
  } else refused(answer)
  return undefined
}
