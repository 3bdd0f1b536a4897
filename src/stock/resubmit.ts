import { effectScope } from 'vue'
import { isSlot } from '@/components/approval/chain'
import { useApproverChain } from '@/components/approval/useApproverChain'
import { sendDocument } from '@/components/document/send'
import { useStoredRows } from '@/kits/goods/storedRows'
import { refused } from '@/shell/http'
import { go } from '@/shell/nav'
import { toast } from '@/shell/notice'
import { readDocument } from './api'
import { editable, typeInAddress, type Movement } from './directions'
import { draftOnWire, flowOf, storedDraft, type DraftLine } from './form'

/** Submits a stored document from its card, as its editor would. Where its submitter has to choose approvers, that opens. */
export async function submitStored(movement: Movement, id: number) {
  const { data: document, ...answer } = await readDocument(id, true)
  if (answer.status !== 200) return refused(answer)
  const draft = storedDraft(document)
  const rows = useStoredRows<DraftLine>(({ id: detailId, serviceId, inventoryId, direction = movement.direction }) =>
    !!detailId && { serviceId, detailId, inventoryId, direction })
  const fault = await rows.check(draft.inventoryDetails, true)
  if (fault) return toast(fault)

  const scope = effectScope()
  const chain = scope.run(() => useApproverChain({ kind: movement.doc }, () => flowOf(draft, movement)))!
  chain.takeOver(document)
  const ready = await chain.ready()
  scope.stop()
  if (!ready) return
  if (editable(document) && chain.people.approvers.some((one) => isSlot(one) && !one.userList?.length)) {
    return go(movement.editor, { id, type: typeInAddress(document.type), isEdit: true })
  }
  const request = { ...draftOnWire(draft, movement, true, rows.whole), workflowInfo: chain.workflowInfo() }
  if (await sendDocument(movement.submit, request)) toast('提交成功！')
}
