import { closeDialog, showDialog, showToast } from 'vant'
import 'vant/es/dialog/style'
import 'vant/es/toast/style'

export function toast(text: string) {
  if (text) showToast({ message: text, wordBreak: 'break-word' })
}

/** A message with one button. Several requests that fail together show it once. */
export async function alert(text: string, title = '提示') {
  await showDialog({ title, message: text, confirmButtonText: '确定' }).catch(() => undefined)
}

export interface Question {
  title?: string
  confirm?: string
  cancel?: string
  /** A tap beside the box counts as a cancel unless this is off. */
  closeOnShade?: boolean
}

export async function confirm(text: string, question: Question = {}) {
  return showDialog({
    title: question.title ?? '提示',
    message: text,
    showCancelButton: true,
    confirmButtonText: question.confirm ?? '确定',
    cancelButtonText: question.cancel ?? '取消',
    closeOnClickOverlay: question.closeOnShade ?? false,
  }).then(
    () => true,
    () => false,
  )
}

export { closeDialog }
