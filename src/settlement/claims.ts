import { defineStore } from 'pinia'
import { UNCLAIMED } from './records'

/** The tabs chosen last stay chosen while the app runs. */
export const useClaimTabs = defineStore('claimTabs', {
  state: () => ({ list: UNCLAIMED as number, objects: 'settlement' as 'settlement' | 'income' | 'lent' }),
})
