/*
 * Fills a company with demo contracts dated over more than a year. `sell` and `buy` derive the
 * seller or buyer, product, project and outcome of each contract from its loop index, `bodyOf`
 * turns these choices into a request body, and the body is then submitted or saved as a draft
 * under a past date. Submitted contracts are approved, rejected or left waiting. Sales have to
 * come first, because some purchases refer to signed sales contracts and their projects.
 * `extremes` adds a few unusually large or empty contracts for the manufacturer.
 */
import dayjs from 'dayjs'
import { SIGNED, type OmDocType } from '../../src/kits/contract/records'
import { CUSTOMER, SUPPLIER } from '../../src/masterdata/records'
import { BY_USER, OPEN } from '../../src/projects/records'
import {
  at, attachments, cents, DATE_TIME, daysAgo, demoData, many, newCompany, optionOn, ownedBy, perform, pick, sum, vary, withRole,
  type Body, type Company, type Employee,
} from '../core'
import { keepFile } from '../core/files'
import { documentTypes, partners, products, terms } from '../masterdata'
import { suppliersOf } from '../masterdata/demo'
import { projects } from '../projects'
import { approvalOf, submit as submitContract } from './contracts'
import { contractKinds } from './kinds'
import { contracts, DRAFT, PURCHASES, REJECTED, RUNNING, SALES, saleTypes, WAITING } from './records'

// Runs for new companies, not just for demo data. `bodyOf` reads `categoryId` from one of these
// types for every sales contract, so they must exist before the demo contracts are made.
newCompany((company) => {
  for (const categoryName of ['产品销售', '项目工程', '技术服务', '代理分销']) saleTypes.add(company, { categoryName })
})

/**
 * Calls the function behind the submit request directly, with the right to add sales contracts.
 * This skips what only the request handler does: the permission check in `editable`, the refusal
 * of closed months and the budget check. Purchases go through it, too.
 */
const submit: typeof submitContract = (who, body, former) =>
  ownedBy(who.user, ['om:sale:add'], () => submitContract(who, body, former))

type Product = ReturnType<typeof products.of>[number]

const AUTO_PROJECT = 15

/**
 * The amount already includes the discount: 3 pieces at 100 with a rate of 0.95 give 285.
 * `lineFor` rounds the quantity, so its result only comes near the wanted amount: 60,000 at a
 * price of 25,000 gives 2 pieces, or 50,000.
 */
const line = ({ serviceId, price, taxRatio }: Product, quantity: number, discountRate = 1) => ({
  serviceId, quantity, price, discountRate, taxRate: taxRatio, amount: cents(price * quantity * discountRate), note1: SIGNED,
})

/** A line of about the given amount, with a quantity from 1 to `most`. */
const lineFor = (product: Product, amount: number, most: number) =>
  line(product, Math.min(Math.max(Math.round(amount / product.price), 1), most))

/** A realistic limit for quantities: the trading company sells small goods in large numbers. */
const mostOf = ({ business }: Company) => (business === 'manufacture' ? 600 : 5_000)

/**
 * Payment plans by contract type; the contract index modulo the number of plans selects one. The
 * repeated three-stage plan makes it twice as frequent as the others. Each name must equal the
 * `termName` of an existing payment term, or `bodyOf` fails when it looks the term up.
 */
const plans: Record<OmDocType, string[][]> = {
  1: [['一次性付清'], ['预付款', '发货款', '质保金'], ['预付款', '发货款', '质保金'], ['按交付结算']],
  2: [['一次性付清'], ['预付款', '到货款', '质保金']],
}

interface Draft {
  docType: OmDocType
  /**
   * Position in the series. It varies the order type, payment plan, delivery place, remark and
   * automatic settlement.
   */
  index: number
  /**
   * Age in days. The signing date is this many days back, and delivery is due 20 days after
   * signing, which lies ahead for recent contracts.
   */
  ago: number
  user: Employee
  relatedId: number
  title: string
  lines: ReturnType<typeof line>[]
  projectId?: number
  /** Create a project for the contract. */
  own?: boolean
}

