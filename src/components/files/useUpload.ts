import { inject, onScopeDispose, ref, watch } from 'vue'
import { ddUploadImage, hosted } from '@/shell/host/dd'
import { showError, upload } from '@/shell/http'
import { toast } from '@/shell/notice'
import { settings } from '@/shell/settings'
import { placeKey } from '@/shell/visits'
import { secured } from '@/shell/webAddress'
import type { Attachment } from './attachment'
import { prepareFiles } from './prepare'

async function send(files: File[]): Promise<Attachment[]> {
  const prepared = await prepareFiles(files)
  if (typeof prepared === 'string') {
    toast(prepared)
    return []
  }
  const answer = await upload(prepared)
  if (answer.status !== 200 || !Array.isArray(answer.data)) {
    showError(answer)
    return []
  }
  return answer.data.map((url, at) => ({
    url,
    viewUrl: url || settings.filePicture,
    attaName: files[at]?.name ?? '',
    size: 0,
  }))
}

/** Uploads files and returns them as attachments, or none after showing an error. */
export function useUpload() {
  /** Number of files that are being uploaded. */
  const busy = ref(0)
  const place = inject(placeKey, undefined)
  const countPending = (files: number) => place && (place.coming = (place.coming ?? 0) + files)
  watch(busy, (now, before) => countPending(now - before), { flush: 'sync' })
  onScopeDispose(() => countPending(-busy.value))

  async function uploadFiles(files: File[]) {
    busy.value += files.length
    try {
      return await send(files)
    } finally {
      busy.value -= files.length
    }
  }

  return { busy, uploadFiles }
}

/** Lets the user choose or take a picture in the host app, which also stores it. Returns undefined without a host. */
export async function pictureOfHost(): Promise<Attachment[] | undefined> {
  if (!hosted.value) return undefined
  const addresses = await ddUploadImage({ multiple: false, max: 1, quality: 0.5 }).catch(() => [])
  return addresses.map((address) => {
    const url = secured(address)
    const name = url.split('/').pop() ?? ''
    return { url, attaName: /^[\w.]+$/.test(name) ? name : '', size: 0 }
  })
}
