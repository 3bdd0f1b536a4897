import { alert } from '@/shell/notice'

/** Contracts hold one tax rate each. Where the server has split one, its answer lists the new contracts. */
export async function tellSplit(data: unknown) {
  if (!Array.isArray(data) || !data.length) return false
  const explained = '该合同存在多个税率，已拆分为多个合同，原合同将作为一个项目组关联拆分之后的合同，拆分之后的合同为：'
  await alert([explained, ...data].join('\n'))
  return true
}
