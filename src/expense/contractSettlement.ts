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
import { call, recordOf, refused, lockWhile, type Envelope } from '@/shell/http'
import { sameId } from '@/shell/session'
import { isWaiting, type ExpenseReport } from './records'
import type { ReportDraft } from './reportForm'

type Id = number | string
/** 3 settles terms before their time that are settled by themselves on their day. */
export type Flag = 2 | 3

/** A purchase contract as it is settled: with the type of its spending, and who is paid. */
type SettledContract = SellsOrder & { typeId?: number; typeName?: string }

/** What was paid ahead on a contract and can still be written off. */
async function openPrepayment(soId: Id): Promise<Envelope<number>> {
  const answer = await call<{ nwo?: number } | null>('/api/es/getWriteOffAmount', { soId }, { method: 'GET', quiet: true })
  return { ...answer, data: amountOf(recordOf<{ nwo?: number }>(answer.data)?.nwo) }
}

/** Its lines, with what is open of them. */
function linesOf({ devo, typeId, typeName }: SettledContract): SpendingLine[] {
  return devo
    .map((line) => ({
      ...line, amount: difference(line.amount, line.settlementAmount), expensesDate: dateFormat(line.createTime, DATE_TIME),
      expensesType: typeId, expensesName: typeName, typeName,
    }))
    .filter(({ amount }) => amount > 0) as SpendingLine[]
}

/** What of each line of the contract can be settled, by what the line is called on both documents. */
const openOf = (lines: SpendingLine[]) =>
  Object.fromEntries(lines.map(({ detailId, amount }) => [String(detailId), Number(amount)]))

/**
 * What can be written off and settled by a stored settlement. Until it is decided, it holds its own part, and can have that
 * again.
 */
export async function limitsOf({ sellOrderId, status, writeOffAmount, esDetails }: Partial<ExpenseReport>) {
  const [prepaid, contract] = await Promise.all([
    openPrepayment(sellOrderId!), readContract(sellOrderId!, { docType: PURCHASES, settlement: 2 }),
  ])
  const held = isWaiting(status)
  const found = recordOf<SettledContract>(contract.data)
  const openLines = openOf(found ? linesOf(found) : [])
  for (const { detailId, amount } of held ? (esDetails?.list ?? []) : []) {
    openLines[String(detailId)] = sum([openLines[String(detailId)], amount])
  }
  return { prepaid: sum([prepaid.data, held ? writeOffAmount : 0]), openLines }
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

/** What the settlement of a contract begins with. */
export interface Begun {
  subject: string
  draft: Partial<ReportDraft>
}

export async function beginSettlement(soId: Id, settlement: Flag): Promise<Envelope<Begun>> {
  const [contract, prepaid] = await Promise.all([readContract(soId, { docType: PURCHASES, settlement }), openPrepayment(soId)])
  const failed = [contract, prepaid].find(({ status }) => status !== 200)
  const found = recordOf<SettledContract>(contract.data)
  const data = !failed && found && { subject: `${found.sellsOrderAbstract ?? ''}报销`, draft: draftOf(found, prepaid.data) }
  return { ...(failed ?? contract), data: data as Begun }
}

/** Another contract brings its lines, its supplier and its project along. */
export async function chooseContract(form: ReportDraft, settlement: Flag) {
  const contract = await pickPurchaseContract({ isHaveAmount: 2 })
  if (!contract || sameId(contract.sellsOrderId, form.sellOrderId)) return
  const answer = await lockWhile(beginSettlement(contract.sellsOrderId, settlement))
  if (answer.status !== 200 || !answer.data) return refused(answer)
  Object.assign(form, answer.data.draft)
  await presetAccount(form.payee)
}

export const linked = ({ settlements }: ReportDraft) => sum(settlements.map(({ inputAmount }) => inputAmount))

/** What neither a term nor a prepayment covers yet. */
export const uncovered = (form: ReportDraft) => difference(totalOf(form.details), form.writeOffAmount, linked(form))

export function shareOut(form: ReportDraft, settlement: Flag) {
  const { stored: { erId, sellOrderId }, settlements, details, writeOffAmount } = form
  const known = erId && sameId(sellOrderId, form.sellOrderId)
  return shareOverTerms({
    read: known ? termsOfReport(erId) : termsOfContract(form.sellOrderId!, settlement),
    amount: difference(totalOf(details), writeOffAmount),
    held: settlements,
  })
}

/** What speaks against claiming an amount on a contract: it has to be covered by open terms and prepayments. */
export function claimFault(amount: number, terms: Pick<SettlementCondition, 'wjamount'>[], prepaid: number) {
  const open = sum(terms.map(({ wjamount }) => wjamount))
  if (!terms.length && !prepaid) return '请将预付款付款后再新建支出报销单！'
  if (difference(sum([open, prepaid]), amount) >= 0) return undefined
  if (!terms.length) return '报销金额超出可核销金额！'
  return prepaid ? '报销金额超出！' : '报销金额超出可结金额！'
}
