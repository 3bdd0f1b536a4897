import { ref, watch } from 'vue'
import { loadOrReport } from './loadOrReport'
import { currentVisit, openLayerWhile, staleGuard } from './visits'

/** All calls share the library's only viewer. */
let viewer: { close(): void } | undefined
const shown = ref(false)
const close = () => viewer?.close()
openLayerWhile(shown, close)
// The viewer covers the whole app, so it has to close when a push message opens another screen.
watch(currentVisit, close)

/** Opens the full-screen picture viewer. Its code is loaded on first use. */
export async function showPictures(addresses: string[], start = 0) {
  const isCurrent = staleGuard()
  const viewing = Promise.all([import('vant/es/image-preview'), import('vant/es/image-preview/style')])
  const [library] = (await loadOrReport(viewing, '图片')) ?? []
  if (!library || !isCurrent()) return
  viewer = library.showImagePreview({
    images: addresses,
    startPosition: start,
    closeable: true,
    teleport: 'body',
    closeOnPopstate: false,
    onClose: () => (shown.value = false),
  })
  shown.value = true
}
