import { watch } from 'vue'
import { offerDing } from '@/components/approval/ding'
import { presetAccount } from '@/components/document/payee'
import { inOpenPeriod } from '@/components/document/period'
import { applyDefaults } from '@/components/document/changes'
import { useDocForm } from '@/components/document/useDocForm'
import { totalOf } from '@/kits/spending/lines'
import { recordOf, type Envelope } from '@/shell/http'
import { returnTo } from '@/shell/nav'
import { toast } from '@/shell/notice'
import { can, flagOn, sameId } from '@/shell/session'
import { readReport } from './api'
import { limitsOf, type Begun } from './contractSettlement'
import type { EditorKind } from './editorKinds'
import { offerWriteOff } from './offerWriteOff'
import { isWaiting, REIMBURSEMENT, type ExpenseReport } from './records'
import { blankReport, editedReport, reportOf, reportOnWire, storedByNow, type ReportDraft } from './reportForm'
import { reportKind } from './reportKinds'

type Id = number | string

export interface ReportParams {
  /** -1 begins a new report. */
  id: Id
  /** A new one that begins like the one in `id`. */
  type: 'copy'
}

type Fault = string | false | undefined

interface Settings {
  kind: EditorKind
  params: Partial<ReportParams>
  blank?: () => ReportDraft
  /** Reads the contract that a new settlement begins with. */
  contract?: () => Promise<Envelope<Begun>>
  check?: (form: ReportDraft, submit: boolean) => Fault | Promise<Fault>
  handOver?: (form: ReportDraft, request: object) => boolean
  /** Where the user goes from a saved report, if not to the list of its kind. */
  leave?: (erId: Id) => void
  /** Who is offered to write off what was advanced to the payee. */
  writeOff?: boolean
  saved?: () => void
}

/** A settlement of a contract gets its number and its payee without the user; the draft of a claim can be without records. */
async function olderFault({ createTime, details, erNo, payee }: ReportDraft, kind: EditorKind, submit: boolean): Promise<Fault> {
  const named = submit && !kind.byContract
  if (!details.length && (submit || kind.erType !== REIMBURSEMENT)) return '请添加记录'
  const open = await inOpenPeriod(createTime)
  if (!open) return open === undefined ? '' : '所选日期不在会计期'
  return named && ((!erNo && '请填写编号！') || (!payee.id && '请选择收款人！'))
}

/** A report of any kind in its editor. */
export function useReport({ kind, params, blank, contract, check, handOver, leave, writeOff, saved }: Settings) {
  const { id = -1, type } = params
  const isNew = String(id) === '-1'
  const copy = type === 'copy'

  const copies = (): object[] => doc.chain?.people.copies ?? []

  async function limit(stored: Partial<ExpenseReport>) {
    const limits = await limitsOf(stored)
    if (sameId(doc.form.sellOrderId, stored.sellOrderId)) applyDefaults(() => Object.assign(doc.form, limits))
  }

  const { list, listParams } = reportKind(kind.erType)
  const doc = useDocForm<ReportDraft, ExpenseReport | Begun>({
    // A stored report brings its own payee.
    blank: blank ?? (() => blankReport(isNew ? kind : { ...kind, forMe: false })),
    from: isNew ? contract : () => readReport(id),
    take(from) {
      if ('draft' in from) {
        void presetAccount(from.draft.payee!)
        return { ...from.draft, erSubject: from.subject }
      }
      return reportOf(from, kind, copy)
    },
    changes: !isNew && !copy,
    edited: editedReport,
    async again(): Promise<Envelope<ExpenseReport>> {
      const answer = await readReport(id)
      if (answer.status === 200) doc.form.details = storedByNow(doc.form.details, answer.data)
      return answer
    },
    waiting: (from) => 'erId' in from && isWaiting(from.status),
    approvers: {
      kind: 'expense',
      ...kind.approvers,
      by: ({ erType, personId, projectId, details }) => ({
        ...(kind.personField === 'userId'
          ? { tabType: REIMBURSEMENT, userId: personId, projectId }
          : { tabType: erType, projectId: projectId || undefined }),
        amount: totalOf(details),
        expenditureTypes: details.map(({ expensesType }) => expensesType),
      }),
      stored: !copy && ((from) => ('draft' in from ? undefined : from)),
    },
    check: async (form, submit) =>
      (flagOn('project') && !form.projectId && '请选择项目！') ||
      (kind.older && (await olderFault(form, kind, submit))) ||
      check?.(form, submit),
    path: '/api/es/saveEr',
    body: (form, submit) => reportOnWire(form, kind, submit, copies()),
    handOver,
    list,
    listParams: () => listParams ?? {},
    async done({ data }, submit) {
      saved?.()
      const answer = recordOf<{ erId: Id; verifiers?: unknown }>(data)
      const erId = answer ? answer.erId : (data as Id | null)
      const { erType, payee, details } = doc.form
      if (submit && writeOff && erId && (await offerWriteOff({ erId, erType, amount: totalOf(details), payee }))) return
      if (submit && answer) await offerDing(`${doc.form.typeName}单据`, answer.verifiers)
      toast(submit ? '该报销单已提交' : '保存成功！')
      if (leave && erId) leave(erId)
      else returnTo(list, listParams)
    },
  })
  watch(() => doc.form.stored, (stored) => stored.sellOrderId && void limit(stored))
  return doc
}

/** Those who may write advances off are asked for it after they have claimed something. */
export const mayWriteOff = () => can('er:es:hx')