/** The request that the contract editor would send. */
function bodyOf(company: Company, { docType, index, ago, user, relatedId, title, lines, projectId, own }: Draft): Body {
  // An undefined value, such as a missing project or a partner without sub-accounts, falls back to
  // the default.
  const entry = (name: string, code: unknown, value: unknown = '') => ({ name, code, value })
  const amount = sum(lines, (one) => one.amount)
  // Matters for purchases only. `buy` builds the title from the product name, so a product with 加工
  // in its name leads to the outsourcing type.
  const bought = title.includes('加工') ? '外协加工' : '原材料采购'
  const signTime = daysAgo(ago)
  return {
    docType,
    amount,
    taxRate: null,
    autoCreateProject: own ? 1 : 2,
    basic: [
      entry('order_type', '', docType === PURCHASES
        ? documentTypes.of(company).find(({ typeName }) => typeName === bought)!.typeId
        : pick(saleTypes.of(company), index).categoryId),
      entry('sells_order_abstract', title),
      entry('suser_id', user.realName, user.id),
      entry('related_id', '', relatedId),
      entry('sub_id', '', partners.get(company, relatedId).rcSub[0]?.subId),
      entry('sign_time', signTime),
      entry('delivery_time', daysAgo(ago - 20)),
      entry(contractKinds[docType].project, '', projectId),
      entry('dept_id', user.deptName, user.deptId),
      entry('delivery_place', index % 3 ? '客户工厂一号库' : ''),
      entry('warranty_months', 12),
      entry('transport', '送货上门'),
    ],
    devo: lines.map((one) => ({ ...one, yjr: user.id, createTime: signTime })),
    sevo: plans[docType][index % plans[docType].length].map((name, at) => {
      const { termName, ratio, settlementId } = terms.of(company).find((term) => term.termName === name)!
      // Terms fall due 15, 60 and 105 days after signing.
      const settlementDate = dayjs(signTime).add(15 + at * 45, 'day').format(DATE_TIME)
      // Only the third term of a plan can settle automatically, so plans with a single term never
      // do. `ration` carries the share; no amount per term is sent.
      return { termName, ration: ratio, conditionId: settlementId, settlementDate, autoSettlement: at === 2 && index % 3 === 0 }
    }),
    bz: index % 5 ? '' : '付款以到账为准，开票信息见附件；交付前请提前两个工作日通知对方收货人。',
    fjList: [],
  }
}

const titles = ['供货合同', '采购框架合同', '产线改造合同', '设备买卖合同', '年度供货协议']

function sell(company: Company, count: number, size: [number, number]) {
  const sellers = withRole(company, 'xsry')
  const customers = partners.of(company).filter(({ relatedType }) => relatedType !== SUPPLIER)
  const goods = products.of(company).filter(({ docType, taxRatio }) => docType !== PURCHASES && taxRatio > 0.1)
  // Services have a tax rate below 0.1 and `goods` one above it. A contract that mixes both
  // therefore has at least two rates and is split into one contract per rate on approval.
  const services = products.of(company).filter(({ docType, taxRatio }) => docType !== PURCHASES && taxRatio < 0.1)
  // Collected before the loop, so projects that are created for contracts approved during it are
  // not picked for later ones.
  const open = projects.of(company).filter(({ system, status }) => system === BY_USER && status === OPEN)
  const unfinished = [...many(4, () => REJECTED), ...many(5, () => WAITING), ...many(4, () => DRAFT)]
  const inForce = count - unfinished.length
  const TODAY = 6

  many(count, (index) => {
    // With 80 contracts, 0 to 66 are in force, 67 to 70 rejected, 71 to 75 waiting and 76 to 79
    // drafts.
    const status = index < inForce ? RUNNING : unfinished[index - inForce]
    // The last contracts are signed today, so that the current month always has figures.
    const signedToday = status === RUNNING && index >= inForce - TODAY
    // With 80 contracts, the ages of 0 to 60 fall evenly from 425 to 12 days and 61 to 66 are
    // signed today. The unfinished ones, 67 to 79, are 13 to 1 days old.
    const ago = status !== RUNNING ? count - index : signedToday ? 0 : Math.round(425 - (index * 420) / (inForce - TODAY))
    const user = sellers[index % sellers.length]
    const { relatedId, relatedName } = pick(customers, index)
    const amount = vary(index, ...size)
    const main = pick(goods, index)
    // Adds no, one or two discounted lines, depending on the index. The total can therefore exceed
    // the amount aimed at for the main product.
    const others = many(index % 3, (i) => line(pick(goods, index * 3 + i + 5), 1 + i, 0.95))
    const lines = [lineFor(main, amount, mostOf(company)), ...others]
    if ((index % 17 === 9 || index % 7 === 5 || index === 49) && services.length) lines.push(line(pick(services, index), 4))
    const title = `${relatedName.replace(/(股份)?有限公司$/, '')}${main.serviceName}${pick(titles, index)}`
    const own = index % 4 === 1 && optionOn(company, AUTO_PROJECT)
    // In each group of four, the second contract gets a project of its own if the option is on,
    // the fourth has none, and the others join an open one. With the option off, the second joins
    // an open one, too.
    const projectId = own || index % 4 === 3 ? undefined : pick(open, index).projectId
    const body = bodyOf(company, { docType: SALES, index, ago, user, relatedId, title, lines, projectId, own })
    if (index % 8 === 3) {
      const content = new TextEncoder().encode(`${title}\n\n一、验收标准按双方确认的技术协议执行。\n二、质保期自验收合格之日起十二个月。\n`)
      body.fjList = attachments(company, [{ url: keepFile(content, '技术协议.txt'), attaName: '技术协议.txt' }])
    }

    at(daysAgo(ago), () => {
      if (status === DRAFT) return void perform(company, user, '/api/om/savesellsorder', body)
      const { contract } = submit({ company, user }, body)
      if (status === REJECTED) approvalOf(contract).reject(company, contract, '折扣超过权限，请与客户重新确认价格')
      // Rejected contracts are finished here, and waiting ones stay as submitted.
      if (status !== RUNNING) return
      approvalOf(contract).agree(company, contract)
    })
  })
}

