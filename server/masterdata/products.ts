/*
 * Keeps each company's products and their two-level categories, and serves the routes that list,
 * pick and save them. Category names and the `haveChild` flag are worked out on reading instead of
 * being stored. Lists start from `found`, narrow the rows by status or scope, and pass them to
 * `page` together with `whole`, which turns a stored product into the one that is sent. Both save
 * routes go through `saveProduct`, which does its checks first and writes last.
 */
import { PURCHASES, SALES } from '../../src/kits/contract/records'
import { REVIEWED, type Product, type ProductCategory } from '../../src/masterdata/records'
import {
  attachments, given, matches, newCompany, nextNumber, page, post, refuse, refuseIfUsed, search, table, textOf, type Attachment,
  type Body, type Company,
} from '../core'

interface StoredProduct extends Omit<Product, 'typeName' | 'whStock' | 'inTransit' | 'fjList'> {
  fjList: Attachment[]
  fieldIds: number[]
  /** In days. */
  shelfLife?: number
}

export const products = table<StoredProduct, 'serviceId'>('serviceId')
export const categories = table<Omit<ProductCategory, 'haveChild'>, 'typeId'>('typeId')

/**
 * The values that `stock` may take. 0 marks a service, and a product with one of the others counts
 * as goods.
 */
const SUBJECTS = [0, 29, 27, 51, 33]

newCompany((company) => {
  for (const typeName of ['产品', '服务']) categories.add(company, { typeName })
})

const childrenOf = (company: Company, typeId: number) => categories.of(company).filter(({ pid }) => pid === typeId)

/** Filter for the products of a category and its sub-categories. Without a category, all products match. */
function inCategory(company: Company, typeId: unknown) {
  // Category 3 with sub-categories 7 and 8 gives [3, 7, 8]. One level down is enough because
  // categories have at most two. A missing id becomes NaN, which the returned filter treats as no
  // category.
  const wanted = [Number(typeId), ...childrenOf(company, Number(typeId)).map((child) => child.typeId)]
  return (product: StoredProduct) => !Number(typeId) || wanted.includes(product.typeId ?? 0)
}

/**
 * A product without a `docType` fits sales and purchases alike.
 */
const inScope = (docType: unknown) => (product: StoredProduct) => !product.docType || matches(docType, product.docType)

const whole = (company: Company) => ({ fieldIds: _fieldIds, shelfLife: _shelfLife, ...product }: StoredProduct): Product => ({
  ...product,
  typeName: categories.find(company, product.typeId)?.typeName ?? '',
})

/** The product fields that document lines show. */
export function shownProduct(company: Company, id: number) {
  const { serviceId, serviceNo, serviceName, specification, serviceUnit, openAttri } = products.get(company, id)
  return { serviceId, serviceNo, serviceName, specification, serviceUnit, openAttri }
}

const found = (company: Company, { keyword, typeId }: Body) =>
  search(products.of(company), keyword, 'serviceName', 'serviceNo', 'specification')
    .filter(inCategory(company, typeId))
    .reverse()

post('/api/sys/getServiceList', ['setting:biz:service:view', 'setting:biz:service:menu'], ({ company, body }) =>
  page(found(company, body).filter((row) => matches(body.checkStatus, row.checkStatus)), body, whole(company)),
)

/** Rows for product pickers, filtered by the scope of a document. `more` returns additional fields. */
export function productsToPick(company: Company, body: Body, more: (product: StoredProduct) => object) {
  // A non-zero `stock` in the request leaves out services, whose own `stock` is 0. Otherwise both
  // kinds remain.
  const rows = found(company, body).filter(inScope(body.docType)).filter(({ stock }) => !Number(body.stock) || stock !== 0)
  return page(rows, body, (product) => ({ ...whole(company)(product), ...more(product) }))
}

post('/api/om/selectProductService', ({ company, body }) =>
  page(found(company, body).filter(inScope(SALES)), body, whole(company)),
)

post('/api/sys/getOneService', ({ company, body }) => whole(company)(products.get(company, body.serviceId)))

