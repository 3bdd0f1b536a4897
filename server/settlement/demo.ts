/*
 * Fills a demo company with settlements, receipts, pre-receipts and bank entries. Most steps go
 * through `perform`, which calls the routes as a member of staff, inside `at`, which sets the day
 * on which they happen. `carryOut` must run first: the refunds in `unfinished` need settled terms
 * and `bankReports` needs unpaid settlements. The choices depend on the index, so the remainders
 * below decide which states occur.
 */
import dayjs from 'dayjs'
import { FOR_SALES, ReceiptKind } from '../../src/kits/money/records'
import { SUPPLIER } from '../../src/masterdata/records'
import { RECEIVABLE, REFUND, FROM_SETTLEMENT, UNRECEIVED } from '../../src/settlement/records'
import {
  at, daysAgo, demoData, many, newCompany, now, perform, pick, settled, vary, withRole, type Body, type Company, type Employee,
} from '../core'
import { accounts } from '../funds'
import { partners, partyBank, PARTNER, paymentMethods } from '../masterdata'
import { ABORTED, contracts, DONE, RUNNING, SALES, type Contract } from '../sales'
import { bankEntries } from './claims'
import { addCategories, categories, receipts } from './receipts'
import { approval as preApproval, preReceipts } from './preReceipts'
import { approval, settlements } from './settlements'
import { openPlans } from './terms'

// `payAhead` takes the first category and would fail if a company had none.
newCompany(addCategories)

interface Staff {
  seller: Employee
  cashier: Employee
  boss: Employee
}

/**
 * Indexes 0, 5, 10 and so on use the second account, the others the first, so a company needs at
 * least two.
 */
const bankIdOf = (company: Company, index: number) => accounts.of(company)[index % 5 ? 0 : 1].bankId

/** Submits a settlement or refund for a term and returns it. */
function settle(company: Company, user: Employee, contract: Contract, term: Contract['sevo'][number], fields: Body = {}) {
  const { sellsOrderId, sellsOrderAbstract, relatedId, subId } = contract
  const { settlementId, amount } = term
  // `fields` is spread last, so a caller can replace the type, subject and list, as the refunds in
  // `unfinished` do.
  perform(company, user, '/api/rs/insertRecei', {
    jstype: RECEIVABLE, subject: `${sellsOrderAbstract}结算`, sellsOrderId, relatedId, subId,
    settlementList: [{ settlementId, objSettledAmount: amount }], ...fields,
  })
  // Relies on the route adding its settlement at the end of the table.
  return settlements.of(company)[settlements.of(company).length - 1]
}

/** Creates the settlements and receipts of a contract up to today, and completes or aborts it if it is old. */
function carryOut(company: Company, contract: Contract, index: number, { seller, cashier, boss }: Staff) {
  // Counted in whole days from the start of the signing day, so that the time of day does not
  // matter.
  const ago = dayjs().diff(dayjs(contract.signTime).startOf('day'), 'day')
  const old = ago > 170
  // Among old contracts, this picks indexes 7, 20, 33 and so on.
  const aborted = old && index % 13 === 7
  // Contracts signed today are settled and paid today, so that the current month always has figures.
  const after = (days: number, run: () => void) => {
    // Skips steps that would lie in the future. For a contract signed 20 days ago, a step after 14
    // days happens 6 days ago; for one signed 10 days ago it is left out.
    if (days <= ago || !ago) at(daysAgo(Math.max(ago - days, 0)), run)
  }
  // Inside this function the flag hides the imported `settled`. If it is false, the last term
  // stays open, so a contract with a single term gets no settlement.
  const settled = !aborted && (old || index % 4 !== 2)
  // Position 0 is settled 3 days after signing, position 1 after 16 days and position 2 after 28.
  for (const [position, term] of contract.sevo.slice(0, settled ? undefined : -1).entries()) {
    // The first term is an advance payment, settled soon after signing.
    after(position ? 4 + position * 12 : 3, () => {
      const settlement = settle(company, seller, contract, term)
      approval.agree(company, settlement)
      // Leaves some settlements unpaid, such as those of indexes 7 and 14 if signed less than 150
      // days ago. `bankReports` needs them for its matching entries.
      if (index % 9 && ago < 150 && index % 7 === 0) return
      // The payment refers to the settlement just approved. An empty amount makes the route take
      // all that is open; where index plus position ends in 4, 60% is paid, so 6,000 of 10,000.
      // Index 3 at position 1 gives a reference of year and month followed by 000031.
      after(14 + position * 12 + vary(index, 0, 24), () => perform(company, cashier, '/api/fs/createReceiptByCollections', {
        bankId: bankIdOf(company, index + position), paymentId: paymentMethods.of(company)[0].paymentId,
        referNo: `${now().slice(0, 7).replace('-', '')}${String(index * 10 + position).padStart(6, '0')}`,
        receiptObjects: [{
          billCategory: FROM_SETTLEMENT, billId: settlement.receivableId, settlementId: term.settlementId,
          amount: (index + position) % 10 === 4 ? Math.round(term.amount * 0.6) : '',
        }],
      }))
    })
  }
  if (!old) return
  // Closes the contract 120 days after signing: with `ago` at 200, that is 80 days ago.
  at(daysAgo(ago - 120), () => perform(company, boss, '/api/om/resetSellOrderStatus', {
    sellsOrderId: contract.sellsOrderId, status: aborted ? ABORTED : DONE, force: 2,
  }))
}

