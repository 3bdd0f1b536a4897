import { inject, onScopeDispose, ref, watch } from 'vue'
import { ddUploadImage, hosted } from '@/shell/host/dd'
import { refused, upload } from '@/shell/http'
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
    refused(answer)
    return []
  }
  return answer.data.map((url, at) => ({
    url,
    viewUrl: url || settings.filePicture,
    attaName: files[at]?.name ?? '',
    size: 0,
  }))
}

/** Sends chosen files to the server's store. What went wrong has been said when nothing comes back. */
export function useUpload() {
  /** How many files are on their way. */
  const busy = ref(0)
  const place = inject(placeKey, undefined)
  const count = (files: number) => place && (place.coming = (place.coming ?? 0) + files)
  watch(busy, (now, before) => count(now - before), { flush: 'sync' })
  onScopeDispose(() => count(-busy.value))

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

/** One picture chosen or taken in the host app, which stores it; undefined without a host. */
export async function pictureOfHost(): Promise<Attachment[] | undefined> {
  if (!hosted.value) return undefined
  const addresses = await ddUploadImage({ multiple: false, max: 1, quality: 0.5 }).catch(() => [])
  return addresses.map((address) => {
    const url = secured(address)
    const name = url.split('/').pop() ?? ''
    return { url, attaName: /^[\w.]+$/.test(name) ? name : '', size: 0 }
  })
}
