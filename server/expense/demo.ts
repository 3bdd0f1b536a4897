/*
 * Fills a demo company with about a year of expense reports: wages, settlements of purchase
 * contracts, reimbursements and other expenses. Reports are sent through the same requests that a
 * user would send, each wrapped in a call that sets a past day, and most of the code decides which
 * of them are then approved, rejected, cancelled or left alone. These choices follow from indexes,
 * so all states occur without chance being involved here. Purchases have to be settled before they
 * are finished, because only contracts without open terms are completed.
 */
import dayjs from 'dayjs'
import { DRAFT, ON_HOLD, REIMBURSEMENT, SUBMITTED } from '../../src/expense/records'
import { CUSTOMER, SUPPLIER } from '../../src/masterdata/records'
import { OPEN } from '../../src/projects/records'
import {
  at, cents, daysAgo, demoData, employees, many, now, perform, pick, vary, withRole, type Body, type Company, type Employee,
} from '../core'
import { documentTypes, EMPLOYEE, PARTNER, partners, savePartner } from '../masterdata'
import { projects } from '../projects'
import { ABORTED, contracts, DONE, PURCHASES, RUNNING } from '../sales'
import { settlementOf } from './batch'
import { otherKinds, reports } from './records'
import { approval } from './reports'
import { openTerms } from './settle'

/**
 * The body is spread last, so a caller can override the status or the user. Returns the stored
 * report, which the approval calls need, and not just its id.
 */
function submitted(company: Company, user: Employee, body: Body) {
  const erId = perform<number>(company, user, '/api/es/saveEr', { status: SUBMITTED, userId: user.id, ...body })
  return reports.get(company, erId)
}

/** Settles the terms of purchase contracts some days after signing, as far as these days have passed. */
function settlePurchases(company: Company) {
  const buyers = withRole(company, 'cgry')
  const signed = contracts.of(company).filter(({ docType, status }) => docType === PURCHASES && status === RUNNING)
  for (const [index, contract] of signed.entries()) {
    // Leave some contracts for prepayments.
    if (index % 6 === 5) continue
    // Counts whole days from the start of the signing day, so that the time of signing makes no
    // difference.
    const ago = dayjs().diff(dayjs(contract.signTime).startOf('day'), 'day')
    // Falls back to the first buyer if the user of the contract does not have the buyer role.
    const user = buyers.find(({ id }) => id === contract.suserId) ?? buyers[0]
    // The terms are read once before the loop, so settling one does not shift the position of the
    // next.
    for (const [position, term] of openTerms(company, contract).entries()) {
      // Terms follow 8, 38, 68 days after signing. For a contract signed 20 days ago the first is
      // settled 12 days ago and the second is skipped, as 38 > 20. A contract signed today has 0
      // days for every term, so its terms are settled at once.
      const days = ago && 8 + position * 30
      if (days > ago || (term.autoSettlement && term.settlementDate > now())) continue
      at(daysAgo(ago - days), () => {
        const report = submitted(company, user, { ...settlementOf(company, contract, term), suserId: user.id })
        // Leaves every third contract from the last 40 days in approval; those signed today are
        // approved.
        if (!ago || ago > 40 || index % 3) approval.agree(company, report)
      })
    }
  }
}

/** Completes settled contracts, and aborts one of them. */
function finishPurchases(company: Company) {
  const [boss] = withRole(company, 'cjgly')
  const settled = contracts.of(company).filter((contract) =>
    contract.docType === PURCHASES && contract.status === RUNNING && !openTerms(company, contract).length)
  // Runs from 100 days ago to 81 days ago at most. The abort at index 17 needs at least 18 settled
  // contracts; contracts after the twentieth keep running.
  settled.slice(0, 20).forEach(({ sellsOrderId }, index) => at(daysAgo(100 - index), () =>
    perform(company, boss, '/api/om/resetSellOrderStatus', { sellsOrderId, status: index === 17 ? ABORTED : DONE, force: 2 })))
}

const reasons = ['客户现场安装调试', '参加行业展会', '拜访客户', '团队办公采购', '样品寄送与打样', '供应商验厂']
const claimTypes = ['机票火车票', '业务招待费', '住宿费', '市内交通', '办公用品', '培训费', '快递费']

/** Every employee submits a reimbursement every month or two. */
function claim(company: Company) {
  // Each name has to exist among the document types. A missing one leaves undefined in the list,
  // and reading its typeId below would throw.
  const types = claimTypes.map((name) => documentTypes.of(company).find(({ typeName }) => typeName === name)!)
  const open = projects.of(company).filter(({ status }) => status === OPEN)
  const staff = employees(company)
  many(12, (i) => {
    // Counts from 11 down to 0, so older claims are created first.
    const month = 11 - i
    for (const [index, user] of staff.entries()) {
      const seed = month * staff.length + index
      // The current and the previous month take every employee, earlier months only even seeds.
      if (month > 1 && seed % 2) continue
      // Month 0 gives 0 days, that is today; month 3 gives 90 days plus an offset of 0 to 14.
      const ago = month && month * 30 + vary(seed, 0, 14)
      at(daysAgo(ago), () => {
        // Takes 3 to 7 of the seven types: seed 2 gives 3 + 5 % 5 = 3 lines, seed 1 gives 3 + 4 =
        // 7. Each further line is dated a day earlier, so no expense is later than its claim.
        const details = types.slice(0, 3 + ((seed + 3) % 5)).map(({ typeId: expensesType }, line) => ({
          expensesType, amount: vary(seed + line * 5, 48, 2_600), expensesDate: daysAgo(ago + line), deptId: user.deptId,
        }))
        const body = {
          erType: REIMBURSEMENT, erSubject: pick(reasons, seed), deptId: user.deptId, payeeType: EMPLOYEE, payeeId: user.id,
          relatedBankName: user.openingBank, relatedBankAccount: user.bankAccount,
          projectId: seed % 3 ? undefined : pick(open, seed).projectId,
          details,
        }
        // Among today's claims, indexes 0, 5, 10 and so on stay drafts and never reach approval.
        if (!ago && index % 5 === 0) {
          return void perform(company, user, '/api/es/saveEr', { ...body, userId: user.id, status: DRAFT })
        }
        const report = submitted(company, user, body)
        // Older claims are all approved. Of today's, indexes 3 and 9 are rejected, while 6 and 12
        // keep waiting for a decision.
        if (ago || index % 3) approval.agree(company, report)
        else if (index % 6 === 3) approval.reject(company, report, '请补充住宿发票')
      })
    }
  })
}

