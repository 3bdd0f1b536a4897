/*
 * Gives a new company its accounting subjects, parsed from one text constant, and answers the
 * paged query of the pickers, which narrows them by group, status and keyword.
 */
import { matches, newCompany, page, post, search, table } from '../core'
import type { Subject } from '../../src/funds/records'

/** The accounting subjects. `arange` is the name of their group, by which pickers filter them. */
export const subjects = table<Subject & { arange: string; status: number }, 'id'>('id')

const chart = `
银行|1001 库存现金 100201 银行存款-基本户 100202 银行存款-一般户 100203 银行存款-外币户 101201 其他货币资金-支付平台 101202 其他货币资金-保证金
往来|1122 应收账款 1123 预付账款 1221 其他应收款 2202 应付账款 2203 预收账款 2241 其他应付款
存货|1402 在途物资 1403 原材料 1405 库存商品 1406 发出商品
薪酬税费|2211 应付职工薪酬 2221 应交税费
权益|3001 实收资本
损益|5001 主营业务收入 5301 营业外收入 5401 主营业务成本 5601 销售费用 5602 管理费用 5603 财务费用`

newCompany((company) => {
  // Without `trim`, the leading line break would yield an empty line, whose `rows` is undefined.
  for (const line of chart.trim().split('\n')) {
    const [arange, rows] = line.split('|')
    // The first line gives code 1001, name 库存现金, group 银行. Names must not contain spaces.
    for (const [, code, name] of rows.matchAll(/(\d+) (\S+)/g)) subjects.add(company, { code, name, arange, status: 0 })
  }
})

post('/api/sys/acountd', ({ company, body }) => {
  const rows = subjects.of(company).filter(({ arange, status }) => matches(body.arange, arange) && matches(body.status, status))
  return page(search(rows, body.keyword, 'code', 'name'), body)
})
