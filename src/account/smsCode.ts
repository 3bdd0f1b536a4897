import { reactive } from 'vue'
import { call, refused } from '@/shell/http'
import { toast } from '@/shell/notice'

/** Requests SMS codes, at most one per minute. */
export function smsCode(type: 'login' | 'register') {
  const sms = reactive({
    sending: false,
    /** Seconds until the next code can be requested, or undefined if it can be requested now. 0 also lasts a second. */
    left: undefined as number | undefined,

    async send(mobileNum: string) {
      sms.sending = true
      const query = { mobileNum, code: "''", type, channel: 'app' }
      const answer = await call('/api/register/sendSMS', query, { method: 'GET' })
      sms.sending = false
      if (answer.status !== 200) return refused(answer)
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
