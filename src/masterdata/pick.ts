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

/** Every function here answers with the choice, or with nothing when the picker was left. A new record counts as chosen. */
export const pickPartner = ({ kind }: { kind: keyof typeof partnerPickers }) => {
  const [orderType, title] = partnerPickers[kind]
  return openCover(PartnerPicker, { orderType }, title)
}

export interface ProductFilter {
  /** For sales (1, unless given) or purchase contracts (2); -1 or an empty one for all. */
  cg?: number | ''
  /** 1: only what a warehouse can hold. */
  stock?: number
  /** The stock shown is that of this warehouse and project. */
  whId?: number
  projectId?: number | string
  /** Short rows: number, specification and unit. */
  proType?: boolean
  /** The permission to see prices, which are then shown as money. Without it everybody sees them. */
  money?: Right
  /** 1: long rows with their last line, the available stock. */
  showZT?: number
  /** Begins with the choice of a category. */
  showListStatus?: boolean
}

export const pickProduct = (filter: ProductFilter = {}) => openCover(ProductPicker, filter, '选择产品服务')

/** With `add` a new category can be made on the spot. */
export const pickCategory = ({ add = false } = {}) => openCover(ProductCategoryPicker, { add }, '选择类别')

export const pickExpenseType = ({ docTypeId = TypeGroup.EXPENSES }: { docTypeId?: TypeGroup | string } = {}) =>
  openCover(ExpenseTypePicker, { docTypeId }, '选择支出类型')

export const pickWarehouse = () => openCover(WarehousePicker, {}, '选择仓库')
