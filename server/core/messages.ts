import type { SysMessage } from '../../src/account/records'
import { now } from './clock'
import type { Company } from './people'
import { onRemove, table } from './store'

export const BUSINESS = 1
export const SYSTEM = 2
export const UPGRADE = 3

interface Message extends SysMessage {
  userId: number
  hasRead: 0 | 1
}

export const messages = table<Message, 'msgId'>('msgId')

onRemove((company, id) => {
  for (const message of messages.of(company).filter(({ targetId }) => targetId === id)) messages.remove(company, message)
})

interface Notice {
  title: string
  markdown?: string
  msgType?: number
  source?: number
  targetId?: number
}

export function notify(company: Company, userIds: number[], { markdown = '', msgType = BUSINESS, ...notice }: Notice) {
  for (const userId of new Set(userIds)) {
    messages.add(company, { ...notice, markdown, msgType, userId, createTime: now(), hasRead: 0 })
  }
}

export const wasNotified = (company: Company, userId: number, targetId: number) =>
  messages.of(company).some((message) => message.userId === userId && message.targetId === targetId)

/** Marks the messages about a document as read when the user opens it, even if it was not opened from a message. */
export function markMessagesRead(company: Company, userId: number, targetId: number) {
  for (const message of messages.of(company)) {
    if (message.userId === userId && message.targetId === targetId) messages.get(company, message.msgId).hasRead = 1
  }
}

/** Marks older business messages as read, so that demo users do not start with a year of unread ones. */
export function readUntil(company: Company, time: string) {
  for (const message of messages.of(company)) {
    if (message.msgType === BUSINESS && message.createTime < time) message.hasRead = 1
  }
}
