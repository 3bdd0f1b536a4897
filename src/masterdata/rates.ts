import { quotient } from '@/components/decimal'
import { listOf } from '@/shell/http'
import { toast } from '@/shell/notice'
import { signIn } from '@/shell/session'
import { defineSlice } from '@/shell/store'
import { taxRates } from './api'
import type { TaxRate } from './records'

/** A tax rate as documents offer it: 13% has the value 0.13. */
export interface Rate {
  text: string
  value: number
  default: boolean
}

export const rates = defineSlice(() => ({ rateList: [] as Rate[] }), { mutationRateList: 'rateList' })
/** The company whose rates are known. */
let company: unknown

const RATE = /^(0|(100|[1-9]?\d(\.\d{1,3})?)%)$/

/** What keeps a text from being a tax rate, as a message. */
export const rateFault = (text: string) =>
  !text.trim() ? '请填写税率' : RATE.test(text) ? undefined : '税率格式出错！'

/** The rates that documents offer: those in force, in the company's order. */
export function keepRates(all: TaxRate[]) {
  const rateList = all
    .filter(({ status }) => Number(status) === 0)
    .map(({ codeKey, defaultFlag }) => ({
      text: codeKey,
      value: quotient(codeKey.slice(0, -1), 100),
      default: Number(defaultFlag) === 0,
    }))
  rates.mutationRateList({ rateList })
  company = signIn.state.currentUser.orgId
}

/** Asks for the company's rates; without an answer those that are known stay. */
export async function loadRateList() {
  const answer = await taxRates({ status: 0 })
  if (answer.status === 200) keepRates(listOf(answer.data))
  return answer
}

/** The company's rates, asked for only where they are not known yet. */
export async function ensureRateList() {
  const { orgId } = signIn.state.currentUser
  if (company !== orgId) rates.mutationRateList({ rateList: [] })
  if (!rates.state.rateList.length) {
    const { status, message } = await loadRateList()
    if (status !== 200) toast(message)
  }
  return rates.state.rateList
}
