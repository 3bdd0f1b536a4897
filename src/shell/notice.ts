import { closeDialog, showDialog, type DialogOptions } from 'vant/es/dialog'
import 'vant/es/dialog/style'
import { showToast } from 'vant/es/toast'
import 'vant/es/toast/style'
import { mayBeSaved, openLayer } from './visits'

let toastCount = 0

export function toast(text: string) {
  if (!text) return
  // If a toast with the same text is still visible, the library restarts its timer only if another option changes.
  const duration = 2000 + (toastCount++ % 2)
  // Not a dialog, since it needs no response.
  const options = { message: text, wordBreak: 'break-word', duration, role: 'status' } as const
  showToast(options)
}

/** Shown when the user sends or leaves a form during an upload. */
export const tellUploading = () => toast('附件正在上传，请稍候')

/** Names a message box for screen readers. By default, the library refers to an element that does not exist. */
export const dialogLabel = (title?: string) => ({ 'aria-label': title || '提示', 'aria-labelledby': undefined })

let cancelOpenBox: (() => void) | undefined

/** Resolves with true if the user has confirmed. Closing the box otherwise, or opening another one, counts as cancelled. */
function ask(options: DialogOptions) {
  cancelOpenBox?.()
  const removeLayer = openLayer({ close: closeDialog })
  return new Promise<boolean>((resolve) => {
    const settle = (confirmed: boolean) => {
      if (cancelOpenBox === cancel) cancelOpenBox = undefined
      removeLayer()
      resolve(confirmed)
    }
    const cancel = () => settle(false)
    cancelOpenBox = cancel
    // If a tap on the overlay closes the box, the overlay needs a name like any button.
    const overlayProps = options.closeOnClickOverlay ? { 'aria-label': '取消' } : undefined
    // `showDialog` settles only on a tap on a button; `onClosed` covers all other ways.
    const box = {
      ...options, ...dialogLabel(options.title), overlayProps, closeOnPopstate: false, onClosed: cancel,
    } as DialogOptions
    showDialog(box).then(() => settle(true), cancel)
  })
}

/**
 * Shows a message with one button. It replaces an open box, so that requests that fail together show only one. `text` can be a
 * render function, as for `confirm`.
 */
export async function alert(text: DialogOptions['message'], title = '提示') {
  const lines = typeof text === 'string' && /\n|.{40}/.test(text)
  await ask({ title, message: text, messageAlign: lines ? 'left' : undefined, confirmButtonText: '确定' })
}

interface Question {
  title?: string
  confirm?: string
  cancel?: string
  /** A tap on the overlay cancels. Off by default. */
  closeOnShade?: boolean
}

/** Formatted texts are passed as a render function. */
export function confirm(text: DialogOptions['message'], question: Question = {}) {
  return ask({
    title: question.title ?? '提示',
    message: text,
    showCancelButton: true,
    confirmButtonText: question.confirm ?? '确定',
    cancelButtonText: question.cancel ?? '取消',
    closeOnClickOverlay: question.closeOnShade ?? false,
  })
}

export const confirmDiscard = () =>
  confirm(mayBeSaved() ? '内容可能尚未保存，确定离开吗？' : '内容尚未保存，确定离开吗？')
