import { effectScope } from 'vue'
import { isSlot } from '@/components/approval/chain'
import { useApproverChain } from '@/components/approval/useApproverChain'
import { sendDocument } from '@/components/document/send'
import { stockKindOf } from '@/kits/goods/kindTable'
import { useStoredRows } from '@/kits/goods/storedRows'
import { lockWhile, recordOf, showError } from '@/shell/http'
import { go } from '@/shell/nav'
import { toast } from '@/shell/notice'
import { readDocument } from './api'
import type { Movement } from './directions'
import { draftOnWire, flowOf, rowsOf, storedDraft } from './form'
import type { StockDocument } from './records'

/** The request that the editor would send for the unchanged document; undefined if the user has to complete something first. */
async function requestOf(movement: Movement, id: number) {
  const answer = await readDocument(id, true)
  const document = answer.status === 200 && recordOf<StockDocument>(answer.data)
  if (!document) return void showError(answer)
  const draft = storedDraft(document)
  const rows = useStoredRows(rowsOf(movement))
  // Cost adjustments need no attribute rows, since they apply to all lots.
  const fault = await rows.check(draft.inventoryDetails, !stockKindOf(document).revalues)
  if (fault) return void toast(fault)

  const scope = effectScope()
  const chain = scope.run(() => useApproverChain({ kind: movement.doc }, () => flowOf(draft, movement)))!
  chain.takeOver(document)
  const ready = await chain.ready()
  scope.stop()
  if (!ready) return undefined
  const { editor } = stockKindOf(document)
  if (editor && chain.people.approvers.some((one) => isSlot(one) && !one.userList?.length)) {
    return void go(movement.editor, { id, type: editor, isEdit: true })
  }
  return { ...draftOnWire(draft, movement, true, rows.whole), workflowInfo: chain.workflowInfo() }
}

/** Submits a stored document from the list. If the user has to choose approvers, the editor opens instead. */
export async function submitStored(movement: Movement, id: number) {
  const request = await lockWhile(requestOf(movement, id))
  if (request && (await sendDocument(movement.submit, request))) toast('提交成功！')
}
