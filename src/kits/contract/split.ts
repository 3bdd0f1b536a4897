import { alert } from '@/shell/notice'

/**
 * Tells the user if the server has split a contract, which it does for lines with different tax rates: then the response is a
 * list of the new contract numbers. Returns whether that was the case.
 */
export async function tellSplit(data: unknown) {
  if (!Array.isArray(data) || !data.length) return false
  const explained = '该合同存在多个税率，已拆分为多个合同，原合同将作为一个项目组关联拆分之后的合同，拆分之后的合同为：'
  await alert([explained, ...data].join('\n'))
  return true
}
