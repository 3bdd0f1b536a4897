import dayjs from 'dayjs'
import { openSheet } from '@/shell/covers'
import { DATE_TIME } from '@/shell/format'
import { ddCreateDing, hosted } from '@/shell/host/dd'
import { listOf } from '@/shell/http'
import { lazy } from '@/shell/lazy'
import { toast } from '@/shell/notice'

const UrgentBox = lazy(() => import('./UrgentBox.vue'))

/** Sends an urgent notice through the host app, without waiting for the result. */
function ding(text?: string, users?: unknown[]) {
  if (!hosted.value) return toast('请在钉钉中打开后再催办')
  ddCreateDing({ text, users }).catch(() => toast('加急提醒未发出'))
}

/**
 * After a submission: offers to send an urgent notice to the approvers, who are in the server's response. Does nothing outside
 * the host app, since only that can send notices.
 */
export async function offerDing(kindName: string, approvers: unknown) {
  const users = listOf<{ realName: string }>(approvers).map(({ realName }) => realName)
  if (!users.length || !hosted.value) return
  const urgent = await openSheet(UrgentBox, {})
  if (urgent) ding(`${kindName}审批(${dayjs().format(DATE_TIME)})需要您处理!`, users)
}

export const remind = ({ dingMessageBody, dingIdList }: { dingMessageBody?: string; dingIdList?: unknown[] }) =>
  ding(dingMessageBody, dingIdList)
