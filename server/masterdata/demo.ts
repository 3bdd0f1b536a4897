/*
 * Fills a company with demo groups, partners, categories and products, read from text lines whose
 * fields are separated by pipes. The groups must exist first, because `addPartner` picks one of
 * type 1 for each partner. Partners pass through `savePartner` and its checks, while products go
 * straight into their table. Details that the texts lack, such as phone numbers and bank accounts,
 * are derived from the index of the row.
 */
import { BANK_VALID, REVIEWED, TO_REVIEW } from '../../src/masterdata/records'
import { at, demoData, pick, startOf, vary, withRole, type Company, type Employee } from '../core'
import { makerPartners, makerProducts, traderPartners, traderProducts } from './demoTexts'
import { dataGroups, partners, savePartner } from './partners'
import { categories, products } from './products'

const lines = (text: string) => text.trim().split('\n')
/**
 * The bounds keep the length fixed without padding: for 7 digits they are 1000000 and 9999999.
 */
const digits = (index: number, length: number) => String(vary(index, 10 ** (length - 1), 10 ** length - 1))
const banks = ['中国工商银行', '中国建设银行', '招商银行', '杭州银行', '宁波银行', '中国农业银行']

export function addPartner(company: Company, user: Employee, index: number, line: string) {
  const [relatedName, relatedType, location, contactName] = line.split('|')
  // Keeps the text up to the first 市 and drops a province before it, so 浙江省杭州市萧山区 becomes 杭州市.
  const city = location.slice(0, location.indexOf('市') + 1).replace(/^.*省/, '')
  const phone = `0${571 + (index % 8)}-8${digits(index, 7)}`
  const twoAccounts = index % 5 === 0
  const bank = (offset: number, defaultAccount: number) => ({
    relatedBankName: `${pick(banks, index + offset)}${city.replace('市', '')}分行`,
    relatedBankAccount: `6222${digits(index + offset, 8)}${digits(index + offset + 90, 7)}`,
    defaultAccount, status: BANK_VALID,
  })
  // `savePartner` refuses a name or number that is already taken, so callers must pass an index
  // not yet used in this company. Index 0 becomes WL0001.
  return savePartner({ company, user }, {
    relatedName, relatedType, location, phone,
    relatedNo: `WL${String(index + 1).padStart(4, '0')}`,
    nsrsbh: `91330${100 + (index % 12)}MA2${digits(index, 7)}${'ABCDEFGHJK'[index % 10]}`,
    fzr: user.id,
    did: pick(dataGroups.of(company).filter(({ type }) => type === 1), index).id,
    rcSub: [
      { subName: '缺省', defalut: 1 },
      ...(index % 7 === 0 ? [{ subName: `${city}门市部`, subText: '单独对账' }] : []),
    ],
    rcContact: contactName
      ? [{ contactName, phone: `139${digits(index, 8)}`, contactAddress: location, postcode: '310000', defalut: 1 }]
      : [],
    rcs: index % 9 === 0 ? [{ kfId: user.id, content: '售后与回访' }] : [],
    relatedBanks: [bank(0, 1), ...(twoAccounts ? [bank(3, 0)] : [])],
  })
}

function addPartners(company: Company, text: string) {
  const staff = withRole(company, 'xsry', 'cgry')
  for (const [index, line] of lines(text).entries()) addPartner(company, pick(staff, index), index, line)
  // Only the newest partners still wait for their review.
  for (const partner of partners.of(company)) partner.checkStatus = REVIEWED
  for (const partner of partners.of(company).slice(-6)) partner.checkStatus = TO_REVIEW
}

/** The partners who supply a product. */
export function suppliersOf(company: Company, serviceNo: string) {
  // The fifth field of a partner line lists the beginnings of product numbers, separated by
  // spaces. A partner whose line lacks this field supplies nothing.
  const names = lines(`${makerPartners}${traderPartners}`).map((line) => line.split('|'))
    .filter(([, , , , numbers]) => numbers?.split(' ').some((start) => serviceNo.startsWith(start)))
    .map(([name]) => name)
  return partners.of(company).filter(({ relatedName }) => names.includes(relatedName))
}

function addProducts(company: Company, text: string) {
  let typeId = 0
  for (const line of lines(text)) {
    const [serviceNo, serviceName, specification, serviceUnit, docType, stock, cost, price, taxRatio] = line.split('|')
    // A line without pipes is a heading such as `top/below`. The products after it belong to the
    // lower category until the next heading, and a top category that already exists is reused.
    if (!serviceName) {
      const [top, below] = line.split('/')
      const parent = categories.of(company).find(({ typeName }) => typeName === top) ?? categories.add(company, { typeName: top })
      typeId = categories.add(company, { typeName: below, pid: parent.typeId }).typeId
      continue
    }
    // An empty price falls back to the cost, but a written 0 stays a price of zero.
    products.add(company, {
      serviceNo, serviceName, specification, serviceUnit, typeId, docType: docType ? (Number(docType) as 1 | 2) : '',
      stock: Number(stock), cost: Number(cost), price: Number(price || cost), taxRatio: Number(taxRatio),
      serviceValuation: '按发货', imgUrl: '', fjList: [], memo: '', openAttri: 0, checkStatus: REVIEWED, fieldIds: [],
    })
  }
  for (const product of products.of(company).slice(-3)) product.checkStatus = TO_REVIEW
}

demoData((company) => {
  const maker = company.business === 'manufacture'
  // The position gives the type: regions are 1, accounts 2 and origins 3.
  for (const [type, names] of ['华东区 华南区 其他区域', '基本户 一般户', '自产 外购'].entries()) {
    for (const name of names.split(' ')) dataGroups.add(company, { name, type: type + 1 })
  }
  at(startOf(company), () => {
    addPartners(company, maker ? makerPartners : traderPartners)
    addProducts(company, maker ? makerProducts : traderProducts)
  })
})