/** Other expenses: kind, expense type, a part of the payee's name, and the approximate amount. */
const bills: [kind: string, type: string, payee: string, amount: number][] = [
  ['房租物业', '房租物业', '物业管理', 28_600],
  ['水电通讯', '通讯费', '网络服务', 1_980],
  ['其他', '快递费', '物流', 3_260],
  ['社保公积金', '员工福利', '人力资源', 46_800],
  ['其他', '办公用品', '办公用品', 1_450],
  ['房租物业', '房租物业', '保洁', 3_600],
  ['其他', '展会费', '会展', 36_000],
  ['房租物业', '房租物业', '供销合作社', 18_000],
  ['其他', '快递费', '快运', 5_400],
  ['其他', '广告宣传费', '印刷包装', 6_800],
]

/** Creates other expenses in all states. */
function payOthers(company: Company) {
  const [user] = withRole(company, 'cwry')
  // A bill without a matching partner is dropped, so the demo still works with fewer partners. At
  // least one has to remain, because the index below is taken modulo the length.
  const owed = bills.flatMap(([kind, type, payee, amount]) => {
    const partner = partners.of(company)
      .find(({ relatedType, relatedName }) => relatedType !== CUSTOMER && relatedName.includes(payee))
    return partner ? [{ kind, type, partner, amount }] : []
  })
  many(24, (index) => at(daysAgo(92 - index * 4), () => {
    const { kind, type, partner: { relatedId, rcSub }, amount } = owed[index % owed.length]
    // The amount varies by up to a tenth either way: 28,600 becomes 25,740 to 31,460.
    const body = {
      erType: otherKinds.of(company).find(({ typeName }) => typeName === kind)!.typeId,
      erSubject: `${dayjs(daysAgo(92 - index * 4)).format('M月')}${type}`, payeeType: PARTNER, payeeId: relatedId,
      subId: rcSub[0]?.subId, deptId: user.deptId, userId: user.id,
      details: [{
        expensesType: documentTypes.of(company).find(({ typeName }) => typeName === type)!.typeId,
        amount: cents(amount * vary(index, 90, 110) / 100),
      }],
    }
    // Indexes 7, 15 and 23 stay drafts.
    if (index % 8 === 7) return void perform(company, user, '/api/es/saveEr', { ...body, status: DRAFT })
    const report = submitted(company, user, body)
    // Leaves 21 and 22 submitted, so the latest reports are still in approval.
    if (index > 20) return
    approval.agree(company, report)
    // Cancelling and holding come after the approval, so these two reports show what can happen to
    // an approved one.
    if (index === 14) perform(company, user, '/api/es/cancelEr', { erId: report.erId })
    if (index === 16) perform(company, user, '/api/es/zgEr', { erId: report.erId, status: ON_HOLD })
  }))
}

/** Wages, paid by an agency for the previous month. */
function payWages(company: Company) {
  const [user] = withRole(company, 'cwry')
  const { relatedId } = savePartner({ company, user }, {
    relatedName: '杭州前程人力资源服务有限公司', relatedType: SUPPLIER,
    relatedBanks: [{ relatedBankName: '杭州银行滨江支行', relatedBankAccount: '330160352017', defaultAccount: 1, status: 1 }],
  })
  const { typeId } = otherKinds.of(company).find(({ typeName }) => typeName === '工资代发')!
  const wages = documentTypes.of(company).find(({ typeName }) => typeName === '工资')!
  many(12, (index) => {
    // Payments run from 334 days ago to 4 days ago. The title subtracts 30 days more to name the
    // month before, and the amount uses the present number of employees for every month.
    const ago = 334 - index * 30
    at(daysAgo(ago), () => approval.agree(company, submitted(company, user, {
      erType: typeId, erSubject: `${dayjs().subtract(ago + 30, 'day').format('M月')}工资`, payeeType: PARTNER, payeeId: relatedId,
      deptId: user.deptId, details: [{ expensesType: wages.typeId, amount: employees(company).length * 8_600 }],
    })))
  })
}

// Wages come first because they create the agency as a partner. Its name contains 人力资源, which
// payOthers looks for when it chooses the payee of the social insurance bill.
demoData((company) => {
  payWages(company)
  settlePurchases(company)
  finishPurchases(company)
  claim(company)
  payOthers(company)
})
