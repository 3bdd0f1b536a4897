import { difference, sum } from '@/components/decimal'
import { presetAccount } from '@/components/document/payee'
import { readContract } from '@/kits/contract/api'
import { pickPurchaseContract } from '@/kits/contract/pick'
import type { SellsOrder, SettlementCondition } from '@/kits/contract/records'
import { PURCHASES } from '@/kits/contract/records'
import { supplierOf } from '@/kits/contract/supplier'
import { shareOverTerms, termsOfContract, termsOfReport } from '@/kits/shares/terms'
import { totalOf } from '@/kits/spending/lines'
import type { SpendingLine } from '@/kits/spending/records'
import { amountOf, DATE_TIME, dateFormat } from '@/shell/format'
import { call, lockWhile, recordOf, showError, type Envelope } from '@/shell/http'
import { sameId } from '@/shell/session'
import { isWaiting, type ExpenseReport } from './records'
import type { ReportDraft } from './reportForm'

type Id = number | string
/** With 2, automatic terms are left out, since the server settles them on their date. With 3, they can be settled earlier. */
export type SettlementMode = 2 | 3

/** A purchase contract with the expense type of its lines. */
type SettledContract = SellsOrder & { typeId?: number; typeName?: string }

/** Loads the part of a contract's prepayment that is not written off yet. */
async function openPrepayment(soId: Id): Promise<Envelope<number>> {
  const answer = await call<{ nwo?: number } | null>('/api/es/getWriteOffAmount', { soId }, { method: 'GET', quiet: true })
  return { ...answer, data: amountOf(recordOf<{ nwo?: number }>(answer.data)?.nwo) }
}

/** Converts the contract lines that are not fully settled to spending lines, with their open amounts. */
function linesOf({ devo, typeId, typeName }: SettledContract): SpendingLine[] {
  return devo
    .map((line) => ({
      ...line, amount: difference(line.amount, line.settlementAmount), expensesDate: dateFormat(line.createTime, DATE_TIME),
      expensesType: typeId, expensesName: typeName, typeName,
    }))
    .filter(({ amount }) => amount > 0) as SpendingLine[]
}

/** The open amount of each contract line, by `detailId`. */
const openOf = (lines: SpendingLine[]) =>
  Object.fromEntries(lines.map(({ detailId, amount }) => [String(detailId), Number(amount)]))

/**
 * Loads the upper limits for a stored settlement. While it awaits approval, its own amounts are added to the open ones, since
 * saving replaces them.
 */
export async function limitsOf({ sellOrderId, status, writeOffAmount, esDetails }: Partial<ExpenseReport>) {
  const [prepaid, contract] = await Promise.all([
    openPrepayment(sellOrderId!), readContract(sellOrderId!, { docType: PURCHASES, settlement: 2 }),
  ])
  const waiting = isWaiting(status)
  const found = recordOf<SettledContract>(contract.data)
  const openLines = openOf(found ? linesOf(found) : [])
  for (const { detailId, amount } of waiting ? (esDetails?.list ?? []) : []) {
    openLines[String(detailId)] = sum([openLines[String(detailId)], amount])
  }
  return { prepaid: sum([prepaid.data, waiting ? writeOffAmount : 0]), openLines }
}

function draftOf(contract: SettledContract, prepaid: number): Partial<ReportDraft> {
  const { sellsOrderId, sellsOrderNo, projectId, projectName } = contract
  const details = linesOf(contract)
  return {
    sellOrderId: sellsOrderId, sellOrderNo: sellsOrderNo, payee: supplierOf(contract), projectId: projectId ?? '',
    projectName: projectName ?? '', details, settlements: [], prepaid, openLines: openOf(details),
    writeOffAmount: Math.min(prepaid, totalOf(details)),
  }
}

/** Defaults for a new settlement, taken from its contract. */
export interface SettlementDefaults {
  subject: string
  draft: Partial<ReportDraft>
}

export async function beginSettlement(soId: Id, settlement: SettlementMode): Promise<Envelope<SettlementDefaults>> {
  const [contract, prepaid] = await Promise.all([readContract(soId, { docType: PURCHASES, settlement }), openPrepayment(soId)])
  const failed = [contract, prepaid].find(({ status }) => status !== 200)
  const found = recordOf<SettledContract>(contract.data)
  const data = !failed && found && { subject: `${found.sellsOrderAbstract ?? ''}报销`, draft: draftOf(found, prepaid.data) }
  return { ...(failed ?? contract), data: data as SettlementDefaults }
}

/** Lets the user choose a contract, and fills in its lines, supplier and project. */
export async function chooseContract(form: ReportDraft, settlement: SettlementMode) {
  const contract = await pickPurchaseContract({ isHaveAmount: 2 })
  if (!contract || sameId(contract.sellsOrderId, form.sellOrderId)) return
  const answer = await lockWhile(beginSettlement(contract.sellsOrderId, settlement))
  if (answer.status !== 200 || !answer.data) return showError(answer)
  Object.assign(form, answer.data.draft)
  await presetAccount(form.payee)
}

export const linked = ({ settlements }: ReportDraft) => sum(settlements.map(({ inputAmount }) => inputAmount))

/** The amount that is not yet covered by terms or the write-off. */
export const uncovered = (form: ReportDraft) => difference(totalOf(form.details), form.writeOffAmount, linked(form))

export function shareOut(form: ReportDraft, settlement: SettlementMode) {
  const { stored: { erId, sellOrderId }, settlements, details, writeOffAmount } = form
  const known = erId && sameId(sellOrderId, form.sellOrderId)
  return shareOverTerms({
    read: known ? termsOfReport(erId) : termsOfContract(form.sellOrderId!, settlement),
    amount: difference(totalOf(details), writeOffAmount),
    held: settlements,
  })
}

/** Returns an error if the amount exceeds the open terms and the open prepayment of the contract. */
export function claimFault(amount: number, terms: Pick<SettlementCondition, 'wjamount'>[], prepaid: number) {
  const open = sum(terms.map(({ wjamount }) => wjamount))
  if (!terms.length && !prepaid) return '请将预付款付款后再新建支出报销单！'
  if (difference(sum([open, prepaid]), amount) >= 0) return undefined
  if (!terms.length) return '报销金额超出可核销金额！'
  return prepaid ? '报销金额超出！' : '报销金额超出可结金额！'
}
