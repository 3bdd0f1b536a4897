import { defineStore } from 'pinia'
import { device } from './storage'
import { currentVisit } from './visits'

export const HOME_STEPS = 4
export const LIST_STEPS = 5

/** Progress in the two guides for new users, one on Home and one on lists. Finished guides are stored on the device. */
export const useGuide = defineStore('guide', {
  state: () => ({
    newerStep: device.get('newerStep') === null ? 2 : HOME_STEPS,
    newerStepList: device.get('newerListStep') === null ? 1 : LIST_STEPS,
    /** Home's guide is open. */
    showNewerModal: false,
  }),
})

/** Whether the guide for lists is shown over the current screen. */
export const listGuided = () => !!currentVisit.value?.route.guide && useGuide().newerStepList < LIST_STEPS
