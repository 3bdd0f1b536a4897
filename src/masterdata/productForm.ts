/*
 * Holds the choices and the form data of a product, and converts them from and to the server's
 * record. `formOf` or `emptyProduct` fills a form, and `bodyOf` or `wholeBodyOf` turns it into a
 * request. The loaded record travels along in `stored`, from which `wholeBodyOf` takes the values
 * that have no form field.
 */
import { product as times } from '@/components/decimal'
import type { Attachment } from '@/components/files/attachment'
import type { Product } from './records'

/**
 * The empty value stands for both kinds of contract. `as const` keeps the literal types, which
 * `docType` in the form requires.
 */
export const scopes = [
  { text: '可销售/采购', value: '' as const },
  { text: '可销售', value: 1 as const },
  { text: '可采购', value: 2 as const },
]

const NOT_STOCKED = { text: '不可库存', value: 0 }
const GOODS = { text: '库存商品', value: 29 }
const others = [{ text: '原材料', value: 27 }, { text: '工程物资', value: 51 }, { text: '周转材料', value: 33 }]
/**
 * Same choices as `quickSubjects`, but with stocked goods first. The two lists share their option
 * objects, so a change to one option shows in both.
 */
export const subjects = [GOODS, NOT_STOCKED, ...others]
export const quickSubjects = [NOT_STOCKED, GOODS, ...others]

/** Formats a fraction as its exact percentage: 0.07 is 7%. */
export const percent = (ratio: number | string) => `${times(ratio, 100)}%`

/** Tax rates to choose from for a product. Documents offer the company's own tax rates instead. */
export const taxRateList = [0, 3, 5, 6, 7, 8, 9, 10, 11, 13, 16, 17].map((value) => ({ text: `${value}%`, value: value / 100 }))

/**
 * Texts are empty strings rather than undefined, since `formOf` replaces missing ones.
 */
export interface ProductForm {
  serviceNo: string
  serviceName: string
  specification: string
  picture?: Attachment
  typeId?: number
  typeName?: string
  docType: '' | 1 | 2
  stock: number
  serviceUnit: string
  /**
   * Empty while nothing is entered. `bodyOf` sends 0 then, so the server cannot tell an empty
   * price from a price of 0.
   */
  price: number | ''
  cost: number | ''
  taxRatio: number
  memo: string
  fjList: Attachment[]
  /** The loaded record, undefined for a new product. */
  stored?: Product
}

/**
 * A function, so that each form gets its own `fjList` array. The subject starts as 29, stocked
 * goods.
 */
export const emptyProduct = (): ProductForm => ({
  serviceNo: '', serviceName: '', specification: '', docType: '', stock: GOODS.value, serviceUnit: '', price: '', cost: '',
  taxRatio: 0, memo: '', fjList: [],
})

/**
 * `docType` may arrive as a number or as text: 0, '' and a missing value become '', "1" becomes 1,
 * and other numbers become 2. A tax rate that is not a number becomes 0.
 */
export const formOf = (stored: Product): ProductForm => ({
  serviceNo: stored.serviceNo ?? '',
  serviceName: stored.serviceName ?? '',
  specification: stored.specification ?? '',
  picture: stored.imgUrl ? { url: stored.imgUrl, attaName: stored.attaName || '点击展开' } : undefined,
  typeId: stored.typeId,
  typeName: stored.typeName,
  docType: !Number(stored.docType) ? '' : Number(stored.docType) === 1 ? 1 : 2,
  stock: stored.stock,
  serviceUnit: stored.serviceUnit ?? '',
  price: stored.price,
  cost: stored.cost,
  taxRatio: Number(stored.taxRatio) || 0,
  memo: stored.memo ?? '',
  fjList: stored.fjList ?? [],
  stored,
})

/** Fields that all product forms send. */
export const bodyOf = (form: ProductForm) => ({
  serviceName: form.serviceName,
  specification: form.specification,
  typeId: form.typeId,
  docType: form.docType,
  serviceUnit: form.serviceUnit,
  price: form.price || 0,
  cost: form.cost || 0,
  taxRatio: form.taxRatio,
  stock: form.stock,
  imgUrl: form.picture?.url ?? '',
  memo: form.memo,
  fjList: form.fjList,
  status: 0,
})

/** The complete record. Fields that the form does not show are sent back unchanged. */
export const wholeBodyOf = (form: ProductForm) => ({
  ...bodyOf(form),
  serviceNo: form.serviceNo,
  serviceValuation: form.stored?.serviceValuation ?? '按租期',
  serviceId: form.stored?.serviceId,
  openAttri: form.stored?.openAttri,
})
