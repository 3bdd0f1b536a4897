/*
 * Runs the wizard's store against a stubbed fetch. Both tests share one store and depend on their
 * order: the second starts from the contract that the first has loaded.
 */
import { expect, test, vi } from 'vitest'
import { useContractWizard } from './wizard'

const pact = useContractWizard()
/**
 * The ids of user and salesperson differ, so the test notices if the wrong one becomes the seller.
 * The share 0.3 must arrive as 30 percent.
 */
const order = {
  relatedId: 5, relatedName: '昆山华东', categoryName: '产品销售', orderType: 2, signTime: '2027-01-01 00:00:00', status: 1, amount: 900,
  userId: 1, suserId: 3, userName: '林子墨', devo: [{ detailId: 31 }], attachs: [{ url: '/a.txt' }],
  sevo: [{ settlementId: 41, ration: 0.3, settlementDate: '2027-02-01 00:00:00', descInput: '验收后' }],
}
/**
 * The HTTP status is 200 in both cases; only the status inside the JSON body changes.
 */
const answer = (status: number) =>
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify({ status, message: '', data: order })))

test('loading a contract fills in its salesperson, plan and files; a failed request changes nothing', async () => {
  // The store keeps this id through loading; it is not taken from the argument of load.
  pact.pactSoId = 12
  answer(500)
  await pact.load(12)
  expect(pact).toMatchObject({ pactSoId: 12, pactOrderDetails: [] })

  answer(200)
  await pact.load(12)
  expect(pact).toMatchObject({
    pactSoId: 12,
    pactType: { text: '产品销售', value: 2 },
    seller: { id: 3, realName: '林子墨' },
    pactFjList: order.attachs,
    pactOrderSettlements: [{ ration: 30, settlementDate: '2027-02-01 00:00:00', descInput: '验收后' }],
  })
})

test('a new contract has only the given initial values', () => {
  expect(pact.pactOrderDetails).toHaveLength(1)
  pact.begin({ pactAbstract: '备件' })
  expect(pact).toMatchObject({ pactAbstract: '备件', pactOrderDetails: [], pactPartner: '', seller: '' })
})
