/*
 * Checks how settlements are converted between the stored form, the draft and the request.
 * `storedSettlement` and `refundOf` make a draft, and `settlementOnWire` turns it into what is
 * sent, so the tests chain them and compare the outcome. The two builders supply complete records,
 * and a test overrides the fields it is about.
 */
import { expect, test } from 'vitest'
import { refundOf, settlementOnWire, storedSettlement } from './draft'
import type { Settlement, SettlementLine } from './records'

const line = (objSettledAmount: number, fields: Partial<SettlementLine> = {}): SettlementLine => ({
  objId: 8, settlementId: 41, sellsOrderId: 7, termName: '预付款', ration: 0.3, amount: 1000, wjamount: 200, yjamount: 800,
  objSettledAmount, totalSettledAmount: 800, ...fields,
})

const stored = (fields: Partial<Settlement>) => ({
  receivableId: 5, receivableNo: 'YSJS1', jstype: 1, status: 0, subject: '首付', receivableDate: '2027-01-05 10:20:30',
  arrivalDate: '', settlementList: [], receiptsDetailList: [{ receivId: 9, orderNo: 'SKD1', writeoffAmount: 60 }],
  fjList: [{ url: 'https://a.example/1.png', attachmentId: 3 }], ...fields,
}) as Settlement

test('opening and sending a settlement does not change it, but the amounts of a refund are sent as positive', () => {
  // The stored refund has -500 and -200; the request carries 500 and 200 with a total of 700.
  // Status 7 is sent as 1.
  const wire = settlementOnWire(storedSettlement(stored({
    jstype: 2, status: 7, settlementList: [line(-500), line(-200, { settlementId: 42 })],
  })))
  expect(wire).toMatchObject({
    receivableId: 5, status: 1, amount: 700, receivableDate: '2027-01-05 10:20:30', arrivalDate: '',
    settlementList: [{ objId: 8, objSettledAmount: 500 }, { objSettledAmount: 200 }],
    receiptsDetailList: [{ receivId: 9, writeoffAmount: 60 }],
  })
})

test('a settlement that waits for approval can use its own amounts again; lines without an open amount use their total', () => {
  // Drops both amounts from the second line, which leaves `total` as its source.
  const { wjamount: _open, yjamount: _settled, ...bare } = line(300, { total: 450 })
  const draft = storedSettlement(stored({ status: 4, settlementList: [line(300), bare as SettlementLine] }))
  // The open 200 plus the line's own 300 gives 500; the bare line takes its total of 450.
  expect(draft.settlementList.map(({ wjamount }) => wjamount)).toEqual([500, 450])
  expect(settlementOnWire(draft).status).toBe(4)
})

test('a refund copies settled amounts that are not refunded yet, but no ids and receipts of its source', () => {
  // `totalSettledAmount` caps a refund line: 600 stays, 900 is cut to 800, and the line with 0 is
  // dropped, which makes 1400.
  const lines = [line(600), line(900, { settlementId: 42 }), line(50, { settlementId: 43, totalSettledAmount: 0 })]
  const source = stored({ status: 3, settlementList: lines })
  const wire = settlementOnWire(refundOf(source))
  expect(wire).toMatchObject({
    jstype: 2, receivableId: '', status: 1, amount: 1400, receiptsDetailList: [], fjList: [{ url: 'https://a.example/1.png' }],
    settlementList: [{ objId: '', objSettledAmount: 600, yjamount: 800 }, { objSettledAmount: 800, yjamount: 800 }],
  })
  // `toMatchObject` ignores extra keys, so absent ones need their own assertions.
  expect(wire).not.toHaveProperty('receivableNo')
  expect(wire.fjList![0]).not.toHaveProperty('attachmentId')
})
