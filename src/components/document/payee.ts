import { reactive } from 'vue'
import { askRows } from '@/shell/http'
import { sameId, useSession } from '@/shell/session'
import { payeeAccounts } from '../pick/api'
import { EMPLOYEE, PARTNER, type PartyKind, type PayeeAccount } from '../pick/records'
import { applyDefaults } from './changes'
import { editedIn } from './conflicts'

type Id = number | string

/** Who is paid, into which account. Each kind of document has its own names for these fields. */
export interface Payee extends PayeeAccount {
  kind?: PartyKind
  id?: Id
  name?: string
  subId: Id
  subName: string
}

export const editedPayee = editedIn<Payee>(['kind', 'id', 'subId', 'relatedBankId'])

/** A payee without account: nothing of a former one stays. */
export const newPayee = (party: Partial<Pick<Payee, 'kind' | 'id' | 'name' | 'subId' | 'subName'>> = {}): Payee =>
  reactive({
    kind: party.kind,
    id: party.id,
    name: party.name,
    relatedBankId: '',
    relatedBankName: '',
    relatedBankAccount: '',
    subId: party.subId ?? '',
    subName: party.subName ?? '',
  })

/** Who pays is kept like who is paid. */
export type Payer = Payee
export const newPayer = newPayee

/** Nothing where they could not be had, which the user has been told. */
export async function subAccounts(relatedId?: Id) {
  const rows = await askRows<{ subId: Id; subName: string }>('/api/om/omSub', { status: 0, relatedId }, { quiet: true })
  return rows?.map(({ subId, subName }) => ({ text: subName, value: subId }))
}

/** Proposes the first account of a payee whose sub-account is settled: a contract names it, or there is none. */
export async function presetAccount(payee: Payee) {
  const accounts = await payeeAccounts({ relatedId: payee.id, type: payee.kind })
  if (!payee.relatedBankId) applyDefaults(() => Object.assign(payee, accounts?.[0]))
}

async function presetSub(payee: Payee) {
  const accounts = await subAccounts(payee.id)
  const own = payee.subId ? accounts?.find(({ value }) => sameId(value, payee.subId)) : accounts?.[0]
  if (own) applyDefaults(() => Object.assign(payee, { subId: own.value, subName: own.text }))
}

/**
 * Proposes the payee's first account and sub-account, and names a sub-account of which only the id is known. A late
 * answer changes only the payee it was asked for: another choice is another record.
 */
export const presetPayee = (payee: Payee) =>
  Promise.all([presetAccount(payee), payee.kind === PARTNER && presetSub(payee)])

/** The signed-in user, for those who claim money for themselves. */
export function payMe() {
  const { realName, id } = useSession().currentUser
  const payee = newPayee({ kind: EMPLOYEE, id, name: realName })
  void presetPayee(payee)
  return payee
}
