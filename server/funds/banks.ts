import type { BankName } from '../../src/funds/records'
import { post, search } from '../core'

const banks: BankName[] = `
中国工商银行 中国农业银行 中国银行 中国建设银行 交通银行 中国邮政储蓄银行 招商银行 浦发银行 中信银行 中国光大银行 华夏银行
中国民生银行 广发银行 兴业银行 平安银行 浙商银行 渤海银行 恒丰银行 北京银行 上海银行 江苏银行 宁波银行 南京银行 杭州银行
杭州联合银行 徽商银行 苏州银行 温州银行 台州银行 网商银行`.trim().split(/\s+/).map((name, index) => ({ id: index + 1, name, codeValue: name }))

/** Returns all matches and ignores the page in the request. */
post('/api/public/bankName', ({ body }) => search(banks, body.keyword, 'codeValue'))
