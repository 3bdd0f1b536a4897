import { openCover } from '@/shell/covers'
import { lazy } from '@/shell/lazy'
import type { Right } from '@/shell/rightsTable'
import { TypeGroup } from './records'

const PartnerPicker = lazy(() => import('./PartnerPicker.vue'))
const ProductPicker = lazy(() => import('./ProductPicker.vue'))
const ProductCategoryPicker = lazy(() => import('./ProductCategoryPicker.vue'))
const ExpenseTypePicker = lazy(() => import('./ExpenseTypePicker.vue'))
const WarehousePicker = lazy(() => import('./WarehousePicker.vue'))

const partnerPickers = {
  customer: ['bkgys', '选择客户'],
  supplier: ['bkkh', '选择供应商'],
  any: ['all', '选择往来单位'],
} as const

/** All functions here return the choice, or undefined if the user has cancelled. A record created in the picker is the choice. */
export const pickPartner = ({ kind }: { kind: keyof typeof partnerPickers }) => {
  const [orderType, title] = partnerPickers[kind]
  return openCover(PartnerPicker, { orderType }, title)
}

export interface ProductFilter {
  /** Products for sales (1, the default) or purchase contracts (2); -1 or '' for all. */
  cg?: number | ''
  /** 1: only products that are kept in stock. */
  stock?: number
  /** Warehouse whose stock is shown. */
  whId?: number
  /** Project whose stock is shown. */
  projectId?: number | string
  /** Shows only number, specification and unit. */
  proType?: boolean
  /** Permission that the user needs to see prices. If left out, everybody sees them. */
  money?: Right
  /** 1: also shows the available stock. */
  showZT?: number
  /** Opens the category picker first. */
  showListStatus?: boolean
}

export const pickProduct = (filter: ProductFilter = {}) => openCover(ProductPicker, filter, '选择产品服务')

/** `add` allows the user to create a category. */
export const pickCategory = ({ add = false } = {}) => openCover(ProductCategoryPicker, { add }, '选择类别')

export const pickExpenseType = ({ docTypeId = TypeGroup.EXPENSES }: { docTypeId?: TypeGroup | string } = {}) =>
  openCover(ExpenseTypePicker, { docTypeId }, '选择支出类型')

export const pickWarehouse = () => openCover(WarehousePicker, {}, '选择仓库')
