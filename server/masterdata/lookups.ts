/*
 * Keeps, for each company, the settlement terms, tax rates, warehouses, payment methods and
 * document types, and serves them to the app. The `newCompany` callback fills the tables with
 * starting rows, and the routes read and change these same tables. Saving a rate or warehouse as
 * the default takes the mark from the others. The two lists mark it differently: `defaultFlag` 0
 * is the default rate, `isDefault` 1 the default warehouse.
 */
import { PURCHASES, SALES, type OmDocType } from '../../src/kits/contract/records'
import {
  TypeGroup, type DocumentType, type PaymentMethod, type SettlementTerm, type TaxRate, type Warehouse,
} from '../../src/masterdata/records'
import { matches, newCompany, page, post, refuse, search, table, textOf, type Company } from '../core'

export const terms = table<SettlementTerm & { isDefault: boolean }, 'settlementId'>('settlementId')
const taxRates = table<TaxRate, 'id'>('id')
export const warehouses = table<Warehouse, 'id'>('id')
export const paymentMethods = table<PaymentMethod, 'paymentId'>('paymentId')
/** The app requests the types of purchase contracts by `docType` 2, all others by `docTypeId`. */
export const documentTypes = table<DocumentType & { docTypeId: TypeGroup }, 'typeId'>('typeId')

const { PURCHASE_CONTRACTS, STOCK_IN, STOCK_OUT, EXPENSES } = TypeGroup

/**
 * The ratio is a share of the total, so 0.3 means 30%. An empty `docType` makes a term fit every
 * kind of document. The order matters, because the first row becomes the default term.
 */
const termRows: [name: string, ratio: number, docType: '' | OmDocType, note: string][] = [
  ['一次性付清', 1, '', '合同生效后一次付清全款'],
  ['预付款', 0.3, '', '合同签订后 7 日内'],
  ['发货款', 0.6, SALES, '发货前付清'],
  ['到货款', 0.6, PURCHASES, '到货验收合格后 30 日内'],
  ['质保金', 0.1, '', '质保期满后 15 日内'],
  ['按交付结算', 1, '', '按每次交付的金额结算'],
  ['按入库结算', 1, PURCHASES, '按每次入库的金额结算'],
  ['按分期结算', 1, '', '按约定的周期分期结算'],
]

/**
 * Each line holds a type group, a category with its two codes, and the names of the types. Lines
 * with only two fields have no category, and their second field holds the names. A colon separates
 * a name from its nickname: 市内交通:打车 is the type 市内交通 with the nickname 打车, which searches find as
 * well.
 */
const typeTexts = `
2|采购合同 icon-caigou 2e9e6b|原材料采购 设备采购 外协加工 办公用品 服务采购
4|盘盈入库 赠品入库 退料入库 其他入库
5|盘亏出库 报废出库 样品领用 其他出库
6|差旅交通 icon-jiaofuyeji 3d8bd4|机票火车票 市内交通:打车 住宿费 出差补贴 车辆费用:油费停车
6|办公行政 icon-feiyongbaoxiao 2e9e6b|办公用品 快递费 房租物业 通讯费:话费网费 水电费
6|市场营销 icon-yeji-xinqianyeji d9822b|业务招待费:请客吃饭 广告宣传费 展会费
6|人力福利 icon-wanglaiqingkuang 8a63c9|员工福利:团建体检 培训费 招聘费 工资
7|物料成本 icon-caigou 2e9e6b|原材料 辅料耗材 包装材料
7|加工与服务 icon-qita-more-tb 3d8bd4|外协加工费 运输装卸费 安装调试费 检测认证费
7|设备与工程 icon-kucunguanli d9822b|设备购置 维修保养:修理 工程施工`

