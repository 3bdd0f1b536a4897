import { watch } from 'vue'
import { ddConfig, hosted } from '@/shell/host/dd'

const jsApiList = ['biz.util.uploadImage', 'biz.cspace.saveFile', 'biz.cspace.preview', 'biz.ding.create']
let requested = false

/** Requests the host's permission for the functions that documents call, once per page load. */
export function useHostCalls() {
  watch(
    hosted,
    () => {
      if (!hosted.value || requested) return
      requested = true
      ddConfig({ jsApiList }).catch(() => (requested = false))
    },
    { immediate: true },
  )
}
