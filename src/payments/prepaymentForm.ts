import { difference, sum, type Num } from '@/components/decimal'
import { editedIn } from '@/components/document/conflicts'
import type { Needs } from '@/components/document/lacking'
import type { SellsOrder } from '@/kits/contract/records'
import { supplierOf, type SuppliedContract } from '@/kits/contract/supplier'
import { readInvoice } from '@/kits/incoming/api'
import type { IncomeInvoice } from '@/kits/incoming/records'
import { editedInvoice, type InvoiceDraft } from '@/kits/incoming/rules'
import { editedTerm, termsOfContract, toLink, type OpenTerm, type TermShare } from '@/kits/shares/terms'
import { amountOf, DATE_TIME, dateFormat } from '@/shell/format'
import { listOf, recordOf, type Envelope } from '@/shell/http'
import { flagOn, sameId, useSession } from '@/shell/session'
import { advanceOf, advanceOnWire, blankAdvance, editedAdvance, type AdvanceDraft } from './advanceForm'
import { openAdvance } from './api'
import { isWaiting, PREPAYMENT, type Advance } from './records'

type Id = number | string

/** An advance to a supplier, mostly on a purchase contract. */
export interface PrepaymentDraft extends AdvanceDraft {
  sellOrderId?: Id
  sellOrderNO: string
  /** The project follows the contract. */
  projectLocked: boolean
  terms: TermShare[]
  invoice: InvoiceDraft
  /** What the form does not show goes back as it came. */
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

/** Where a project is demanded and the contract has none, it can be chosen. */
const locks = (projectId: unknown) => !!projectId || !flagOn('project')

/** What a contract says of a prepayment on it. */
export type PaidContract = SuppliedContract & Pick<SellsOrder, 'sellsOrderId' | 'sellsOrderNo' | 'projectId' | 'projectName'>

export function ofContract(contract: PaidContract) {
  const { sellsOrderId, sellsOrderNo, projectId, projectName } = contract
  return {
    sellOrderId: sellsOrderId, sellOrderNO: sellsOrderNo, payee: supplierOf(contract), projectId: projectId ?? '',
    projectName: projectName ?? '', projectLocked: locks(projectId), terms: [] as TermShare[],
  }
}

export type Opened = { contract: SellsOrder } | { advance: Advance; invoice?: IncomeInvoice }

/** A stored prepayment with its invoice: it can be changed only once both are there. */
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
    ...advanceOf(advance, copy), sellOrderId, sellOrderNO, projectLocked: !!sellOrderId && locks(advance.projectId), invoice,
    stored: copy ? {} : advance,
    terms: terms.map((term) => ({ ...term, inputAmount: term.amount })),
  }
}

/**
 * The terms of the contract that can be paid ahead. What the stored request keeps of them until it is decided, it can have
 * again.
 */
export const openTerms = ({ sellOrderId, stored }: PrepaymentDraft) => async (): Promise<Envelope<OpenTerm[]>> => {
  const answer = await termsOfContract(sellOrderId!)()
  const keeps = isWaiting(stored.status) && stored.loanId && sameId(stored.sellOrderId, sellOrderId)
  if (answer.status !== 200 || !keeps) return answer
  const own = (stored.settlementVO ?? []).map((term) =>
    ({ ...term, wjamount: term.shallBeAmount, yjamount: term.yjAmount }))
  const others = listOf<OpenTerm>(answer.data).filter((one) =>
    !own.some(({ settlementId }) => sameId(settlementId, one.settlementId)))
  return { ...answer, data: [...own, ...others] }
}

export const linked = (terms: TermShare[]) => sum(terms.map(({ inputAmount }) => inputAmount))

/** What a prepayment on a contract lacks: terms of it take up its amount. */
export const termsToLink = ({ terms, sellOrderId, amount }: Pick<PrepaymentDraft, 'terms' | 'sellOrderId' | 'amount'>): Needs =>
  sellOrderId ? { 金额: amountOf(amount), ...toLink(difference(amount as Num, linked(terms))) } : {}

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
