import { attachments, type Company } from '../core'
import { approvals, move } from '../core/approval/documents'
import { attributeRows, storeAttributes } from '../goods'
import type { Contract } from './records'

/** Keeps a copy of a contract in force before it is changed, so that a rejected change can be undone. */
export function keepAgreed(company: Company, contract: Contract) {
  const attributes = contract.devo.map(({ detailId }) => attributeRows(company, detailId) ?? [])
  contract.agreed = { ...structuredClone(contract), attributes }
}

/** Undoes a pending change: the contract gets its last approved content again. */
export function restoreAgreed(company: Company, contract: Contract) {
  if (!contract.agreed) return
  const { attributes, fjList, ...agreed } = contract.agreed
  Object.assign(contract, agreed, { fjList: attachments(company, fjList, fjList) })
  delete contract.agreed
  contract.devo.forEach((line, at) => storeAttributes(company, line, attributes[at]))
  const approval = approvals.get(contract.sellsOrderId)
  if (approval) move(approval, { state: 'approved' })
}
