import { closeDialog, showDialog, type DialogOptions } from 'vant/es/dialog'
import 'vant/es/dialog/style'
import { showToast } from 'vant/es/toast'
import 'vant/es/toast/style'
import { openLayer } from './visits'

let told = 0

export function toast(text: string) {
  if (!text) return
  // A text that still shows gets its time anew only if something else changes, too.
  const duration = 2000 + (told++ % 2)
  // Nobody has to answer it, so it is no dialog.
  const options = { message: text, wordBreak: 'break-word', duration, role: 'status' } as const
  showToast(options)
}

/** What a file on its way belongs to can be neither sent nor left by a step back. */
export const tellUploading = () => toast('附件正在上传，请稍候')

/** What a message box is called: the library looks for an element that does not exist. */
export const dialogLabel = (title?: string) => ({ 'aria-label': title || '提示', 'aria-labelledby': undefined })

let leave: (() => void) | undefined

/** Whether the user confirmed. A box that is closed in any other way, or gives way to the next one, counts as left. */
function ask(options: DialogOptions) {
  leave?.()
  const gone = openLayer({ close: closeDialog })
  return new Promise<boolean>((resolve) => {
    const settle = (confirmed: boolean) => {
      if (leave === left) leave = undefined
      gone()
      resolve(confirmed)
    }
    const left = () => settle(false)
    leave = left
    // Where a tap beside the box closes it, that place is a button, too.
    const overlayProps = options.closeOnClickOverlay ? { 'aria-label': '取消' } : undefined
    // Only the buttons settle what `showDialog` returns.
    const box = {
      ...options, ...dialogLabel(options.title), overlayProps, closeOnPopstate: false, onClosed: left,
    } as DialogOptions
    showDialog(box).then(() => settle(true), left)
  })
}

/** A message with one button. Several requests that fail together show it once. A text with marks comes as for `confirm`. */
export async function alert(text: DialogOptions['message'], title = '提示') {
  const lines = typeof text === 'string' && /\n|.{40}/.test(text)
  await ask({ title, message: text, messageAlign: lines ? 'left' : undefined, confirmButtonText: '确定' })
}

interface Question {
  title?: string
  confirm?: string
  cancel?: string
  /** A tap beside the box counts as a cancel unless this is off. */
  closeOnShade?: boolean
}

/** A text with marks in it comes as a function that draws it. */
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

/** Asks before something typed is lost. */
export const confirmDiscard = () => confirm('内容尚未保存，确定离开吗？')
