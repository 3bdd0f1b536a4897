import { reactive } from 'vue'
import { askRows } from '@/shell/http'
import { sameId, useSession } from '@/shell/session'
import { payeeAccounts } from '../pick/api'
import { EMPLOYEE, PARTNER, type PartyKind, type PayeeAccount } from '../pick/records'
import { applyDefaults } from './changes'
import { editedIn } from './conflicts'

type Id = number | string

/** A payee with bank account and sub-account. Each kind of document has different names for these fields. */
export interface Payee extends PayeeAccount {
  kind?: PartyKind
  id?: Id
  name?: string
  subId: Id
  subName: string
}

export const editedPayee = editedIn<Payee>(['kind', 'id', 'subId', 'relatedBankId'])

/** Creates a payee without account, so that nothing of the previous payee remains. */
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

/** A payer has the same fields as a payee. */
export type Payer = Payee
export const newPayer = newPayee

/** The sub-accounts of a partner, as choices. Returns nothing if the request fails, after showing the error. */
export async function subAccounts(relatedId?: Id) {
  const rows = await askRows<{ subId: Id; subName: string }>('/api/om/omSub', { status: 0, relatedId }, { quiet: true })
  return rows?.map(({ subId, subName }) => ({ text: subName, value: subId }))
}

/** Selects the payee's first account by default. Used alone if the sub-account is set by a contract or does not exist. */
export async function presetAccount(payee: Payee) {
  const accounts = await payeeAccounts({ relatedId: payee.id, type: payee.kind })
  if (!payee.relatedBankId) applyDefaults(() => Object.assign(payee, accounts?.[0]))
}

async function presetSub(payee: Payee) {
  const accounts = await subAccounts(payee.id)
  const match = payee.subId ? accounts?.find(({ value }) => sameId(value, payee.subId)) : accounts?.[0]
  if (match) applyDefaults(() => Object.assign(payee, { subId: match.value, subName: match.text }))
}

/**
 * Selects the payee's first account and sub-account by default, and adds the name of a sub-account known only by its id. A late
 * answer changes only the payee of its request, since choosing another one creates a new object.
 */
export const presetPayee = (payee: Payee) =>
  Promise.all([presetAccount(payee), payee.kind === PARTNER && presetSub(payee)])

/** The signed-in user as payee, for claims. */
export function payMe() {
  const { realName, id } = useSession().currentUser
  const payee = newPayee({ kind: EMPLOYEE, id, name: realName })
  void presetPayee(payee)
  return payee
}
