/*
 * Lets users count, read and delete their own messages in the current company. Messages are stored
 * per company with a `userId`, so each route compares it with the signed-in user. The demo
 * announcements at the end go through `notify`, one for each employee.
 */
import { at, daysAgo, demoData, employees, matches, newestFirst, notify, page, post, refuse, reply } from '../core'
import { BUSINESS, messages, SYSTEM, UPGRADE } from '../core/messages'

/** Message type of the scrolling notice on Home. */
const BANNER = 99

post('/api/sys/getMessageCount', ({ company, user }) => {
  // Banner messages have no count of their own.
  const unread = (type: number) =>
    messages.of(company).filter((one) => one.userId === user.id && one.msgType === type && !one.hasRead).length
  return { business: unread(BUSINESS), system: unread(SYSTEM), upgrade: unread(UPGRADE) }
})

post('/api/sys/getmessage', ({ company, user, body }) => {
  // Only business messages are filtered by `hasRead`. Announcements stay in the list after reading.
  const unread = (hasRead: unknown) => Number(body.msgType) !== BUSINESS || matches(body.hasRead, hasRead)
  // The type is converted before the strict comparison, so it may arrive as text or as a number.
  const own = messages.of(company).filter(
    (one) => one.userId === user.id && one.msgType === Number(body.msgType) && unread(one.hasRead),
  )
  const rows = newestFirst(own, 'createTime')
  // For the banner the answer is the newest message itself, or nothing if there is none, instead
  // of a page of rows.
  return Number(body.msgType) === BANNER ? rows[0] : page(rows, body)
})

post('/api/sys/readMessage', ({ company, user, body }) => {
  for (const id of body.delList ?? []) {
    const message = messages.find(company, id)
    // Unknown ids and messages of other users are skipped silently, so the rest of the list is
    // still marked.
    if (message?.userId === user.id) message.hasRead = 1
  }
})

post('/api/sys/delMsg', ({ company, user, body }) => {
  const message = messages.get(company, body.msgId)
  // A message of someone else is refused as nonexistent, before anything is removed.
  if (message.userId !== user.id) refuse('消息不存在')
  messages.remove(company, message)
  return reply('删除成功')
})

const announcements: [msgType: number, days: number, title: string, markdown: string][] = [
  [BANNER, 1, '本月费用报销请于 25 日前提交，逾期计入下月。', ''],
  [SYSTEM, 2, '节假日审批安排', '节假日期间审批照常进行，付款请提前一个工作日提交。'],
  [SYSTEM, 9, '新员工请完善个人信息', '请在“我的”中填写银行开户行和银行账号，报销款将付至该账户。'],
  [SYSTEM, 34, '发票抬头更新', '即日起请使用营业执照上的公司全称开票，旧抬头的发票不再报销。'],
  [UPGRADE, 5, '审批支持批量处理', '在“我的单据”的待审批页中点“批量操作”，可一次同意、驳回或移交多张单据。'],
  [UPGRADE, 40, '附件上传更快了', '较大的照片会先在手机上压缩，再上传到服务器。'],
]

demoData((company) => {
  const everyone = employees(company).map(({ id }) => id)
  for (const [msgType, days, title, markdown] of announcements) {
    // Moves the clock back for the call, so that the announcements get different ages and sort in
    // a sensible order.
    at(daysAgo(days), () => notify(company, everyone, { msgType, title, markdown }))
  }
})
