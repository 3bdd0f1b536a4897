import { IN_USE } from '../../src/components/pick/records'
import { demoData, stockOn } from '../core'
import { dataGroups } from '../masterdata'
import { accounts } from './accounts'
import { subjects } from './subjects'

const [MAIN, OTHER] = ['基本户', '一般户']

demoData((company) => {
  const scale = stockOn(company) ? 1 : 0.7
  const rows: [name: string, bank: string, number: string, opening: number, code: string, group?: string][] = [
    ['基本户', company.bankName, company.bankAccount, 2_200_000, '100201', MAIN],
    ['一般户', '招商银行杭州分行营业部', '571909238810668', 540_000, '100202', OTHER],
    ['备用金', '现金', '', 20_000, '1001'],
    ['外币账户（美元货款及海外项目保证金专用）', '中国银行浙江省分行', '350675012847', 100_000, '100203', OTHER],
  ]
  for (const [accountName, openingBank, bankAccount, opening, code, group] of rows) {
    accounts.add(company, {
      accountName, openingBank, bankAccount, initAmount: opening * scale, note: '', status: IN_USE,
      acId: subjects.of(company).find((subject) => subject.code === code)!.id,
      did: dataGroups.of(company).find(({ name }) => name === group)?.id ?? '',
    })
  }
})
