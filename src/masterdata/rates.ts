import { quotient } from '@/components/decimal'
import { listOf, refused } from '@/shell/http'
import { defineSlice } from '@/shell/store'
import { taxRates } from './api'
import type { TaxRate } from './records'

/** A tax rate as documents offer it: 13% has the value 0.13. */
export interface Rate {
  text: string
  value: number
  default: boolean
}

export const rates = defineSlice(() => ({ rateList: [] as Rate[] }), { mutationRateList: 'rateList' }, 'RateListReset')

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
  return rateList
}

/** Asks for the company's rates; a failed answer leaves those that are known. */
export async function loadRateList() {
  const answer = await taxRates({ status: 0 })
  if (answer.status === 200) return keepRates(listOf(answer.data))
  refused(answer)
  return rates.state.rateList
}

/** The company's rates, asked for only where they are not known yet. */
export async function ensureRateList() {
  return rates.state.rateList.length ? rates.state.rateList : loadRateList()
}
