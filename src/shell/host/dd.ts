import { ref } from 'vue'
import { call } from '../http'
import { settings } from '../settings'
import { isWebAddress } from '../webAddress'

/** What the app calls of the host's script; `callbacks` travel in the options, as the host wants them. */
type HostCall = (options: Record<string, unknown>) => void

interface HostScript {
  ready: (run: () => void) => void
  error: (run: (error: HostError) => void) => void
  config: (options: Record<string, unknown>) => void
  biz: {
    navigation: Record<'setTitle' | 'setRight' | 'setIcon', HostCall>
    util: Record<'previewImage' | 'uploadImage' | 'share', HostCall>
    ding: { create: HostCall }
    cspace: Record<'saveFile' | 'preview', HostCall>
    telephone: { showCallMenu: HostCall }
  }
  ui: { webViewBounce: { disable: () => void } }
}

interface HostError {
  message?: string
}

const script = () => (window as { dd?: HostScript }).dd

/** Whether a host has answered. Until then, as in a plain browser, the app offers what the host would. */
export const hosted = ref(false)

/** The script loads beside the app; calls made before it has arrived wait for it. */
const arrived = new Promise<HostScript>((resolve) => {
  if (!settings.ddScript) return
  const look = () => {
    const dd = script()
    if (dd) resolve(dd)
    return !!dd
  }
  if (look()) return
  const timer = setInterval(() => look() && clearInterval(timer), 100)
  addEventListener('load', () => setTimeout(() => clearInterval(timer), 30_000))
})

const ready = () => arrived.then((dd) => new Promise<HostScript>((resolve) => dd.ready(() => resolve(dd))))
void ready().then(() => (hosted.value = true))

/** One host call inside the host's ready signal; never answered when there is no host. */
async function ask<T = unknown>(pick: (dd: HostScript) => HostCall, options: object) {
  const dd = await ready()
  return new Promise<T>((onSuccess, onFail) => pick(dd)({ ...options, onSuccess, onFail }))
}

type Word = (dd: HostScript) => void

/** Tells the host something. Until it listens, the latest word of each kind waits and no other: most phones have no host. */
function teller(listens: Promise<HostScript>) {
  const waiting = new Map<string, Word>()
  let host: HostScript | undefined
  function say(word: Word) {
    try {
      word(host!)
    } catch {
      // An older host does not know it.
    }
  }
  void listens.then((dd) => {
    host = dd
    waiting.forEach(say)
    waiting.clear()
  })
  return (kind: string, word: Word) => (host ? say(word) : void waiting.set(kind, word))
}
const tell = teller(ready())
const tellEarly = teller(arrived)

export const ddSetTitle = ({ title }: { title?: string }) =>
  tell('title', (dd) => dd.biz.navigation.setTitle({ title }))

export const ddPreviewImage = (pictures: { urls: string[]; current: string }) =>
  ask((dd) => dd.biz.util.previewImage, pictures)

export const ddUploadImage = (options: { multiple?: boolean; max?: number; quality?: number }) =>
  ask<string[]>((dd) => dd.biz.util.uploadImage, { compression: false, quality: 90, resize: 50, ...options })

export const ddCreateDing = ({ text = '', users = [] }: { text?: string; users?: unknown[] }) =>
  ask((dd) => dd.biz.ding.create, {
    users,
    corpId: '',
    type: 1,
    alertType: 2,
    alertDate: {},
    attachment: {},
    confInfo: {},
    taskInfo: {},
    text,
    bizType: 0,
  })

interface SavedFile {
  spaceId: string
  fileId: string
  fileName: string
  fileSize: number
  fileType: string
}

/** Saves a file into the user's space at the host and opens the host's preview of it. */
export async function ddSaveFile(corpId: string, url: string, name: string) {
  const saved = await ask<{ data: SavedFile[] }>((dd) => dd.biz.cspace.saveFile, { corpId, url, name })
  const { spaceId, fileId, fileName, fileSize, fileType } = saved.data[0]
  return ask((dd) => dd.biz.cspace.preview, { corpId, spaceId, fileId, fileName, fileSize, fileType })
}

export const ddShareWithImage = (type: number, url: string, title: string, content: string) =>
  ask((dd) => dd.biz.util.share, { type, url, title, content, image: settings.sharePicture })

export const ddShowCallMenu = (options: { phoneNumber: string }) =>
  ask((dd) => dd.biz.telephone.showCallMenu, { code: '+86', showDingCall: true, ...options })

export function ddSetRight(button: { text: string; onSuccess: () => void; show?: boolean; control?: boolean }) {
  tell('right', (dd) => dd.biz.navigation.setRight({ show: true, control: true, ...button }))
}

export function ddSetIcon(icon: { onSuccess: () => void }) {
  tellEarly('icon', (dd) => dd.biz.navigation.setIcon({ showIcon: true, iconIndex: 1, ...icon }))
}

export function ddDisableBounce() {
  tell('bounce', (dd) => dd.ui.webViewBounce.disable())
}

/** Leaves the app for another address. */
export function ddOpenLink({ url }: { url: string }) {
  if (!isWebAddress(url)) return Promise.reject(new Error(`not a web address: ${url}`))
  location.href = url
  return Promise.resolve()
}

interface Signature {
  agentId?: string
  timeStamp: string
  nonceStr: string
  signature: string
}

/** Lets the host accept the named calls: the server signs the page's address for it. */
export async function ddConfig(options: { jsApiList?: string[]; corpId?: string; fwurl?: string }) {
  const page = new URLSearchParams(location.search)
  const corpId = options.corpId ?? page.get('corpId')
  const fwurl = options.fwurl ?? location.href.split('#')[0]
  const { status, message, data } = await call<Signature>('/api/tb/isvddconfig', { corpId, fwurl })
  if (status !== 200 || !data) throw new Error(message)
  const dd = await arrived
  const { timeStamp, nonceStr, signature } = data
  dd.config({
    agentId: data.agentId ?? page.get('agentId'),
    corpId,
    timeStamp,
    nonceStr,
    signature,
    jsApiList: options.jsApiList ?? [],
  })
  dd.error((error) => {
    if (!error.message?.includes('Code:52013')) console.error(error)
  })
}
