import { difference, sum, type Num } from '@/components/decimal'
import { editedIn } from '@/components/document/conflicts'
import type { Needs } from '@/components/document/lacking'
import type { SellsOrder } from '@/kits/contract/records'
import { supplierOf, type SuppliedContract } from '@/kits/contract/supplier'
import { readInvoice } from '@/kits/incoming/api'
import type { IncomeInvoice } from '@/kits/incoming/records'
import { editedInvoice, type InvoiceDraft } from '@/kits/incoming/rules'
import { editedTerm, missingTerms, termsOfContract, type OpenTerm, type TermShare } from '@/kits/shares/terms'
import { amountOf, DATE_TIME, dateFormat } from '@/shell/format'
import { listOf, recordOf, type Envelope } from '@/shell/http'
import { flagOn, sameId, useSession } from '@/shell/session'
import { advanceOf, advanceOnWire, blankAdvance, editedAdvance, type AdvanceDraft } from './advanceForm'
import { openAdvance } from './api'
import { isWaiting, PREPAYMENT, type Advance } from './records'

type Id = number | string

/** The form data of a prepayment to a supplier, usually for a purchase contract. */
export interface PrepaymentDraft extends AdvanceDraft {
  sellOrderId?: Id
  sellOrderNO: string
  /** The project is that of the contract and cannot be changed. */
  projectLocked: boolean
  terms: TermShare[]
  invoice: InvoiceDraft
  /** The prepayment as it was loaded. Fields that the form does not show are sent back unchanged. */
  stored: Partial<Advance>
}

const editedContract = editedIn<PrepaymentDraft>(['sellOrderId'], { terms: editedTerm, invoice: editedInvoice })
export const editedPrepayment = (form: PrepaymentDraft) => ({ ...editedAdvance(form), ...editedContract(form) })

export function blankPrepayment(): PrepaymentDraft {
  const today = dateFormat(new Date())
  return {
    ...blankAdvance(PREPAYMENT), applyTime: today, repaymentTime: today, sellOrderId: undefined, sellOrderNO: '',
    projectLocked: false, terms: [], invoice: {}, stored: {},
  }
}

/** If a project is required and the contract has none, the user can choose one. */
const locksProject = (projectId: unknown) => !!projectId || !flagOn('project')

/** The fields of a contract that a prepayment uses. */
export type PaidContract = SuppliedContract & Pick<SellsOrder, 'sellsOrderId' | 'sellsOrderNo' | 'projectId' | 'projectName'>

export function ofContract(contract: PaidContract) {
  const { sellsOrderId, sellsOrderNo, projectId, projectName } = contract
  return {
    sellOrderId: sellsOrderId, sellOrderNO: sellsOrderNo, payee: supplierOf(contract), projectId: projectId ?? '',
    projectName: projectName ?? '', projectLocked: locksProject(projectId), terms: [] as TermShare[],
  }
}

export type Opened = { contract: SellsOrder } | { advance: Advance; invoice?: IncomeInvoice }

/** Loads a prepayment and its invoice. The editor opens only if both requests succeed. */
export async function openPrepayment(id: Id, copy: boolean): Promise<Envelope<Opened>> {
  const answer = await openAdvance(id)
  const advance = answer.status === 200 ? recordOf<Advance>(answer.data) : undefined
  if (!advance || copy || !advance.invoiceId) return { ...answer, data: advance && { advance } } as Envelope<Opened>
  const invoice = await readInvoice(advance.invoiceId)
  const known = invoice.status === 200 ? recordOf<IncomeInvoice>(invoice.data) : undefined
  return { ...invoice, data: known && { advance, invoice: known } } as Envelope<Opened>
}

export function prepaymentOf(opened: Opened, copy: boolean): Partial<PrepaymentDraft> {
  if ('contract' in opened) {
    const { contract } = opened
    return { ...ofContract(contract), subject: `${contract.sellsOrderAbstract ?? ''}预付款` }
  }
  const { advance, invoice = {} } = opened
  const { sellOrderId, sellOrderNO, settlementVO } = advance
  const terms = (settlementVO ?? []).filter(({ note }) => String(note) === 'true')
  return {
    ...advanceOf(advance, copy), sellOrderId, sellOrderNO, invoice,
    projectLocked: !!sellOrderId && locksProject(advance.projectId),
    stored: copy ? {} : advance,
    terms: terms.map((term) => ({ ...term, inputAmount: term.amount })),
  }
}

/**
 * Loads the open terms of the contract. While the stored prepayment awaits approval, its own amounts count as open, since saving
 * replaces them.
 */
export const openTerms = ({ sellOrderId, stored }: PrepaymentDraft) => async (): Promise<Envelope<OpenTerm[]>> => {
  const answer = await termsOfContract(sellOrderId!)()
  const reserves = isWaiting(stored.status) && stored.loanId && sameId(stored.sellOrderId, sellOrderId)
  if (answer.status !== 200 || !reserves) return answer
  const own = (stored.settlementVO ?? []).map((term) =>
    ({ ...term, wjamount: term.shallBeAmount, yjamount: term.yjAmount }))
  const others = listOf<OpenTerm>(answer.data).filter((one) =>
    !own.some(({ settlementId }) => sameId(settlementId, one.settlementId)))
  return { ...answer, data: [...own, ...others] }
}

export const linked = (terms: TermShare[]) => sum(terms.map(({ inputAmount }) => inputAmount))

/** Required fields of a prepayment with a contract: its amount must be fully linked to terms. */
export const termsToLink = ({ terms, sellOrderId, amount }: Pick<PrepaymentDraft, 'terms' | 'sellOrderId' | 'amount'>): Needs =>
  sellOrderId ? { 金额: amountOf(amount), ...missingTerms(difference(amount as Num, linked(terms))) } : {}

const onWire = ({ invoiceDate, createInvoice, ...invoice }: InvoiceDraft) => ({
  ...invoice, createInvoice, invoiceDate: dateFormat(invoiceDate || createInvoice || new Date(), DATE_TIME),
})

export function prepaymentOnWire(form: PrepaymentDraft, submit: boolean) {
  const { sellOrderId, sellOrderNO, terms, invoice, stored, ...common } = form
  const { payee } = common
  return {
    djlx: '预付款', payee: '', payeeId: '', payeeType: '', sellsOrderAbstract: '', bz: '', taxRate: 0,
    ownerName: useSession().currentUser.realName,
    ...stored,
    ...advanceOnWire(common, submit),
    ownerId: stored.ownerId ?? useSession().userId,
    sellOrderId,
    sellOrderNO,
    reciver: payee.name,
    subName: payee.subName,
    relatedBankName: payee.relatedBankName,
    relatedBankAccount: payee.relatedBankAccount,
    projectName: form.projectName,
    settlementVO: terms.map((term) => ({ ...term, amount: term.inputAmount, checked: true })),
    tmAll: Object.keys(invoice).length ? onWire(invoice) : undefined,
    documentTypeCode: 'QVL-YFK',
  }
}