function addTypes(company: Company) {
  for (const line of typeTexts.trim().split('\n')) {
    const [docType, category, names] = line.split('|')
    const [categoryName, codeKey = '', codeValue = ''] = names ? category.split(' ') : ['']
    let categoryId: number | undefined
    for (const name of (names ?? category).split(' ')) {
      const [typeName, nickname = ''] = name.split(':')
      const type = documentTypes.add(company, {
        docTypeId: Number(docType), typeName, nickname, categoryName,
        codeKey, codeValue, codeKeyType: codeKey, codeValueType: codeValue,
      })
      // The first type of a line lends its id to the whole category. If the ids on a line are 10,
      // 11 and 12, all three types get the category id 10.
      type.categoryId = categoryId ??= type.typeId
    }
  }
}

newCompany((company) => {
  for (const [index, [termName, ratio, docType, note]] of termRows.entries()) {
    terms.add(company, { termName, ratio, docType, note, isDefault: index === 0 })
  }
  // The first rate gets `defaultFlag` 0 and thereby becomes the default, so moving 13% from the
  // front changes the default of new companies.
  for (const [index, codeKey] of ['13%', '9%', '6%', '3%', '1%', '0', '17%'].entries()) {
    taxRates.add(company, {
      groupCode: 'tax_rate', codeKey, description: codeKey === '17%' ? '2018 年 5 月以前的税率' : '',
      status: codeKey === '17%' ? 1 : 0, defaultFlag: index ? 1 : 0,
    })
  }
  warehouses.add(company, { name: '默认仓库', address: company.address, manager: '', mobile: '', isDefault: 1 })
  for (const paymentMethod of ['银行转账', '现金', '支付宝', '微信支付', '银行承兑汇票', '支票']) {
    paymentMethods.add(company, { paymentMethod })
  }
  addTypes(company)
})

/**
 * Terms without a document type pass whatever was requested; only the others are compared with the
 * request.
 */
const inScope = (docType: unknown) => (term: SettlementTerm) => !term.docType || matches(docType, term.docType)

post('/api/sys/selectSettlementService', ({ company, body }) => page(search(terms.of(company), body.keyword, 'termName'), body))
post('/api/om/optionOfSettlement', ({ company, body }) =>
  search(terms.of(company), body.keyword, 'termName').filter(inScope(body.docType)),
)
// Finds the term that was marked when the company was set up, since terms added through the route
// below are stored with `isDefault` false.
post('/api/om/getdefaultsettle', ({ company }) => terms.of(company).find(({ isDefault }) => isDefault))

/** Users who edit contracts can also add settlement terms. */
const mayAddTerms = ['setting:fin:settle:add', 'om:sale:add', 'om:purchase:add'] as const

post('/api/sys/settlementService', mayAddTerms, ({ company, body }) => {
  const termName = textOf(body.termName)
  const ratio = Number(body.ratio)
  if (!termName) refuse('请填写结算条件')
  // The condition is negated as a whole so that it also refuses NaN, which `Number` returns for a
  // missing or unreadable ratio. Testing for `ratio <= 0 || ratio > 1` would let NaN through.
  if (!(ratio > 0 && ratio <= 1)) refuse('默认比例应大于 0，且不超过 100%')
  if (terms.of(company).some((term) => term.termName === termName)) refuse('已有同名的结算条件')
  return terms.add(company, {
    termName, ratio, note: String(body.note ?? ''), docType: body.docType || '', isDefault: false,
  }).settlementId
})

post('/api/sys/getListByGroupCode', ({ company, body }) =>
  taxRates.of(company).filter((rate) => rate.groupCode === body.groupCode && matches(body.status, rate.status)),
)

/**
 * Accepts a bare 0, 100%, and percentages below 100 with up to three decimals, such as 13% or
 * 1.125%. Refuses 13 without the sign, 013% and 100.5%.
 */
const RATE = /^(0|(100|[1-9]?\d(\.\d{1,3})?)%)$/

/**
 * Adds a rate, or changes `rate` if one is given. That rate is left out of `others`, so it can be
 * saved again with its own `codeKey`.
 */
