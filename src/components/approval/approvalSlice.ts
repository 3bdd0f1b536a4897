import { defineSlice } from '@/shell/store'
import { workflowInfo, type Approver, type Chain, type CopyRecipient } from './chain'

/** The approver chain of a document whose detail, editor and later steps are screens of their own. */
export const approvalSlice = defineSlice(
  () => ({
    selectUserList: [] as CopyRecipient[],
    examinationList: [] as Approver[],
    flowId: '' as number | string,
  }),
  {
    mutationSelectUserList: 'selectUserList',
    mutationExaminationList: 'examinationList',
    mutationFlowId: 'flowId',
  },
)

export function keepApproval({ flowId, approvers, copies }: Chain) {
  approvalSlice.mutationExaminationList({ examinationList: approvers })
  approvalSlice.mutationSelectUserList({ selectUserList: copies })
  approvalSlice.mutationFlowId({ flowId })
}

/** For the later steps of a document: the chain as its editor left it. */
export function keptWorkflowInfo() {
  const { flowId, examinationList, selectUserList } = approvalSlice.state
  return workflowInfo({ flowId, approvers: examinationList, copies: selectUserList })
}