/** Settlements that are drafts, in approval or rejected, and refunds. */
function unfinished(company: Company, { seller }: Staff) {
  // Leaves the newest contracts for users who try the demo.
  const older = ({ sellsOrderId }: { sellsOrderId: number }) => contracts.get(company, sellsOrderId).signTime < daysAgo(3)
  const plans = openPlans(company).filter((plan) => !plan.autoSettlement && older(plan))
  // The slices don't overlap, so no term gets two of these settlements. With fewer than seven
  // plans, the later groups are shorter or empty.
  const [drafts, waiting, rejected] = [plans.slice(0, 2), plans.slice(2, 6), plans.slice(6, 7)]
  const write = (path: string, ago: number, { sellsOrderId, settlementId, sellsOrderAbstract, amount }: typeof plans[number]) =>
    at(daysAgo(ago), () => perform(company, seller, path, {
      jstype: RECEIVABLE, subject: `${sellsOrderAbstract}结算`, sellsOrderId,
      settlementList: [{ settlementId, objSettledAmount: amount }],
    }))
  for (const plan of drafts) write('/api/rs/saveRecei', 2, plan)
  for (const plan of [...rejected, ...waiting]) write('/api/rs/insertRecei', 1, plan)
  for (const plan of rejected) {
    // Finds the settlement by its term, as `write` does not return it. The lookup has to follow
    // the loop above that submits it.
    const refused = settlements.of(company).find(({ lines }) => lines[0].settlementId === plan.settlementId)!
    approval.reject(company, refused, '请先与客户核对结算金额')
  }
  const running = contracts.of(company).filter(({ docType, status }) => docType === SALES && status === RUNNING)
  // Here `settled` is the imported function. The limit of 5,000 leaves ample room for a refund of
  // 1,200, and `term &&` skips contracts without terms.
  const refunded = running.filter(({ sevo: [term] }) => term && settled(company, term.settlementId, 'settle') > 5_000).slice(0, 3)
  // The first refund is old enough to be paid with the demo payments, the last one still awaits approval.
  for (const [index, contract] of refunded.entries()) {
    at(daysAgo([40, 4, 3][index]), () => {
      const [term] = contract.sevo
      const settlementList = [{ settlementId: term.settlementId, objSettledAmount: 1_200 }]
      // The original term is passed for its contract data, but `settlementList` replaces the full
      // amount by 1,200.
      const refund = settle(company, seller, contract, term, { jstype: REFUND, subject: '部分货物退回', settlementList })
      if (index < 2) approval.agree(company, refund)
    })
  }
}

