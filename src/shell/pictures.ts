import { layHere } from './visits'

/** The full-screen picture viewer; its code loads with the first picture. */
export async function showPictures(addresses: string[], start = 0) {
  const [{ showImagePreview }] = await Promise.all([import('vant/es/image-preview'), import('vant/es/image-preview/style')])
  const closed = layHere(() => viewer?.close())
  const viewer = showImagePreview({
    images: addresses,
    startPosition: start,
    closeable: true,
    teleport: 'body',
    closeOnPopstate: false,
    onClose: closed,
  })
}
