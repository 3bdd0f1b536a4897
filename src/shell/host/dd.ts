import { ref } from 'vue'
import { call } from '../http'
import { settings } from '../settings'
import { isWebAddress } from '../webAddress'

/** A function of the host's script. Callbacks are part of its options. */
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

/** True once the host has responded. Until then, and in a plain browser, the app renders the host's controls itself. */
export const hosted = ref(false)

/** The script is loaded in parallel with the app. Host calls wait for it. */
const scriptLoaded = new Promise<HostScript>((resolve) => {
  if (!settings.ddScript) return
  const check = () => {
    const dd = script()
    if (dd) resolve(dd)
    return !!dd
  }
  if (check()) return
  const timer = setInterval(() => check() && clearInterval(timer), 100)
  addEventListener('load', () => setTimeout(() => clearInterval(timer), 30_000))
})

const ready = () => scriptLoaded.then((dd) => new Promise<HostScript>((resolve) => dd.ready(() => resolve(dd))))
void ready().then(() => (hosted.value = true))

/** Calls a function of the host once it is ready. Never settles without a host. */
async function ask<T = unknown>(pick: (dd: HostScript) => HostCall, options: object) {
  const dd = await ready()
  return new Promise<T>((onSuccess, onFail) => pick(dd)({ ...options, onSuccess, onFail }))
}

type Message = (dd: HostScript) => void

/**
 * Returns a function that sends messages to the host. Until the host is available, only the latest message of each kind is
 * queued, since most phones have no host.
 */
function createSender(available: Promise<HostScript>) {
  const queue = new Map<string, Message>()
  let host: HostScript | undefined
  function send(message: Message) {
    try {
      message(host!)
    } catch {
      // Older hosts lack some functions.
    }
  }
  void available.then((dd) => {
    host = dd
    queue.forEach(send)
    queue.clear()
  })
  return (kind: string, message: Message) => (host ? send(message) : void queue.set(kind, message))
}
const sendToHost = createSender(ready())
const sendEarly = createSender(scriptLoaded)

export const ddSetTitle = ({ title }: { title?: string }) =>
  sendToHost('title', (dd) => dd.biz.navigation.setTitle({ title }))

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

/** Saves a file to the user's space at the host and opens the host's preview. */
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
  sendToHost('right', (dd) => dd.biz.navigation.setRight({ show: true, control: true, ...button }))
}

export function ddSetIcon(icon: { onSuccess: () => void }) {
  sendEarly('icon', (dd) => dd.biz.navigation.setIcon({ showIcon: true, iconIndex: 1, ...icon }))
}

export function ddDisableBounce() {
  sendToHost('bounce', (dd) => dd.ui.webViewBounce.disable())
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

/** Authorises the app to call the listed host functions. The server signs the page's address for the host. */
export async function ddConfig(options: { jsApiList?: string[]; corpId?: string; fwurl?: string }) {
  const page = new URLSearchParams(location.search)
  const corpId = options.corpId ?? page.get('corpId')
  const fwurl = options.fwurl ?? location.href.split('#')[0]
  const { status, message, data } = await call<Signature>('/api/tb/isvddconfig', { corpId, fwurl })
  if (status !== 200 || !data) throw new Error(message)
  const dd = await scriptLoaded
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