/** Pre-receipts in all states, from draft to used. */
function payAhead(company: Company, { seller, cashier }: Staff) {
  const customers = partners.of(company).filter(({ relatedType }) => relatedType !== SUPPLIER)
  // One every four days, from 60 days ago for index 0 to 8 days ago for index 13.
  many(14, (index) => at(daysAgo(60 - index * 4), () => {
    const { relatedId, rcSub } = pick(customers, index)
    const prepaidId = perform<number>(company, seller, '/api/fs/prepaid/insertOrUpdate', {
      status: index % 7 === 1 ? 0 : 3, bankId: bankIdOf(company, index), receivAmount: vary(index, 20, 900) * 100,
      skType: pick([FOR_SALES, ReceiptKind.DEPOSIT, ReceiptKind.GUARANTEE], index),
      reciverType: PARTNER, relatedId, subId: rcSub[0]?.subId, paymentId: paymentMethods.of(company)[0].paymentId,
      note: index % 3 ? '' : '合同签订前的订货定金',
    })
    // Indexes 1 and 8 were saved with status 0 and stay drafts.
    if (index % 7 === 1) return
    const preReceipt = preReceipts.get(company, prepaidId)
    if (index === 12) preApproval.reject(company, preReceipt, '请先与客户核对金额')
    // Indexes 11 and 13 stay in approval, and 12 has just been rejected.
    if (index > 10) return
    preApproval.agree(company, preReceipt)
    // Of the approved ones, 2, 4, 5, 7 and 10 are received, while 0, 3, 6 and 9 still wait for
    // their money.
    if (index % 3) perform(company, cashier, '/api/fs/prepaid/createReceipt', { prepaidId, bankId: bankIdOf(company, index) })
    // Lets 4, 5 and 10 through. None is divisible by 3, so each has just got a receipt, which is
    // the last one in the table.
    if (index % 6 < 4) return
    // Write off some receipts as other income, in part or in full.
    const receipt = receipts.of(company)[receipts.of(company).length - 1]
    const [{ categoryId }] = categories.of(company)
    // Index 5 is written off in full, 4 and 10 with 600 each.
    const writeoffAmount = index % 2 ? receipt.receivAmount : 600
    perform(company, cashier, '/api/fs/insertFsReceiptsAllAndDetail', {
      receivId: receipt.receivId, list: [{ isRecaiv: 1, receivableId: categoryId, writeoffAmount }],
    })
  }))
}

/** Bank entries, some of them for open settlements. */
function bankReports(company: Company, { cashier }: Staff) {
  const unpaid = settlements.of(company).filter(({ status, jstype }) => status === UNRECEIVED && jstype === RECEIVABLE)
  const customers = partners.of(company).filter(({ relatedType }) => relatedType !== SUPPLIER)
  many(24, (index) => {
    // Every third entry belongs to an unpaid settlement: index 0 takes the first, 3 the second, up
    // to 21 for the eighth. If there are fewer, the entry gets a customer by index instead.
    const settlement = index % 3 ? undefined : unpaid[index / 3]
    const relatedId = settlement?.relatedId ?? pick(customers, index).relatedId
    const { bankName, bankAccount } = partyBank(company, PARTNER, relatedId)
    const journalTime = daysAgo(index)
    // An entry for a settlement carries its exact amount, so the claim below does not exceed the
    // money received.
    const entry = bankEntries.add(company, {
      inoutAmount: settlement?.amount ?? vary(index, 60, 4_000) * 10, journalTime,
      referNo: `${journalTime.replace(/\D/g, '').slice(2, 12)}${String(index).padStart(3, '0')}`,
      relatedAccountname: partners.get(company, relatedId).relatedName, relatedBankname: bankName,
      relatedBankaccount: bankAccount, companyBankid: bankIdOf(company, index),
    })
    // Claims at most the entries 12, 15, 18 and 21. The newer matching ones, 0 to 9, stay
    // unclaimed.
    if (index < 12 || !settlement) return
    at(journalTime, () => perform(company, cashier, '/api/fs/rl', {
      bjournalId: entry.bjournalId, reciverType: PARTNER, relatedId, skType: FOR_SALES,
      list: settlement.lines.map(({ settlementId, amount }) => ({
        isRecaiv: 0, receivableId: settlement.receivableId, settlementId, writeoffAmount: amount,
      })),
    }))
  })
}

demoData((company) => {
  const sellers = withRole(company, 'xsry')
  const staff = { seller: sellers[0], cashier: withRole(company, 'cnry')[0], boss: withRole(company, 'cjgly')[0] }
  // The filter gives a separate array, so contracts that `carryOut` completes or aborts don't
  // shift the indexes of the rest.
  const signed = contracts.of(company).filter((one) => one.docType === SALES && one.status === RUNNING)
  // Spreads the contracts over four sellers, so at least four must have that role.
  for (const [index, contract] of signed.entries()) carryOut(company, contract, index, { ...staff, seller: sellers[index % 4] })
  unfinished(company, staff)
  payAhead(company, staff)
  bankReports(company, staff)
})
