import { watch } from 'vue'
import { ddConfig, hosted } from '@/shell/host/dd'

const jsApiList = ['biz.util.uploadImage', 'biz.cspace.saveFile', 'biz.cspace.preview', 'biz.ding.create']
let asked = false

/** What documents call of the host needs its leave, which it gives once for the whole page. */
export function useHostCalls() {
  watch(
    hosted,
    () => {
      if (!hosted.value || asked) return
      asked = true
      ddConfig({ jsApiList }).catch(() => (asked = false))
    },
    { immediate: true },
  )
}