function buy(company: Company, size: [number, number]) {
  const buyers = withRole(company, 'cgry')
  const goods = products.of(company).filter(({ docType, taxRatio }) => docType !== SALES && taxRatio > 0.1)
  // `signed` is set when a contract is approved, so this list is empty unless `sell` has run
  // before.
  const sales = contracts.of(company).filter(({ docType, signed }) => docType === SALES && signed > 0)
  // First index of the rejected contracts and first index of the drafts. Within this function,
  // `SIGNED` hides the imported constant that `line` uses.
  const [SIGNED, REFUSED] = [60, 62]
  many(65, (index) => {
    // The last contracts are from today; the very last ones are rejected or drafts.
    const ago = Math.max(390 - index * 7, 0)
    const user = buyers[index % buyers.length]
    const main = pick(goods, index)
    const { relatedId } = pick(suppliersOf(company, main.serviceNo), index)
    const amount = vary(index, ...size)
    // Purchases are priced at cost instead of the sales price, and the quantity is worked out from
    // that cost.
    const lines = [{ ...main, price: main.cost }].map((product) => lineFor(product, amount, mostOf(company)))
    // Every third purchase belongs to a sale, spread over the whole list: with 80 sales, purchase
    // 30 takes number 40. From index 60 on, the position lies past the end, so there is no sale
    // and no project.
    const sale = index % 3 ? undefined : sales[Math.floor((sales.length * index) / SIGNED)]
    const body = bodyOf(company, {
      docType: PURCHASES, index, ago, user, relatedId, title: `${main.serviceName}采购`, lines, projectId: sale?.projectId,
    })
    at(daysAgo(ago), () => {
      if (index >= REFUSED) return void perform(company, user, '/api/om/savesellsorder', body)
      const { contract } = submit({ company, user }, body)
      // The request has no field for this link, so it is set on the saved contract.
      contract.saleContractId = sale?.sellsOrderId
      // Purchases 60 and 61 are rejected. Of the earlier ones, 19, 39 and 59 stay waiting and the
      // rest are approved.
      if (index >= SIGNED) approvalOf(contract).reject(company, contract, '单价高于上次采购，请重新询价')
      else if (index % 20 !== 19) approvalOf(contract).agree(company, contract)
    })
  })
}

/** Contracts that test the limits of the screens: 200 lines, no lines, very long names and amounts. */
function extremes(company: Company) {
  const [user] = withRole(company, 'xsry')
  const goods = products.of(company).filter(({ docType, taxRatio }) => docType !== PURCHASES && taxRatio > 0.1)
  const { relatedId } = partners.of(company).find(({ relatedType }) => relatedType === CUSTOMER)!
  const common = { docType: SALES, user, relatedId, index: 1 } as const

  at(daysAgo(3), () => {
    const parts = goods.filter(({ serviceNo }) => serviceNo.startsWith('BJ'))
    // Every tenth line cycles through all goods, the others take spare parts. Every fifth line has
    // a 10% discount.
    const lines = many(200, (i) => line(i % 10 ? pick(parts, i) : goods[(i / 10) % goods.length], 1 + (i % 3), i % 5 ? 1 : 0.9))
    const { contract } = submit({ company, user }, bodyOf(company, {
      ...common, own: true, ago: 3, title: '备品备件年度供货合同（200项，按清单分批交付）', lines,
    }))
    approvalOf(contract).agree(company, contract)
  })
  // This contract can be moved to the other company: it has no products, and its salesperson works in both.
  const [boss] = withRole(company, 'cjgly')
  at(daysAgo(2), () => {
    const draft = { ...common, ago: 2, user: boss, title: '渠道合作框架协议', lines: [] }
    // Without lines the sum gives no usable amount, so the amount and tax rate are set on the
    // contract itself. With no line rates, approval does not split it.
    const { contract } = submit({ company, user: boss }, { ...bodyOf(company, draft), amount: 86_000, taxRate: 0.06 })
    approvalOf(contract).agree(company, contract)
  })
  // Stays a draft. At 280 machines for more than 50,000 each, every line exceeds 14,000,000.
  at(daysAgo(1), () => void perform(company, user, '/api/om/savesellsorder', bodyOf(company, {
    ...common, ago: 1, lines: goods.filter(({ price }) => price > 50_000).map((machine) => line(machine, 280)),
    title: '海外生产基地整线交付及三年运维总承包合同（含土建配套、控制系统联调、备件与人员培训）',
  })))
}

demoData((company) => {
  const maker = company.business === 'manufacture'
  // `sell` has to run before `buy`, which looks for signed sales contracts.
  sell(company, maker ? 80 : 70, maker ? [60_000, 640_000] : [60_000, 400_000])
  buy(company, maker ? [26_000, 310_000] : [12_000, 140_000])
  if (maker) extremes(company)
})
