import { watch } from 'vue'
import { fetched } from './fetched'
import { currentVisit, layHere } from './visits'

/** The full-screen picture viewer; its code loads with the first picture. */
export async function showPictures(addresses: string[], start = 0) {
  const viewing = Promise.all([import('vant/es/image-preview'), import('vant/es/image-preview/style')])
  const [library] = (await fetched(viewing, '图片')) ?? []
  if (!library) return
  const gone = layHere(() => viewer.close())
  // It lies over the whole app, and would hide what a push opens.
  const stop = watch(currentVisit, () => viewer.close())
  const viewer = library.showImagePreview({
    images: addresses,
    startPosition: start,
    closeable: true,
    teleport: 'body',
    closeOnPopstate: false,
    onClose() {
      gone()
      stop()
    },
  })
}
