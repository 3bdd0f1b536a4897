import type { Company } from '../core'

interface SignIn {
  mobile: string
  password: string
  who: string
}

const password = 'quorvel1'

/** Demo accounts, printed when the server starts. All other demo users have the same password. */
export const demoSignIns: SignIn[] = [
  { mobile: '13800000001', password, who: '系统管理员，两家公司' },
  { mobile: '13800000002', password, who: '财务人员，两家公司' },
  { mobile: '13800000003', password, who: '销售人员' },
  { mobile: '13800000004', password, who: '采购人员' },
  { mobile: '13800000005', password, who: '普通员工' },
  { mobile: '13800000006', password, who: '库管人员' },
  { mobile: '13800000007', password, who: '出纳人员' },
  { mobile: '13800000008', password, who: '销售主管，审批人' },
  { mobile: '13800000009', password, who: '尚未加入公司' },
]

export interface DemoCompany
  extends Pick<
    Company,
    'orgAbbrName' | 'orgName' | 'business' | 'taxCode' | 'bankName' | 'bankAccount' | 'contact' | 'phone' | 'address'
  > {
  /** Types of the enabled options. */
  on: number[]
  /** One name per line, indented by two spaces per level. */
  departments: string
  /** One user per line: last four digits of the mobile number, name, role, department. */
  staff: string
}

export const demoCompanies: DemoCompany[] = [
  {
    orgAbbrName: '晨禾智能',
    orgName: '杭州晨禾智能装备有限公司',
    business: 'manufacture',
    taxCode: '91330108MA2XQ7N41K',
    bankName: '杭州联合银行滨江支行',
    bankAccount: '201000238845117',
    contact: '沈嘉禾',
    phone: '057187650321',
    address: '浙江省杭州市滨江区秋溢路 288 号 6 幢',
    on: [1, 2, 8, 10, 15, 20, 100],
    departments: `
总经办
营销中心
  销售一部
    华东组
    华南组
  销售二部
供应链中心
  采购部
  仓储部
    原料仓
    成品仓
生产中心
  装配车间
    一班
    二班
  工艺质量部
财务部
  会计组
人力行政部`,
    staff: `
0001 沈嘉禾 cjgly 总经办
0002 顾敏仪 cwry 财务部
0003 林子墨 xsry 华东组
0004 周雨桐 cgry 采购部
0005 陈立夏 ptry 工艺质量部
0006 吴承安 kgry 仓储部
0007 郑思远 cnry 财务部
0008 韩雪松 xsry 营销中心
0011 许知行 xsry 华东组
0012 何婉清 xsry 华南组
0013 蒋一鸣 xsry 华南组
0014 唐若溪 xsry 销售二部
0015 欧阳明远 xsry 销售二部
0016 罗振宇 cgry 供应链中心
0017 宋佳宁 cgry 采购部
0018 谢文博 kgry 原料仓
0019 曹丽娜 kgry 成品仓
0020 彭大海 ptry 生产中心
0021 袁志强 ptry 一班
0022 邓小满 ptry 一班
0023 冯玉兰 ptry 二班
0024 程皓 ptry 二班
0025 傅静姝 cwry 会计组
0026 丁思齐 ptry 人力行政部
0027 魏子谦 cjgly 总经办`,
  },
  {
    orgAbbrName: '晨禾商贸',
    orgName: '杭州晨禾商贸有限公司',
    business: 'trade',
    taxCode: '91330106MA2YB83C5T',
    bankName: '杭州联合银行西湖支行',
    bankAccount: '201000291120663',
    contact: '钟云舒',
    phone: '057186120907',
    address: '浙江省杭州市西湖区文三路 199 号 1203 室',
    on: [1, 4, 5, 6, 9, 16],
    departments: `
总经办
业务部
  渠道组
    线上小组
    门店小组
  大客户组
采购组
客户服务部
财务部`,
    staff: `
0001 沈嘉禾 cjgly 总经办
0002 顾敏仪 cwry 财务部
0031 钟云舒 cjgly 总经办
0032 潘亦凡 xsry 业务部
0033 田歌 xsry 渠道组
0034 范书瑶 xsry 线上小组
0035 石磊 xsry 线上小组
0036 贾宛如 xsry 门店小组
0037 夏侯庭 xsry 门店小组
0038 金灿 xsry 大客户组
0039 尹洛川 xsry 大客户组
0040 黎望舒 cgry 采购组
0041 易安然 cgry 采购组
0042 常乐 kgry 采购组
0043 武修平 ptry 客户服务部
0044 乔晚晴 ptry 客户服务部
0045 赖志豪 ptry 客户服务部
0046 龚雪梅 ptry 客户服务部
0047 文静 cnry 财务部
0048 庞博 cwry 财务部
0049 樊星 ptry 总经办
0050 兰心怡 ptry 客户服务部
0051 殷正阳 ptry 客户服务部
0052 施小禾 ptry 总经办`,
  },
]

/** Employees that 同步员工 adds to a newly registered company: name and department. */
export const importableStaff = `
叶知秋 销售部
秦书瑶 采购部
温如玉 财务部
江一帆 仓储部
丁小川 加工车间`

/** A registered user without a company. */
export const demoNewcomer = '0009 莫青禾'
