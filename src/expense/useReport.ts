/*
 * Configures the shared document form for expense reports. A new report starts from a blank draft
 * or from the defaults of a contract, while an existing one is read by id and converted to a
 * draft. Saving goes through the checks, then `reportOnWire` builds the request, and `done`
 * handles write-off, notification and navigation. Several callbacks read `doc`, which is assigned
 * once `useDocForm` returns, so they must not run during that call.
 */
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
import { isOneOf } from '@/shell/status'
import { readReport } from './api'
import { limitsOf, type SettlementDefaults } from './contractSettlement'
import type { EditorKind } from './editorKinds'
import { offerWriteOff } from './offerWriteOff'
import { DRAFT, isWaiting, REIMBURSEMENT, REJECTED, type ExpenseReport } from './records'
import { blankReport, editedReport, matchStoredLines, reportOf, reportOnWire, type ReportDraft } from './reportForm'
import { reportKind } from './reportKinds'

type Id = number | string

export interface ReportParams {
  /** -1 for a new report. */
  id: Id
  /** Creates a copy of the report with this `id`. */
  type: 'copy'
}

/**
 * A non-empty string is the message that stops saving. With '', false or undefined the next check
 * in the chain runs.
 */
type Fault = string | false | undefined

interface Settings {
  kind: EditorKind
  params: Partial<ReportParams>
  blank?: () => ReportDraft
  /** Loads the contract for a new settlement. */
  contract?: () => Promise<Envelope<SettlementDefaults>>
  /**
   * Runs after the project check and the older checks, and only if they found no fault.
   */
  check?: (form: ReportDraft, submit: boolean) => Fault | Promise<Fault>
  handOver?: (form: ReportDraft, request: object) => boolean
  /** Leaves the editor after saving. Default: returns to the list. */
  leave?: (erId: Id) => void
  /** After submitting, offers to write off open advances of the payee. */
  writeOff?: boolean
  saved?: () => void
}

/**
 * Checks of the older forms. Settlements of a contract need no number or payee, since these are set automatically. Drafts of
 * reimbursements can be saved without lines.
 */
async function olderFault({ createTime, details, erNo, payee }: ReportDraft, kind: EditorKind, submit: boolean): Promise<Fault> {
  const needsNumberAndPayee = submit && !kind.byContract
  if (!details.length && (submit || kind.erType !== REIMBURSEMENT)) return '请添加记录'
  const open = await inOpenPeriod(createTime)
  // Only a definite refusal produces the message about the period. An undefined answer returns ''
  // instead.
  if (!open) return open === undefined ? '' : '所选日期不在会计期'
  return needsNumberAndPayee && ((!erNo && '请填写编号！') || (!payee.id && '请选择收款人！'))
}

/** The editor form for all kinds of reports. */
export function useReport({ kind, params, blank, contract, check, handOver, leave, writeOff, saved }: Settings) {
  const { id = -1, type } = params
  // The id can be a number or text from the route, so both -1 and '-1' must count as new.
  const isNew = String(id) === '-1'
  // A copy is not new: `id` names its source, which still has to be read. It differs from editing
  // in that change tracking is off and the stored approvers are not used.
  const copy = type === 'copy'

  // Evaluated when the request is built, so it reflects the chain at that moment. Without a chain
  // the list is empty.
  const copies = (): object[] => doc.chain?.people.copies ?? []

  async function loadLimits(stored: Partial<ExpenseReport>) {
    const limits = await limitsOf(stored)
    // The user may pick another contract while the limits are loading. Without this comparison,
    // the limits of the earlier contract would overwrite the form.
    if (sameId(doc.form.sellOrderId, stored.sellOrderId)) applyDefaults(() => Object.assign(doc.form, limits))
  }

  const { list, listParams } = reportKind(kind.erType)
  const doc = useDocForm<ReportDraft, ExpenseReport | SettlementDefaults>({
    // A stored report already has a payee, so the current user is not the default.
    blank: blank ?? (() => blankReport(isNew ? kind : { ...kind, forMe: false })),
    from: isNew ? contract : () => readReport(id),
    toForm(from) {
      // Only the defaults of a contract have `draft`, which tells them apart from a stored report.
      // The account is preset without waiting, so the form opens at once. The spread is shallow,
      // so the draft keeps the same payee object that `presetAccount` received.
      if ('draft' in from) {
        void presetAccount(from.draft.payee!)
        return { ...from.draft, erSubject: from.subject }
      }
      return reportOf(from, kind, copy)
    },
    changes: !isNew && !copy,
    edited: editedReport,
    // Reads the stored report again. If a save request got lost, its lines, the form's current
    // lines and the stored ones are matched first, so the form holds the matched lines before the
    // caller gets the answer. A failed read leaves the form untouched.
    async reload(): Promise<Envelope<ExpenseReport>> {
      const answer = await readReport(id)
      const { form, lostRequest } = doc
      if (answer.status === 200 && lostRequest) {
        form.details = matchStoredLines(form.details, lostRequest.content.details, answer.data)
      }
      return answer
    },
    // Contract defaults have no `erId`, so a settlement not yet saved never counts as waiting.
    waiting: (from) => 'erId' in from && isWaiting(from.status),
    unapproved: (from) => 'erId' in from && (isWaiting(from.status) || isOneOf(from.status, DRAFT, REJECTED)),
    approvers: {
      kind: 'expense',
      ...kind.approvers,
      // Derived from the current form, so the person, project, total and expense types all
      // influence which approvers are found. Kinds that identify the person by `userId` always ask
      // with REIMBURSEMENT, whatever their own type is. The others send their type, and an empty
      // project becomes undefined.
      by: ({ erType, personId, projectId, details }) => ({
        ...(kind.personField === 'userId'
          ? { tabType: REIMBURSEMENT, userId: personId, projectId }
          : { tabType: erType, projectId: projectId || undefined }),
        amount: totalOf(details),
        expenditureTypes: details.map(({ expensesType }) => expensesType),
      }),
      stored: !copy && ((from) => ('draft' in from ? undefined : from)),
    },
    // The first fault wins: project, then the older checks, then the check of the particular
    // editor. The project is required for drafts as well when the flag is on.
    check: async (form, submit) =>
      (flagOn('project') && !form.projectId && '请选择项目！') ||
      (kind.older && (await olderFault(form, kind, submit))) ||
      check?.(form, submit),
    path: '/api/es/saveEr',
    body: (form, submit) => reportOnWire(form, kind, submit, copies()),
    handOver,
    list,
    listParams: () => listParams ?? {},
    // The order matters: when `offerWriteOff` takes over, this returns before the notification,
    // the toast and the navigation, which would otherwise pull the user off that step.
    async done({ data }, submit) {
      saved?.()
      // The server answers with a record or with the bare id: both { erId: 12 } and 12 give 12
      // here. Approvers to notify come only with a record. Without an id, neither the write-off
      // nor `leave` is possible, and the user returns to the list.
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
  // Runs when `stored` is replaced, not at setup. Reports without a contract have no limits to
  // load.
  watch(() => doc.form.stored, (stored) => stored.sellOrderId && void loadLimits(stored))
  return doc
}

export const mayWriteOff = () => can('er:es:hx')
