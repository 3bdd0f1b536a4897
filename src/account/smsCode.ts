import { reactive } from 'vue'
import { call, showError } from '@/shell/http'
import { toast } from '@/shell/notice'

/** Requests SMS codes, at most one per minute. */
export function smsCode(type: 'login' | 'register') {
  const sms = reactive({
    sending: false,
    /** Countdown in seconds. The next code can be requested once this is undefined, one second after 0. */
    left: undefined as number | undefined,

    async send(mobileNum: string) {
      sms.sending = true
      const query = { mobileNum, code: "''", type, channel: 'app' }
      const answer = await call('/api/register/sendSMS', query, { method: 'GET' })
      sms.sending = false
      if (answer.status !== 200) return showError(answer)
      toast('发送成功')
      sms.left = 60
      const timer = setInterval(() => {
        if (sms.left) return sms.left--
        sms.left = undefined
        clearInterval(timer)
      }, 1000)
    },
  })
  return sms
}

export type SmsCode = ReturnType<typeof smsCode>
