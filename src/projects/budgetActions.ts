import { confirmAndSend } from '@/components/document/send'

// Actions of both the list and the detail. They ask the user first, and return nothing if the change was not made.
export const stopBudget = (id: number) =>
  confirmAndSend('你确定要中止这个预算单吗?', '/api/bgBudgetAll/stopBudget', { id, force: 1 }, '中止成功！')
export const restoreBudget = (id: number) =>
  confirmAndSend('你确定要恢复这个预算单吗?', '/api/bgBudgetAll/restoreBudget', { id, force: 1 }, '恢复成功！')
/** Arguments of `confirmAndSend`. */
export const deletion = (id: number) =>
  ['是否要删除该预算单?', '/api/bgBudgetAll/deleteBudget', { id }, '删除成功！'] as const