function saveRate(company: Company, body: Partial<TaxRate>, rate?: TaxRate) {
  const codeKey = String(body.codeKey ?? '')
  const others = taxRates.of(company).filter((one) => one !== rate)
  if (!RATE.test(codeKey)) refuse('税率格式出错！')
  if (others.some((one) => one.codeKey === codeKey)) refuse('已有相同的税率')
  const fields = {
    groupCode: 'tax_rate', codeKey, description: String(body.description ?? rate?.description ?? ''),
    status: Number(body.status) ? 1 : 0, defaultFlag: Number(body.defaultFlag) ? 1 : 0,
  }
  // Runs after the checks, so a refused request does not cost the present default its mark.
  if (fields.defaultFlag === 0) for (const one of others) one.defaultFlag = 1
  if (rate) Object.assign(rate, fields)
  else taxRates.add(company, fields)
}

post('/api/sys/createConfigCode', 'setting:fin:taxrate:modify', ({ company, body }) => saveRate(company, body))
post('/api/sys/updateConfigCode', 'setting:fin:taxrate:modify', ({ company, body }) =>
  saveRate(company, body, taxRates.get(company, body.id)),
)
post('/api/sys/delConfigCode', 'setting:fin:taxrate:modify', ({ company, body }) =>
  taxRates.remove(company, taxRates.get(company, body.id)),
)

post('/api/wareHouse/sysWarehouse/list', ({ company, body }) => search(warehouses.of(company), body.keyword, 'name'))

/**
 * Falls back to the first warehouse if none is marked, and gives undefined only if the company has
 * no warehouse.
 */
const defaultWarehouse = (company: Company) =>
  warehouses.of(company).find(({ isDefault }) => isDefault) ?? warehouses.of(company)[0]

post('/api/wareHouse/sysWarehouse/getDefaultWareHouse', ({ company }) => defaultWarehouse(company))

function saveWarehouse(company: Company, body: Partial<Warehouse>, warehouse?: Warehouse) {
  const others = warehouses.of(company).filter((one) => one !== warehouse)
  const text = (key: 'name' | 'address' | 'manager' | 'mobile') => textOf(body[key])
  const fields = {
    name: text('name'), address: text('address'), manager: text('manager'), mobile: text('mobile'),
    isDefault: Number(body.isDefault) ? 1 : 0,
  }
  if (!fields.name) refuse('请填写仓库名称！')
  if (others.some(({ name }) => name === fields.name)) refuse('已有同名的仓库')
  // Marking a warehouse clears the mark on all others. Taking the mark off the present default is
  // refused, because the company would then have no default; another warehouse has to be marked
  // instead.
  if (fields.isDefault) for (const one of others) one.isDefault = 0
  else if (warehouse?.isDefault) refuse('请先将另一个仓库设为默认仓库')
  if (warehouse) Object.assign(warehouse, fields)
  else warehouses.add(company, fields)
}

post('/api/wareHouse/sysWarehouse/add', 'setting:wh:stock:house', ({ company, body }) => saveWarehouse(company, body))
post('/api/wareHouse/sysWarehouse/update', 'setting:wh:stock:house', ({ company, body }) =>
  saveWarehouse(company, body, warehouses.get(company, body.id)),
)

post('/api/sys/selectECType', ({ company, body }) => {
  // `docType` wins over `docTypeId`, and a zero, missing or unreadable value passes on to the next
  // choice.
  const requested = Number(body.docType) || Number(body.docTypeId) || EXPENSES
  // Other spending documents use the expense types, too.
  const known = [PURCHASE_CONTRACTS, STOCK_IN, STOCK_OUT, EXPENSES, TypeGroup.PURCHASES]
  const docTypeId = known.includes(requested) ? requested : EXPENSES
  // The types for purchases include those of purchase contracts.
  const wanted = docTypeId === TypeGroup.PURCHASES ? [TypeGroup.PURCHASES, PURCHASE_CONTRACTS] : [docTypeId]
  const rows = documentTypes.of(company).filter((type) => wanted.includes(type.docTypeId))
  return page(search(rows, body.keyword, 'typeName', 'nickname', 'categoryName'), body)
})

post('/api/sys/selectPCService', ({ company, body }) =>
  page(search(paymentMethods.of(company), body.keyword, 'paymentMethod'), body),
)
