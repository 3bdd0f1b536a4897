/*
 * Keeps the field definitions of the contract form for each company and serves them to the editor.
 * New companies get the system fields and demo companies some custom ones as well, both parsed
 * from compact text tables with one field per line. Fields are told apart by contract type and
 * section, and the choices of a field are requested separately from the field itself.
 */
import { PURCHASES, SALES, TEXT, type FormField, type OmDocType } from '../../src/kits/contract/records'
import { demoData, matches, newCompany, post, table, type Company } from '../core'

/**
 * `code` and `value` belong to a filled-in form, so they are not stored; the form request adds
 * them blank.
 */
interface StoredField extends Omit<FormField, 'code' | 'value'> {
  id: number
  docType: OmDocType
  /** 0 for the header, 1 and 2 for the two sections of a contract line. */
  section: number
  /**
   * Choices in display order; empty for fields without a list.
   */
  options: string[]
}

const formFields = table<StoredField, 'id'>('id')

/** The fields that every company has: name, label, placeholder. An exclamation mark makes a field required. */
const systemFields: Record<OmDocType, string[]> = {
  [SALES]: [`
sells_order_abstract! 合同名称 请输入合同名称
sells_order_no! 合同编号 请输入合同编号
order_type 合同类型 请选择合同类型
suser_id 销售员 请选择销售员
sign_time 签订日期 请选择签订日期
dept_id 部门 请选择部门
related_id! 客户 请选择客户
sub_id 子账户 请选择子账户
project_id_sales 项目 请选择项目
project_group 项目组 请选择项目组
amount! 合同金额 请输入合同金额
taxRate 税率 请选择税率`, `
service_id! 产品服务 请选择产品服务
service_no 产品编号 选择产品后带出
quantity! 数量 请输入数量
price! 单价 请输入单价
sumAll 金额 0.00
tupian 图片 无图片
discountRate 折扣率 请输入折扣率
taxRate 税率 请选择税率
create_time! 生效日期 请选择生效日期
unit 计量单位 选择产品后带出
attributes! 属性 请选择属性`, `
yjr 业绩人 请选择业绩人
note1 业务性质 请选择业务性质
note2 返充 请输入返充金额`],
  [PURCHASES]: [`
sells_order_abstract! 摘要 请输入摘要
sells_order_no! 合同编号 请输入合同编号
order_type 合同类型 请选择合同类型
suser_id 采购员 请选择采购员
project_id 项目 请选择项目
related_id! 供应商 请选择供应商
sub_id 子账户 请选择子账户
sign_time 签订日期 请选择签订日期
delivery_time 交货日期 请选择交货日期
amount! 合同金额 请输入合同金额
taxRate 税率 请选择税率`, `
service_id! 产品服务 请选择产品服务
service_no 产品编号 选择产品后带出
quantity! 数量 请输入数量
price! 单价 请输入单价
sumAll 金额 0.00
tupian 图片 无图片
taxRate 税率 请选择税率
create_time 生效日期 请选择生效日期
unit 计量单位 选择产品后带出
attributes! 属性 请选择属性`, `
note1 业务性质 请选择业务性质
endTime 结束日期 请选择结束日期
tax 税额 0.00`],
}

/** Custom fields of the demo companies: section, name, label, type, placeholder, options. */
const customFields: Record<OmDocType, string> = {
  [SALES]: `
0 delivery_place 交货地点 1 请输入交货地点
0 warranty_months 质保期（月） 3 请输入月数
0 kickoff_date 启动日期 4 请选择启动日期
0 acceptance_date 验收日期 5 请选择验收日期
0 transport 运输方式 9 请选择运输方式 送货上门,客户自提,第三方物流
2 drawing_no 图号 1 请输入图号
2 packing 包装方式 9 请选择包装方式 木箱,纸箱,托盘,裸装`,
  [PURCHASES]: `
0 quote_no 报价单号 1 请输入报价单号
0 quality_days 质检天数 3 请输入天数
0 inquiry_date 询价日期 4 请选择询价日期
0 arrival_limit 最迟到货 5 请选择日期
0 transport 运输方式 9 请选择运输方式 供应商送货,自提,第三方物流
2 brand 品牌 1 请输入品牌`,
}

const docTypes: OmDocType[] = [SALES, PURCHASES]
const LONGEST = 50

newCompany((company) => {
  for (const docType of docTypes) {
    // The position of a text block in its array is the section number, so the order of the blocks
    // matters.
    for (const [section, lines] of systemFields[docType].entries()) {
      // The text starts with a line break, and without `trim` that would produce a field with no
      // name.
      for (const line of lines.trim().split('\n')) {
        // Spaces separate the columns, so no label or placeholder may contain one.
        const [key, displayName, placeholder] = line.split(' ')
        // `amount!` is stored as `amount` with `required` 1, while `sign_time` has no mark to
        // remove and gets 0.
        const name = key.replace('!', '')
        formFields.add(company, {
          docType, section, name, displayName, placeholder, required: key === name ? 0 : 1, system: 1, type: TEXT,
          length: LONGEST, options: [],
        })
      }
    }
  }
})

demoData((company) => {
  for (const docType of docTypes) {
    for (const line of customFields[docType].trim().split('\n')) {
      const [section, name, displayName, type, placeholder, options = ''] = line.split(' ')
      // Splitting an empty text would give one blank choice, hence the check. For the sales field
      // `transport`, the three choices are split at the commas and the first one becomes the
      // default value.
      const choices = options ? options.split(',') : []
      formFields.add(company, {
        docType, section: Number(section), name, displayName, placeholder, required: 0, system: 0, type: Number(type),
        length: LONGEST, defaultValue: choices[0] ?? '', options: choices,
      })
    }
  }
})

/**
 * Returns the fields of the listed sections in stored order, not in the order of the arguments.
 * Without any section the result is empty.
 */
export const fieldsOf = (company: Company, docType: OmDocType, ...sections: number[]) =>
  formFields.of(company).filter((field) => field.docType === docType && sections.includes(field.section))

// Always answers with three lists, where the position is the section number, even if a section has
// no fields. A request without a contract type gets the sales form. `options` and `section` are
// left out of the fields.
post('/api/sys/getSysUserDefinedForm', ({ company, body }) => ({
  list: [0, 1, 2].map((section) => ({
    sysUserDefinedFormFields: formFields.of(company)
      .filter((field) => matches(body.docType || SALES, field.docType) && field.section === section)
      .map(({ options: _options, section: _section, ...field }) => ({ ...field, code: '', value: '' })),
  })),
}))

// The ids are just positions counted from 1 and are not stored, so reordering or removing choices
// changes them.
post('/api/sysUserDefinedFormFieldOption/getOptions', ({ company, body }) =>
  formFields.get(company, body.fieldId).options.map((value, index) => ({ id: index + 1, value })),
)
