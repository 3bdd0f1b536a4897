import { employee, nameOf, same, type Company } from '../core'
import { partnerBanks, partners } from './partners'

/** The two kinds of people whom a company pays and who pay it. */
export const EMPLOYEE = 1
export const PARTNER = 2

export const partyName = (company: Company, type: unknown, id: unknown) =>
  (Number(type) === EMPLOYEE ? nameOf(id) : partners.find(company, id)?.relatedName) ?? ''

export const subName = (company: Company, relatedId: unknown, subId: unknown) =>
  partners.find(company, relatedId)?.rcSub.find((sub) => same(subId || 0, sub.subId))?.subName ?? ''

/** The account that a party names first. */
export function partyBank(company: Company, type: unknown, id: unknown) {
  if (Number(type) === EMPLOYEE) {
    const { openingBank = '', bankAccount = '' } = employee(company, id) ?? {}
    return { bankName: openingBank, bankAccount }
  }
  const banks = partnerBanks.of(company).filter(({ relatedId }) => relatedId === Number(id))
  const bank = banks.find(({ defaultAccount }) => defaultAccount) ?? banks[0]
  return { bankName: bank?.relatedBankName ?? '', bankAccount: bank?.relatedBankAccount ?? '' }
}
