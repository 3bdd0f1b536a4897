import { defineStore } from 'pinia'
import type { Attachment } from '@/components/files/attachment'

/** What has not been sent yet: it is there again on the next visit. */
export const useFeedback = defineStore('feedback', { state: () => ({ text: '', files: [] as Attachment[] }) })
