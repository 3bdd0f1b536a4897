/*
 * Checks the conversions of partner data in both directions, without a server. A stored record
 * goes through `formOf`, gets an edit, and comes back through `bodyOf`, so that a field lost on
 * the way shows up. Further tests cover the region in addresses and the default mark among rows.
 * The last one mounts the bank account dialog and types into it.
 */
import { useCascaderAreaData } from '@vant/area-data'
import { expect, test, vi } from 'vitest'
import { mount } from '@/shell/testing'
import PartnerAccount from './PartnerAccount.vue'
import { bodyOf, emptyPartner, formOf, nextPartner, putRow, withoutRegion } from './partnerForm'
import type { Partner, PartnerBank } from './records'

/**
 * The entry in `rcservice` has no status, so the 0 that `bodyOf` fills in for it is used.
 */
const stored = {
  relatedId: 5, relatedNo: 'WL0005', relatedName: '宁波大港轴承有限公司', relatedType: 3, location: '宁波市北仑区庐山路 5 号',
  phone: '0574-86110022', nsrsbh: '91330206MA2A', bankName: '宁波银行', bankAccount: '6222 0001', fzr: 7, realName: '周雨桐',
  did: 2, checkStatus: 1, rcSub: [{ subId: 31, subName: '缺省', subText: '', defalut: 1, status: 0 }], rcContact: [],
  rcCoco: [{ cocompanyName: '宁波大港物流', content: '同一法人' }], rcUsedList: [], fjList: [],
  rcservice: [{ kfId: 9, realName: '宋佳宁', content: '对账' }],
} satisfies Partner

test('an update keeps fields that the form does not show, and the next partner copies no ids and bank accounts', () => {
  // Each row carries the default mark in one spelling only, hence the cast. `formOf` must copy it
  // to the other: `defalutAccount: 1` also gives `defaultAccount: 1`, and a 0 must survive as
  // well.
  const banks = [
    { relatedBankId: 1, relatedId: 5, relatedBankName: '宁波银行', relatedBankAccount: '6222 0001', defalutAccount: 1, status: 1 },
    { relatedBankId: 2, relatedBankName: '中国银行', relatedBankAccount: '6217 0002', defaultAccount: 0, status: 0 },
  ] as unknown as PartnerBank[]
  const form = { ...formOf({ ...stored, relatedBanks: banks }), relatedName: '宁波大港轴承股份有限公司' }

  // The form has no region, so the address passes through as the street. `type: 3` on the bank
  // rows comes from the partner's `relatedType`.
  expect(bodyOf(form)).toMatchObject({
    relatedId: 5, status: 0, relatedName: '宁波大港轴承股份有限公司', location: stored.location, did: 2, salesman: '周雨桐',
    bankName: '宁波银行', bankAccount: '6222 0001', rcCoco: stored.rcCoco, rcSub: stored.rcSub,
    rcs: [{ kfId: 9, content: '对账' }],
    relatedBanks: [
      { relatedBankId: 1, defaultAccount: 1, defalutAccount: 1, status: 1, type: 3 },
      { relatedBankId: 2, defaultAccount: 0, defalutAccount: 0, status: 0, type: 3 },
    ],
  })

  // `nextPartner` leaves `stored` undefined, which turns `relatedId` into null and empties
  // whatever `bodyOf` takes from the loaded record.
  const next = bodyOf({ ...nextPartner(form), relatedName: '下一家' })
  expect(next).toMatchObject({ relatedId: null, bankAccount: '', rcCoco: [], relatedNo: '', did: 2 })
  expect(next.rcSub[0]).not.toHaveProperty('subId')
  expect(next.relatedBanks).toEqual([])
  // `stored && 0` gives undefined for a new partner, whereas an update sends 0.
  expect(next.status).toBeUndefined()
})

test('an address is the region followed by the street, without a separator', () => {
  const region = [{ name: '浙江省' }, { name: '杭州市' }, { name: '滨江区' }]
  expect(bodyOf(emptyPartner({ region, street: '秋溢路 288 号' })).location).toBe('浙江省杭州市滨江区秋溢路 288 号')
  expect(bodyOf(emptyPartner({ street: '秋溢路 288 号' })).location).toBe('秋溢路 288 号')
  // The street already starts with the joined region names, so they must not be added twice.
  expect(bodyOf(emptyPartner({ region, street: '浙江省杭州市滨江区秋溢路' })).location).toBe('浙江省杭州市滨江区秋溢路')
})

// Without a province, the cities of all provinces are tried, as for 宁波市. A district is taken only
// after a province or city, so 软件园区 stays.
test.each([
  ['浙江省杭州市滨江区秋溢路 288 号', '秋溢路 288 号'],
  ['宁波市北仑区庐山路 5 号', '庐山路 5 号'],
  ['北京市朝阳区建国路', '建国路'],
  ['上海市上海市浦东新区张江路', '张江路'],
  ['软件园区 3 号', '软件园区 3 号'],
  ['农贸市场西区 3 号', '农贸市场西区 3 号'],
  ['湖北省仙桃市农贸市场', '农贸市场'],
  ['秋溢路 288 号', '秋溢路 288 号'],
])('without its region the address "%s" is "%s"', (address, street) => {
  expect(withoutRegion(address, useCascaderAreaData())).toBe(street)
})

test('a new default row resets the previous default', () => {
  const [first, second] = [{ subName: '总部', defalut: 1 }, { subName: '门市部', defalut: 0 }]
  // `putRow` finds the previous row by identity, so `second` itself is passed, not a copy.
  expect(putRow([first, second], { ...second, defalut: 1 }, second).map(({ defalut }) => defalut)).toEqual([0, 1])
  expect(putRow([first], second)).toEqual([first, second])
})

test.each([
  ['a stored number with letters can stay', 'NRA 0001', 'NRA 0001', 1],
  ['a new number with letters is rejected', 'NRA 0001', 'NRA 0002', 0],
  ['a new number without letters is accepted', 'NRA 0001', '6222 0002', 1],
])('bank accounts: %s', async (_name, stored, typed, times) => {
  const onDone = vi.fn()
  const row = { relatedBankName: '中国银行', relatedBankAccount: stored }
  const { host } = await mount(PartnerAccount, { row, others: [], onDone })
  // Relies on the order of the text areas: index 0 is the bank name, index 1 the account number.
  for (const [at, box] of host.querySelectorAll('textarea').entries()) {
    box.value = [row.relatedBankName, typed][at]
    // Setting `value` from a script fires no event, so the component would not notice the text
    // without this.
    box.dispatchEvent(new Event('input'))
  }
  ;[...host.querySelectorAll('button')].find(({ textContent }) => textContent === '确认')!.click()
  // Nothing is awaited after the click, so `onDone` has to be called within the click handler.
  expect(onDone).toHaveBeenCalledTimes(times)
})
