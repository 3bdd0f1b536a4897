import { defineStore } from 'pinia'
import { quotient } from '@/components/decimal'
import { listOf } from '@/shell/http'
import { toast } from '@/shell/notice'
import { taxRates } from './api'
import type { TaxRate } from './records'

/** A tax rate as documents offer it: 13% has the value 0.13. */
export interface Rate {
  text: string
  value: number
  default: boolean
}

export const useRates = defineStore('rates', {
  state: () => ({ rateList: [] as Rate[] }),
})

const RATE = /^(0|(100|[1-9]?\d(\.\d{1,3})?)%)$/

/** Returns an error message if the text is not a tax rate. */
export const rateFault = (text: string) =>
  !text.trim() ? '请填写税率' : RATE.test(text) ? undefined : '税率格式出错！'

/** Caches the valid rates for documents, in the company's order. */
export function keepRates(all: TaxRate[]) {
  useRates().rateList = all
    .filter(({ status, codeKey }) => Number(status) === 0 && codeKey)
    .map(({ codeKey, defaultFlag }) => ({
      text: codeKey,
      value: quotient(codeKey.slice(0, -1), 100),
      default: Number(defaultFlag) === 0,
    }))
}

/** Loads the company's rates. If that fails, the cached ones stay. */
export async function loadRateList() {
  const answer = await taxRates({ status: 0 })
  if (answer.status === 200) keepRates(listOf(answer.data))
  return answer
}

/** Returns the company's rates, and loads them only if they are not cached yet. */
export async function ensureRateList() {
  const rates = useRates()
  if (!rates.rateList.length) {
    const { status, message } = await loadRateList()
    if (status !== 200) toast(message)
  }
  return rates.rateList
}

/** Props of a `WheelCell` that offers the company's rates. */
export const rateWheel = { load: ensureRateList, place: '设置 - 税率配置' }
