/*
 * Fills the demo data of a company that uses stock: attribute fields, two more warehouses and the
 * opening stock. The fields come first, because the stock step reads `openAttri` and the field
 * types to decide how a product is split into serial numbers or batches. The goods are moved
 * directly, without a stored stock document.
 */
import { BATCH, EMPLOYEE, PRODUCED, SERIAL, VALID_UNTIL } from '../../src/kits/attributes/records'
import { SALES } from '../../src/kits/contract/records'
import { IN, OTHER } from '../../src/kits/goods/records'
import { at, demoData, many, startOf, stockOn, vary, withRole, type Company } from '../core'
import { products, warehouses } from '../masterdata'
import { attributeFields, attributeValues, type AttributeRow } from './attributes'
import { moveGoods, type Move } from './moves'

/** Gives some products attributes: machines a serial number, lubricants a batch and dates, cables a colour. */
function addAttributes(company: Company) {
  const field = (fieldName: string, fieldType: number, placeholder: string) =>
    attributeFields.add(company, { fieldName, fieldType, placeholder, length: 30 }).fieldId
  const [batch, produced, valid, serial, colour, inspector] = [
    field('批次号', BATCH, '请输入批次号'), field('生产日期', PRODUCED, '请选择日期'), field('有效日期', VALID_UNTIL, ''),
    field('序列号', SERIAL, '请输入序列号'), field('颜色', 0, '请选择颜色'), field('检验员', 1, '请选择员工'),
  ]
  for (const attriValue of ['黑色', '灰色', '橙色', '蓝色']) attributeValues.add(company, { fieldId: colour, attriValue })
  // Matches by the start of the product number. Without a third argument, `shelfLife` is
  // overwritten with undefined.
  const track = (prefix: string, fieldIds: number[], shelfLife?: number) => {
    for (const product of products.of(company)) {
      if (product.serviceNo.startsWith(prefix)) Object.assign(product, { openAttri: 1, fieldIds, shelfLife })
    }
  }
  track('CP-10', [serial])
  track('FL-7', [batch, produced, valid], 365)
  track('DQ-5006', [colour, batch])
  track('DQ-5001', [inspector, serial])
}

/** Adds the opening stock, from before the company started to use the system. */
function addStock(company: Company) {
  const [first] = warehouses.of(company)
  Object.assign(first, { name: '原料仓', manager: '谢文博', mobile: '13800000018' })
  const add = (name: string, manager: string, mobile: string) =>
    warehouses.add(company, { name, manager, mobile, address: first.address, isDefault: 0 }).id
  const goods = add('成品仓', '曹丽娜', '13800000019')
  add('售后备件仓', '吴承安', '13800000006')

  const inspector = withRole(company, 'kgry')[0]
  const moves = products.of(company).slice(0, 60).flatMap((product, index): Move[] => {
    if (!product.stock) return []
    const { serviceId, serviceNo, cost, openAttri } = product
    const whId = product.docType === SALES ? goods : first.id
    // Tracked products need exactly 6, the sum of their rows below: 6 serial numbers of 1, or 3
    // batches of 2.
    const quantity = openAttri ? 6 : cost > 5000 ? vary(index, 2, 9) : vary(index, 40, 900)
    const rowsOf: Record<string, AttributeRow[]> = {
      serial: many(6, (i) => ({
        quantity: 1,
        list: attributeFields.of(company).flatMap(({ fieldId, fieldType }) =>
          fieldType === SERIAL ? [{ fieldId, valueName: `${serviceNo.replace('-', '')}${String(1001 + i)}` }]
            : fieldType === EMPLOYEE ? [{ fieldId, valueId: inspector.id, valueName: inspector.realName }] : []),
      })),
      batch: many(3, (i) => ({
        quantity: 2,
        list: attributeFields.of(company).flatMap(({ fieldId, fieldType }) => {
          // For i = 0 in 2026: batch B202503, produced 2025-03-15, valid until 2026-03-15. The
          // year between the dates fits the shelf life of 365 days.
          const month = String(3 + i * 3).padStart(2, '0')
          const year = new Date().getFullYear()
          const texts: Record<number, string> = {
            0: ['黑色', '橙色', '灰色'][i],
            [BATCH]: `B${year - 1}${month}`,
            [PRODUCED]: `${year - 1}-${month}-15`,
            [VALID_UNTIL]: `${year}-${month}-15`,
          }
          // Serial and employee fields have no text here, so they are left out of batch rows.
          return texts[fieldType] ? [{ fieldId, valueName: texts[fieldType] }] : []
        }),
      })),
    }
    // Has to agree with the prefixes in `addAttributes`: a product tracked by serial number but
    // not matched here would get batch rows instead.
    const attributeList = openAttri ? rowsOf[/^(CP|DQ-5001)/.test(serviceNo) ? 'serial' : 'batch'] : undefined
    return [{ serviceId, whId, quantity, price: cost, attributeList }]
  })
  moveGoods(company, { direction: IN, type: OTHER, documentId: 0, documentNo: '期初库存' }, moves)
}

demoData((company) => {
  if (!stockOn(company)) return
  // Books under the start of the company, not today. `addStock` must run second, or it would find
  // no tracked products.
  at(startOf(company), () => {
    addAttributes(company)
    addStock(company)
  })
})
