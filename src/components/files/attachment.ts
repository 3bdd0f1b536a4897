import { openCover } from '@/shell/covers'
import { ddPreviewImage, ddSaveFile, hosted } from '@/shell/host/dd'
import { showPictures } from '@/shell/pictures'
import { useSession } from '@/shell/session'
import { isWebAddress } from '@/shell/webAddress'
import FileViewer from './FileViewer.vue'

/** A file of a document. Only files that are stored with the document have an `attachmentId`. */
export interface Attachment {
  url: string
  viewUrl?: string
  attaName?: string | null
  size?: number
  attachmentId?: number | string
}

export const extension = (name?: string | null) => (name ?? '').slice((name ?? '').lastIndexOf('.') + 1)

/** Lower case is enough, since the server stores pictures with these endings. */
export const isPicture = ({ url }: Attachment) => ['bmp', 'png', 'jpg', 'jpeg', 'gif'].includes(extension(url))

/**
 * Opens a file: pictures in a viewer with the other pictures of the list, other files in the server's preview. With `host`, both
 * open in the host app, if there is one; with `'pictures'`, only pictures do.
 */
export function viewAttachment(file: Attachment, list = [file], host: boolean | 'pictures' = false) {
  if (!isWebAddress(file.url)) return
  const inHost = host && hosted.value
  if (isPicture(file)) {
    const pictures = list.filter((one) => isPicture(one) && isWebAddress(one.url))
    const urls = pictures.map(({ url }) => url)
    if (inHost) void ddPreviewImage({ urls, current: file.url }).catch(() => undefined)
    else void showPictures(pictures.map(({ url, viewUrl }) => viewUrl || url), pictures.indexOf(file))
  } else if (inHost && host !== 'pictures') {
    void ddSaveFile(useSession().corpId, file.url, file.attaName ?? '').catch(() => undefined)
  } else void openCover(FileViewer, { url: file.url }, file.attaName ?? '')
}
