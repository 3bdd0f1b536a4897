import { defineStore } from 'pinia'
import type { Attachment } from '@/components/files/attachment'

/** Draft of the feedback, kept until it has been sent. */
export const useFeedback = defineStore('feedback', { state: () => ({ text: '', files: [] as Attachment[] }) })
