import { showDialog } from 'vant/es/dialog'
import { ddOpenLink } from '@/shell/host/dd'
import { dialogLabel, toast } from '@/shell/notice'
import { storedRecord, tab } from '@/shell/storage'
import { deleteMessage } from './api'

interface ServerNotice {
  title?: string
  markdown?: string
  /** Label and link of the first button, then the label of the second: "查看#https://…;取消". */
  content?: string
  msgId?: unknown
}

/** Removes Markdown syntax, since a message box shows plain text. */
export const wordsOf = (markdown: string) =>
  markdown
    .replace(/!?\[([^\]]*)\]\([^)]*\)/g, '$1')
    .replace(/^\s*(#{1,6}|>)\s+/gm, '')
    .replace(/^(\s*)[-*+]\s+/gm, '$1· ')
    .replace(/(\*\*|__|`)(.+?)\1/g, '$2')

/** Shows the notice that the server sent at sign-in. After a reload it shows again, until the user has closed it. */
export async function showServerNotice() {
  const notice = storedRecord<ServerNotice>('popup', tab)
  if (!notice) return
  // The link itself may contain a semicolon, so only the last one separates the two buttons.
  const [, first = '', cancel = ''] = /^(.*?)(?:;([^;]*))?$/s.exec(String(notice.content ?? ''))!
  const [confirm, link = ''] = first.split(/#(.*)/s)
  const confirmed = await showDialog({
    ...dialogLabel(notice.title),
    title: notice.title,
    message: wordsOf(notice.markdown ?? ''),
    messageAlign: 'left',
    showConfirmButton: !!confirm || !cancel,
    confirmButtonText: confirm || '确定',
    showCancelButton: !!cancel,
    cancelButtonText: cancel,
  }).then(() => true, () => false)
  tab.remove('popup')
  const answer = await deleteMessage(notice.msgId)
  toast(answer.message)
  if (confirmed && /^https:\/\//i.test(link)) void ddOpenLink({ url: link })
}
