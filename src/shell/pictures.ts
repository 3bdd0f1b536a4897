import { ref, watch } from 'vue'
import { fetched } from './fetched'
import { currentVisit, openLayerWhile, staleGuard } from './visits'

/** There is one viewer, however often it is called for. */
let viewer: { close(): void } | undefined
const shown = ref(false)
const close = () => viewer?.close()
openLayerWhile(shown, close)
// It lies over the whole app, and would hide what a push opens.
watch(currentVisit, close)

/** The full-screen picture viewer; its code loads with the first picture. */
export async function showPictures(addresses: string[], start = 0) {
  const isCurrent = staleGuard()
  const viewing = Promise.all([import('vant/es/image-preview'), import('vant/es/image-preview/style')])
  const [library] = (await fetched(viewing, '图片')) ?? []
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
