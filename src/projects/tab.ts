import { defineStore } from 'pinia'

export const [PROJECTS, GROUPS] = [1, 2]

/** Whoever comes back to the projects finds the list that was looked at last. */
export const useProjectTab = defineStore('projectTab', { state: () => ({ projectTabIndex: PROJECTS }) })
