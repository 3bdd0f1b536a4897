import { expect, test } from 'vitest'
import { TypeGroup } from '../../src/masterdata/records'
import { settlementOf } from '../expense/batch'
import { openTerms } from '../expense/settle'
import { documentTypes } from '../masterdata'
import { contracts, RUNNING } from '../sales'
import { openPlans } from '../settlement/terms'
import { signIn } from '../testing'
import { decide } from './approval/decisions'
import { approvals, waiting } from './approval/documents'
import { debts, type Debt, type DebtKind } from './debts'
import { booked, type Kind } from './ledger'
import { cents, sum } from './lists'
import type { Body } from './operations'
import { companies, employee } from './people'

/** The same walk each time. Another seed takes another one. */
let seed = 20
function chance() {
  seed = (seed * 48271) % 2147483647
  return seed / 2147483647
}
const one = <T>(list: T[]): T | undefined => list[Math.floor(chance() * list.length)]
const added = (...amounts: number[]) => sum(amounts, (amount) => amount)
const partOf = (amount: number) => (chance() < 0.4 ? amount : Math.max(cents(amount * chance()), 0.01))

test('the ledger agrees with what is open of the documents, and what is taken back leaves all as it was', async () => {
  const ask = await signIn('13800000001')
  const [company] = companies
  const [{ typeId: expensesType }] = documentTypes.of(company).filter(({ docTypeId }) => docTypeId === TypeGroup.EXPENSES)
  const payee = { payeeType: 1, payeeId: ask.user.id, reciverType: 1, reciverId: ask.user.id }
  const bankId = (await ask('/api/sys/selectSBS')).data.list[0].bankId

  async function send(path: string, body: Body) {
    const { status, message, data } = await ask(path, body)
    expect([path, status, message]).toEqual([path, 200, message])
    return data
  }

  /** The document that was written last, once all of its approvers have agreed. */
  function agreed() {
    const approval = [...approvals.values()].pop()!
    for (let step; (step = waiting(approval)); ) {
      decide({ company, user: employee(company, step.userIds[0])! }, step.wfvtId, true)
    }
    return approval.docId
  }

  const open = (wanted: (debt: Debt) => boolean, ...kinds: DebtKind[]) => one(debts(company, ...kinds).filter(wanted))
  const running = (docType: number) => contracts.of(company).filter((one) => one.docType === docType && one.status === RUNNING)

  /** What a company does. Each answers how it is taken back, or nothing where there is nothing to do. */
  const steps: (() => Promise<[path: string, body: Body] | undefined>)[] = [
    async function settle() {
      const { sellsOrderId, settlementId, amount } = one(openPlans(company))!
      await send('/api/rs/insertRecei', {
        jstype: 1, subject: '结算', sellsOrderId, settlementList: [{ settlementId, objSettledAmount: partOf(amount) }],
      })
      return ['/api/rs/cancelRecei', { receivableId: agreed() }]
    },
    async function receive() {
      const debt = open(({ amount }) => amount < 0, 'settlement')
      const term = one(debt?.terms ?? [])
      if (!debt || !term) return undefined
      const receivId = await send('/api/fs/insertFsReceiptsAllAndDetail', {
        bankId, reciverType: 2, relatedId: debt.partyId, receivAmount: term.amount,
        list: [{
          isRecaiv: 0, receivableId: debt.documentId, settlementId: term.settlementId, writeoffAmount: partOf(term.amount),
        }],
      })
      return ['/api/fs/cancelFsReceiptsAll', { receivId }]
    },
    async function purchase() {
      const contract = one(running(2))!
      const term = one(openTerms(company, contract))
      if (!term) return undefined
      await send('/api/es/saveEr', { ...settlementOf(company, contract, term), status: 2 })
      return ['/api/es/cancelEr', { erId: agreed() }]
    },
    async function claim() {
      const amount = 1 + partOf(900)
      const erId = await send('/api/es/saveEr', {
        ...payee, erType: 6, status: 2, erSubject: '报销', userId: ask.user.id, details: [{ expensesType, amount }],
      })
      const loan = open(({ partyType, partyId }) => partyType === 1 && partyId === ask.user.id, 'lent')
      if (loan) {
        const loanlist = [{ loanId: loan.documentId, bchxje: Math.min(partOf(amount / 2), -loan.amount) }]
        await send('/api/es/hxjk', { erId, loanlist })
      }
      return ['/api/es/cancelEr', { erId: agreed() }]
    },
    async function borrow() {
      await send('/api/es/createLoanAll', { ...payee, billType: 1, status: 2, subject: '借款', amount: partOf(600) })
      return ['/api/es/cancelLoanAll', { loanId: agreed() }]
    },
    async function payAhead() {
      const { sellsOrderId: sellOrderId, relatedId: reciverId } = one(running(2))!
      await send('/api/es/createLoanAll', {
        billType: 2, status: 2, subject: '预付款', amount: partOf(600), reciverType: 2, reciverId, sellOrderId,
      })
      return ['/api/es/cancelLoanAll', { loanId: agreed() }]
    },
    async function pay() {
      const debt = open(({ amount }) => amount > 0, 'report', 'advance')!
      const { kind, documentId: billId, partyType, partyId } = debt
      const own = debts(company, 'lent').filter((loan) => loan.partyType === partyType && loan.partyId === partyId)
      const lent = -sum(own, ({ amount }) => amount)
      const hxAmount = kind === 'report' ? Math.min(lent, partOf(debt.amount)) : 0
      await send('/api/fs/createPaymentByObligations', {
        bankId, hxAmount, amount: cents(debt.amount - hxAmount),
        paymentObjects: [{ billCategory: kind === 'report' ? 1 : 2, billId }],
      })
      return ['/api/fs/cancelpayment', { paymentId: agreed() }]
    },
  ]

  const total = (kind: Kind) => booked(company, kind)
  const openAs = (kind: Kind) =>
    sum(debts(company, 'settlement', 'report', 'lent').filter(({ books }) => books.kind === kind), ({ amount }) => amount)
  /** By how much ledger and documents differ. Some of the demo data waits for its payment, so this need not be 0. */
  const gaps = () => ({
    customers: added(total('receivable'), -total('received'), openAs('received')),
    suppliers: added(total('payable'), -total('paid'), -openAs('paid')),
    claims: added(total('claimed'), -total('reimbursed'), -total('writtenOff'), -openAs('reimbursed')),
    loans: added(total('lent'), -total('repaid'), -total('writtenOff'), openAs('repaid')),
  })
  const state = () => ({
    plans: openPlans(company).map(({ settlementId, amount }) => [settlementId, amount]),
    debts: debts(company, 'settlement', 'report', 'advance', 'lent').map(({ documentId, amount }) => [documentId, amount]),
  })

  const [gapsBefore, before] = [gaps(), state()]
  const done: [string, Body][] = []
  const takeBack = async () => void (done.length && await send(...done.pop()!))
  for (let count = 0; count < 150; count++) {
    if (chance() < 0.35) await takeBack()
    else done.push(...[await one(steps)!()].filter((undo) => undo !== undefined))
    expect(gaps()).toEqual(gapsBefore)
  }
  while (done.length) await takeBack()
  expect(state()).toEqual(before)
})
