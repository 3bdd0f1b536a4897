import type { Attachment } from '@/components/files/attachment'
import { defineSlice } from '@/shell/store'

/** Feedback that has not been sent yet; it stays while the user looks something up. */
export const feedback = defineSlice(
  () => ({ feedback: '', feedbackFjList: [] as Attachment[] }),
  { UpdateFeedback: 'feedback', UpdateFjList: 'feedbackFjList' },
  'SetFeedbackReset',
)
