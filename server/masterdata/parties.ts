/*
 * Looks up the name, sub-account and bank account of a party by its type and id, so that callers
 * need not treat employees and partners differently. If nothing is found, the results hold empty
 * strings.
 */
import { EMPLOYEE, PARTNER } from '../../src/components/pick/records'
import { BANK_VALID } from '../../src/masterdata/records'
import { employee, nameOf, sameId, type Company } from '../core'
import { partnerBanks, partners } from './partners'

export { EMPLOYEE, PARTNER }

export const partyName = (company: Company, type: unknown, id: unknown) =>
  (Number(type) === EMPLOYEE ? nameOf(id) : partners.find(company, id)?.relatedName) ?? ''

export const subName = (company: Company, relatedId: unknown, subId: unknown) =>
  partners.find(company, relatedId)?.rcSub.find((sub) => sameId(subId, sub.subId))?.subName ?? ''

/** The bank account of an employee or partner. For partners, the requested account or else the default one. */
export function partyBank(company: Company, type: unknown, id: unknown, relatedBankId?: unknown) {
  if (Number(type) === EMPLOYEE) {
    const { openingBank = '', bankAccount = '' } = employee(company, id) ?? {}
    // Employees have a single account without an id of its own, so the employee's id stands in for
    // it.
    return { relatedBankId: bankAccount ? Number(id) : ('' as const), bankName: openingBank, bankAccount }
  }
  const banks = partnerBanks.of(company).filter((one) => one.relatedId === Number(id))
  const usable = banks.filter(({ status }) => status === BANK_VALID)
  // The requested account is searched among all accounts, including disabled ones, so a document
  // keeps the account it names. Only the fallback is limited to valid ones.
  const bank = banks.find((one) => sameId(relatedBankId, one.relatedBankId)) ??
    usable.find(({ defaultAccount }) => defaultAccount) ?? usable[0]
  return {
    relatedBankId: bank?.relatedBankId ?? ('' as const), bankName: bank?.relatedBankName ?? '',
    bankAccount: bank?.relatedBankAccount ?? '',
  }
}
