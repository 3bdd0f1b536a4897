import { defineStore } from 'pinia'
import { device } from './storage'
import { currentVisit } from './visits'

export const HOME_STEPS = 4
export const LIST_STEPS = 5

/** How far the user is in the guides for new users: one on Home, one on the lists. Each runs once per device. */
export const useGuide = defineStore('guide', {
  state: () => ({
    newerStep: device.get('newerStep') === null ? 2 : HOME_STEPS,
    newerStepList: device.get('newerListStep') === null ? 1 : LIST_STEPS,
    /** Home's guide is on. */
    showNewerModal: false,
  }),
})

/** Whether the tips about lists lie over the one that is shown. */
export const listGuided = () => !!currentVisit.value?.route.guide && useGuide().newerStepList < LIST_STEPS
