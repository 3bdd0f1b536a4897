import { openCover } from '@/shell/covers'
import { ddPreviewImage, ddSaveFile, hosted } from '@/shell/host/dd'
import { showPictures } from '@/shell/pictures'
import { useSession } from '@/shell/session'
import { isWebAddress } from '@/shell/webAddress'
import FileViewer from './FileViewer.vue'

/** A file of a document. The server gives an `attachmentId` to those that it stored with the document. */
export interface Attachment {
  url: string
  viewUrl?: string
  attaName?: string | null
  size?: number
  attachmentId?: number | string
}

export const extension = (name?: string | null) => (name ?? '').slice((name ?? '').lastIndexOf('.') + 1)

/** Stored pictures have these endings in small letters. */
export const isPicture = ({ url }: Attachment) => ['bmp', 'png', 'jpg', 'jpeg', 'gif'].includes(extension(url))

/**
 * Shows a file: pictures in the viewer together with the others of their list, anything else as the server draws it.
 * With `host` both are left to the host app, where there is one, or only the pictures.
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
