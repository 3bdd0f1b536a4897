import { computed, reactive, ref, toRaw, watch } from 'vue'
import type { ChainSettings } from '@/components/approval/useApproverChain'
import { round, sum, type Num } from '@/components/decimal'
import { useDocForm } from '@/components/document/useDocForm'
import { amountOf } from '@/shell/format'
import { onlyLatest } from '@/shell/latest'
import { confirm } from '@/shell/notice'
import { blankDraft, contractNow, draftOf, editedContract, openContract, type Opened } from './draft'
import { basic, missingFields } from './header'
import type { ContractDraft, ContractKind, Mode } from './kind'
import { lineOnWire } from './lines'
import { shareOut, termOnWire } from './plan'
import { DRAFT, PURCHASES, WAITING, type SettlementCondition } from './records'
import { tellSplit } from './split'

const RESTS = '存为草稿后合同暂停执行，由创建人提交审批后才能继续，确定保存吗？'

interface Settings {
  kind: ContractKind
  mode: Mode
  /** What the submitter can change about the approvers, where the usual is not meant. */
  approvers?: Partial<ChainSettings>
  soId?: number | string
}

const totalOf = ({ withLines, devo, header }: ContractDraft) =>
  withLines ? sum(devo.map(({ amount }) => amount)) : round(amountOf(header.amount.code))

/** A contract in its editor: its form and its total. */
export function useContract({ kind, mode, approvers, soId }: Settings) {
  /** The fields that kept it from being sent. */
  const missing = ref<string[]>([])
  const latest = onlyLatest()
  let opened: Opened | undefined

  const doc = useDocForm<ContractDraft, Opened>({
    blank: () => blankDraft(kind),
    // Even a new contract has something to open: the form that the company has defined.
    async from() {
      const answer = await openContract(kind, mode, soId, latest)
      opened = answer.data
      return answer
    },
    take: (opened) => draftOf(kind, mode, opened),
    changes: !['new', 'copy'].includes(mode),
    edited: editedContract(kind),
    status: ({ order }) => order?.status,
    waiting: ({ order }) => order?.status === WAITING,
    again: () => contractNow(kind, soId ?? '', opened!),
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
      if (!submit && form.runs && !(await confirm(RESTS))) return ''
      // A new contract is split when it is submitted; a known one asks before a draft is saved, too.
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
        // In a draft of a purchase they name no contract.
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
  /** The plan as it was agreed for a total, and what became of it for another one. */
  let agreed: { total: Num; terms: SettlementCondition[]; shared: SettlementCondition[] } | undefined
  // The plan follows the total that the user changes, not the one that arrives with the contract.
  watch([() => doc.form, total], ([form, now], [former, before]) => {
    if (form !== former || now === before) return
    const terms = toRaw(form.sevo)
    if (agreed?.shared !== terms) agreed = { total: before, terms, shared: terms }
    // Whoever goes back to the former total finds its plan again, to the cent.
    form.sevo = now === agreed.total ? agreed.terms : shareOut(now, agreed.terms)
    agreed.shared = toRaw(form.sevo)
  })

  /** Whether this part of the contract stays as it is. */
  const locked = (part: string) => !!kind.locks[mode]?.includes(part)
  /** Which parts the contract goes on with as a whole, if it came with them. */
  const stays = reactive({ lines: false, plan: locked('plan') })
  watch(() => doc.form, ({ withLines, withPlan }) => {
    stays.lines = withLines && locked('lines')
    stays.plan = locked('plan') || (withPlan && locked('agreed'))
  })

  return { doc, total, missing, locked, stays }
}
