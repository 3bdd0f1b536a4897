import { defineStore } from 'pinia'

export const [PROJECTS, GROUPS] = [1, 2]

/** Remembers the last tab for when the user returns to the projects. */
export const useProjectTab = defineStore('projectTab', { state: () => ({ projectTabIndex: PROJECTS }) })
