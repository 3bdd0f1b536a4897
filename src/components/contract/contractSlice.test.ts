/*
 * Runs the slice against a stubbed server and checks what a load and a reset leave in its state.
 * Both tests share the one module-level state, and the second needs the line that the first has
 * loaded, so their order matters.
 */
import { expect, test, vi } from 'vitest'
import { contractSlice } from './contractSlice'

const { state } = contractSlice
const order = {
  relatedId: 5, relatedName: '昆山华东', categoryName: '产品销售', orderType: 2, signTime: '2027-01-01 00:00:00', status: 1, amount: 900,
  userId: 1, suserId: 3, userName: '林子墨', devo: [{ detailId: 31 }], attachs: [{ url: '/a.txt' }],
  sevo: [{ settlementId: 41, ration: 0.3, settlementDate: '2027-02-01 00:00:00', descInput: '验收后' }],
}
/**
 * The status is the one inside the JSON body; the HTTP response itself is a 200 in both cases.
 * Each request gets a new Response, since a body can be read only once.
 */
const answer = (status: number) =>
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify({ status, message: '', data: order })))

test('a stored contract comes with its salesperson, its plan and its files; a failed answer changes nothing', async () => {
  contractSlice.PactAddSoId({ pactSoId: 12 })
  answer(500)
  await contractSlice.getSellsOrderDetail({ soId: 12 })
  expect(state).toMatchObject({ pactSoId: 12, pactOrderDetails: [] })

  answer(200)
  await contractSlice.getSellsOrderDetail({ soId: 12 })
  expect(state).toMatchObject({
    pactSoId: 12,
    pactType: { text: '产品销售', value: 2 },
    seller: { id: 3, realName: '林子墨' },
    pactFjList: order.attachs,
    pactOrderSettlements: [{ ration: 30, settlementDate: '2027-02-01 00:00:00', descInput: '验收后' }],
  })
})

test('a reset empties the contract up to what is kept, and leaves supplier and effective date', () => {
  contractSlice.PactAddUpdateSupplier({ supplier: { relatedId: 9, relatedName: '苏州' } })
  // Appending nothing keeps the line with detailId 31 from the test above, which gives the reset
  // something to remove.
  contractSlice.PactAddUpdatepactOrderDetails({ pactOrderDetails: [], concat: true })
  expect(state.pactOrderDetails).toHaveLength(1)
  contractSlice.PactAddRest({ keep: { pactAbstract: '备件' } })
  expect(state).toMatchObject({ pactAbstract: '备件', pactOrderDetails: [], pactSupplier: { relatedId: 9 }, seller: '' })
})
