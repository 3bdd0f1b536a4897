/** The full-screen picture viewer; its code loads with the first picture. */
export async function showPictures(addresses: string[], start = 0) {
  const [{ showImagePreview }] = await Promise.all([import('vant/es/image-preview'), import('vant/es/image-preview/style')])
  showImagePreview({ images: addresses, startPosition: start, closeable: true, teleport: 'body' })
}
