import { onScopeDispose, ref } from 'vue'
import { call, refused } from '@/shell/http'
import { toast } from '@/shell/notice'

/** Asks for codes by text message, one a minute. */
export function useSmsCode(type: 'login' | 'register') {
  const sending = ref(false)
  /** Seconds until the next code may be asked for; the zero shows for a second too. */
  const left = ref<number>()
  let timer: ReturnType<typeof setInterval>

  function tick() {
    if (left.value) left.value--
    else {
      left.value = undefined
      clearInterval(timer)
    }
  }

  async function send(mobileNum: string) {
    sending.value = true
    const query = { mobileNum, code: "''", type, channel: 'app' }
    const answer = await call('/api/register/sendSMS', query, { method: 'GET' })
    sending.value = false
    if (answer.status !== 200) return refused(answer)
    toast('发送成功')
    left.value = 60
    timer = setInterval(tick, 1000)
  }

  onScopeDispose(() => clearInterval(timer))
  return { sending, left, send }
}
