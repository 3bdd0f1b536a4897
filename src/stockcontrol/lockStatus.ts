/*
 * Turns a lock flag, where 1 may be number or text, into a labelled status.
 */
import type { Status } from '@/shell/status'

interface Lockable {
  lockedStatus: number
}

export const isLocked = ({ lockedStatus }: Lockable) => Number(lockedStatus) === 1

export const lockStatus = (one: Lockable): Status =>
  (isLocked(one) ? { status: '已锁定', meaning: 'waiting' } : { status: '未锁定' })