function saveProduct(company: Company, body: Body, product?: StoredProduct) {
  const serviceName = textOf(body.serviceName)
  const specification = textOf(body.specification)
  // An edit that leaves the number empty keeps the old one. Only a product with neither gets a new
  // number.
  const serviceNo = textOf(body.serviceNo) || product?.serviceNo || nextNumber(company, 'CPFW')
  if (!serviceName) refuse('请输入名称')
  for (const other of products.of(company)) {
    // Without this, an edited product would clash with its own number and name.
    if (other === product) continue
    if (other.serviceNo === serviceNo) refuse(`编号 ${serviceNo} 已被使用`)
    if (other.serviceName === serviceName && other.specification === specification) refuse('已有名称和规格相同的产品服务')
  }
  const [price, cost, taxRatio] = [Number(body.price) || 0, Number(body.cost) || 0, Number(body.taxRatio) || 0]
  if (price < 0 || cost < 0) refuse('单价不能为负数')
  // The rate is a fraction: 0.13 passes, 13 is refused.
  if (taxRatio < 0 || taxRatio > 1) refuse('税率不正确')
  // An unknown category is dropped, and a `docType` that is neither sales nor purchases becomes
  // ''. A `stock` outside `SUBJECTS`, such as 50, falls back to the product's present value, or to
  // 29 for a new one.
  const fields = {
    serviceNo, serviceName, specification, price, cost, taxRatio,
    typeId: categories.find(company, body.typeId)?.typeId,
    docType: [SALES, PURCHASES].find((type) => type === Number(body.docType)) ?? ('' as const),
    stock: given(body.stock) && SUBJECTS.includes(Number(body.stock)) ? Number(body.stock) : (product?.stock ?? 29),
    serviceUnit: textOf(body.serviceUnit),
    serviceValuation: textOf(body.serviceValuation) || product?.serviceValuation || '按发货',
    imgUrl: textOf(body.imgUrl),
    memo: textOf(body.memo),
    fjList: attachments(company, body.fjList, product?.fjList),
  }
  // Goods have stock and movements, services have none. So the kind cannot change once the product is in use.
  if (product && !product.stock !== !fields.stock) {
    // Only zero against non-zero counts, so a change from 29 to 51 does not get here but one from
    // 29 to 0 does. This must run before the assignment below, while `product` still holds its old
    // `stock`.
    refuseIfUsed(company, product, product.serviceId, [], `，不能改为${fields.stock ? '产品' : '服务'}`)
  }
  // `fields` leaves out `openAttri`, `checkStatus`, `fieldIds` and `shelfLife`, so an edit keeps
  // them.
  return product
    ? Object.assign(product, fields)
    : products.add(company, { ...fields, openAttri: 0, checkStatus: REVIEWED, fieldIds: [] })
}

/** Users who edit documents can also add products for their lines. */
const MAY_ADD = ['setting:biz:service:add', 'om:sale:add', 'om:purchase:add', 'er:es:add', 'wh:in:add', 'wh:product:add'] as const

post('/api/sys/sysService', MAY_ADD, ({ company, body }) => whole(company)(saveProduct(company, body)))
post('/api/sys/updatesysService', 'setting:biz:service:modify', ({ company, body }) =>
  whole(company)(saveProduct(company, body, products.get(company, body.serviceId))),
)

post('/api/sys/selectSServiceType', ({ company, body }) => {
  const rows = categories.of(company).map((category) => ({
    ...category, haveChild: childrenOf(company, category.typeId).length > 0,
  }))
  if (body.pid) return page(rows.filter(({ pid }) => matches(body.pid, pid)), body)
  // Searches both levels. If only sub-category 7 of category 3 matches, its `pid` brings up row 3,
  // while 7 itself is not listed.
  const matching = search(rows, body.keyword, 'typeName')
  // Also show categories that only match by a sub-category.
  return page(rows.filter((row) => !row.pid && matching.some(({ typeId, pid }) => [typeId, pid].includes(row.typeId))), body)
})

post('/api/sys/sysServiceType', MAY_ADD, ({ company, body }) => {
  const typeName = textOf(body.typeName)
  // 0 and empty become undefined, the form in which top-level categories are stored, so that the
  // check for equal names under one parent works.
  const pid = Number(body.pid) || undefined
  if (!typeName) refuse('请填写类别名称')
  if (pid && categories.get(company, pid).pid) refuse('类别最多两级')
  if (categories.of(company).some((one) => one.typeName === typeName && one.pid === pid)) refuse('已有同名的类别')
  return categories.add(company, { typeName, pid, typeDescription: textOf(body.typeDescription) }).typeId
})
