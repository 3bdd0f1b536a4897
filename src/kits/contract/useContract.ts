import { computed, reactive, ref, toRaw, watch } from 'vue'
import type { ChainSettings } from '@/components/approval/useApproverChain'
import { round, sum, type Num } from '@/components/decimal'
import { useDocForm } from '@/components/document/useDocForm'
import { amountOf } from '@/shell/format'
import { onlyLatest } from '@/shell/latest'
import { confirm } from '@/shell/notice'
import { isOneOf } from '@/shell/status'
import { blankDraft, contractNow, draftOf, editedContract, openContract, type Opened } from './draft'
import { basic, missingFields } from './header'
import type { ContractDraft, ContractKind, Mode } from './kind'
import { lineOnWire } from './lines'
import { shareOut, termOnWire } from './plan'
import { DRAFT, PURCHASES, REJECTED, WAITING, type SettlementCondition } from './records'
import { tellSplit } from './split'

const SUSPENDS = '存为草稿后合同暂停执行，由创建人提交审批后才能继续，确定保存吗？'

interface Settings {
  kind: ContractKind
  mode: Mode
  /** Overrides the default settings for choosing approvers and copy recipients. */
  approvers?: Partial<ChainSettings>
  soId?: number | string
}

const totalOf = ({ withLines, devo, header }: ContractDraft) =>
  withLines ? sum(devo.map(({ amount }) => amount)) : round(amountOf(header.amount.code))

/** The state of the contract editor: the form, its total and its locked parts. */
export function useContract({ kind, mode, approvers, soId }: Settings) {
  /** The names of required fields that were empty at the last attempt to save. */
  const missing = ref<string[]>([])
  const latest = onlyLatest()
  let opened: Opened | undefined

  const doc = useDocForm<ContractDraft, Opened>({
    blank: () => blankDraft(kind),
    // A new contract needs loading too, since companies define the fields of the form.
    async from() {
      const answer = await openContract(kind, mode, soId, latest)
      opened = answer.data
      return answer
    },
    toForm: (opened) => draftOf(kind, mode, opened),
    changes: !['new', 'copy'].includes(mode),
    edited: editedContract(kind),
    status: ({ order }) => order?.status,
    waiting: ({ order }) => order?.status === WAITING,
    unapproved: ({ order }) => isOneOf(order?.status, DRAFT, WAITING, REJECTED),
    reload: () => contractNow(kind, soId ?? '', opened!),
    approvers: {
      kind: kind.docKind,
      ...approvers,
      stored: mode !== 'copy' && (({ order }) => order),
      by(form) {
        const { order_type: type, project_id: project } = form.header
        return { expenditureTypes: [type.value], projectId: project?.value, amount: totalOf(form) || undefined }
      },
    },
    async check(form, submit) {
      missing.value = missingFields(kind, form)
      if (missing.value.length) return '必填字段请填写完整！'
      if (form.withLines && !form.devo.length) return '请添加合同明细'
      if (!submit && form.runs && !(await confirm(SUSPENDS))) return ''
      // A new contract is split only when it is submitted. In other modes, saving a draft needs the confirmation too.
      const question = (submit || mode !== 'new') && kind.question?.(form)
      return !question || (await confirm(question)) ? undefined : ''
    },
    path: (_form, submit) => (submit ? '/api/om/submitsellsorder' : '/api/om/savesellsorder'),
    body: (form, submit) => ({
      docType: kind.docType,
      status: submit ? kind.submitted(mode) : DRAFT,
      sellsOrderId: mode === 'copy' ? undefined : soId,
      basic: basic(kind, form),
      amount: totalOf(form),
      ...(form.withLines && { taxRate: null }),
      devo: form.devo.map((line) => ({
        ...lineOnWire(line, kind, form.lineFields),
        // Lines in a draft of a purchase contract are sent without its id.
        ...(kind.docType === PURCHASES && !submit && { sellsOrderId: '' }),
      })),
      sevo: form.sevo.map(termOnWire),
      fjList: form.fjList,
      bz: form.bz,
      ...kind.body?.(form, totalOf(form)),
    }),
    success: (_, submit) => (submit ? '提交成功！' : ''),
    list: kind.list,
    after: ({ data }, submit) => submit && tellSplit(data),
  })

  const total = computed(() => totalOf(doc.form))
  /** `terms` is the payment plan for `total`; `shared` is the plan calculated from it for the current total. */
  let original: { total: Num; terms: SettlementCondition[]; shared: SettlementCondition[] } | undefined
  // Recalculate the plan when the user changes the total, but not when a contract is loaded into the form.
  watch([() => doc.form, total], ([form, now], [previousForm, before]) => {
    if (form !== previousForm || now === before) return
    const terms = toRaw(form.sevo)
    if (original?.shared !== terms) original = { total: before, terms, shared: terms }
    // If the user returns to the original total, restore its plan, since rounding could have changed it.
    form.sevo = now === original.total ? original.terms : shareOut(now, original.terms)
    original.shared = toRaw(form.sevo)
  })

  /** Returns whether a part of the form is locked, by its name in `kind.locks`. */
  const locked = (part: string) => !!kind.locks[mode]?.includes(part)
  /** Whether the sections `lines` and `plan` are locked, as described in `ContractKind.locks`. */
  const lockedParts = reactive({ lines: false, plan: locked('plan') })
  watch(() => doc.form, ({ withLines, withPlan }) => {
    lockedParts.lines = withLines && locked('lines')
    lockedParts.plan = locked('plan') || (withPlan && locked('agreed'))
  })

  return { doc, total, missing, locked, lockedParts }
}
