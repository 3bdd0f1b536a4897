import { computed, ref, watch } from 'vue'
import { amountOf } from '@/shell/format'
import { returnTo } from '@/shell/nav'
import { confirm, toast } from '@/shell/notice'
import type { ChainEditor } from '../approval/editorChains'
import { useApproverChain } from '../approval/useApproverChain'
import { sum } from '../decimal'
import { useDocForm } from '../document/useDocForm'
import { blankDraft, draftOf, openContract, type Opened } from './draft'
import { basic, missingFields } from './header'
import type { ContractDraft, ContractKind, Mode } from './kind'
import { lineOnWire } from './lines'
import { shareOut, termOnWire } from './plan'
import { DRAFT } from './records'
import { tellSplit } from './split'

interface Settings {
  kind: ContractKind
  mode: Mode
  /** The approver chain's settings. */
  editor: ChainEditor
  soId?: number | string
}

/** A contract in its editor: its form, its total, its approvers, and the two ways out. */
export function useContract({ kind, mode, editor, soId }: Settings) {
  const doc = useDocForm<ContractDraft, Opened>({
    // Even a new contract has something to open: the form that the company has defined.
    id: soId ?? 0,
    blank: () => blankDraft(kind),
    load: () => openContract(kind, mode, soId),
    take(opened) {
      if (opened.order && mode !== 'copy') chain.takeOver(opened.order)
      return draftOf(kind, mode, opened)
    },
  })

  const total = computed(() => {
    const { withLines, devo, header } = doc.form
    return withLines ? sum(devo.map(({ amount }) => amount)) : amountOf(header.amount.code)
  })
  // The plan follows the total that the user changes, not the one that arrives with the contract.
  watch([() => doc.form, total], ([form, now], [former, before]) => {
    if (form === former && now !== before) form.sevo = shareOut(now, form.sevo)
  })

  const chain = useApproverChain(editor, () => {
    const { order_type: type, project_id: project } = doc.form.header
    return doc.ready && { expenditureTypes: [type.value], projectId: project?.value, amount: total.value || undefined }
  })

  function body(status: number) {
    const { form } = doc
    return {
      docType: kind.docType,
      status,
      sellsOrderId: mode === 'copy' ? undefined : soId,
      basic: basic(kind, form),
      amount: total.value,
      ...(form.withLines && { taxRate: null }),
      devo: form.devo.map((line) => lineOnWire(line, kind, form.lineFields)),
      sevo: form.sevo.map(termOnWire),
      fjList: form.fjList,
      bz: form.bz,
      ...kind.body(form, total.value),
    }
  }

  const missing = ref<string[]>([])

  function fault() {
    missing.value = missingFields(kind, doc.form)
    if (missing.value.length) return '必填字段请填写完整！'
    return doc.form.withLines && !doc.form.devo.length && '请添加合同明细'
  }

  /** A new contract is split when it is submitted; a known one asks before a draft is saved, too. */
  async function confirmed(draft: boolean) {
    const question = (!draft || mode !== 'new') && kind.question?.(doc.form)
    return !question || confirm(question)
  }

  async function send(path: string, status: number) {
    const draft = status === DRAFT
    const problem = fault()
    if (problem) return toast(problem)
    if (!(await confirmed(draft))) return
    const sent = await doc.send(path, () => body(status), { chain })
    if (!sent) return
    if (!draft) {
      await tellSplit(sent.data)
      toast('提交成功！')
    }
    returnTo(kind.list, { keepAlive: true })
  }

  return {
    doc,
    total,
    chain,
    /** The fields that kept it from being sent. */
    missing,
    /** Whether this part of the contract stays as it is. */
    locked: (part: string) => !!kind.locks[mode]?.includes(part),
    save: () => send('/api/om/savesellsorder', DRAFT),
    submit: () => send('/api/om/submitsellsorder', kind.submitted(mode)),
  }
}
