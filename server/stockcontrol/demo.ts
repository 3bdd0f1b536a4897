/*
 * Fills a company that uses stock with example transfers. Each is created and submitted as if by a
 * user on a past day, then approved, rejected or cancelled on that same day, going through the
 * same requests and approval as real ones.
 */
import { at, daysAgo, demoData, now, perform, stockOn, withRole } from '../core'
import { lotsAt, onHand } from '../goods'
import { products, warehouses } from '../masterdata'
import { approval, transfers } from './transfers'

const path = (name: string) => `/api/wareHouse/whInventoryTransfer/${name}`

/** One transfer in each status, and some more completed ones. */
demoData((company) => {
  if (!stockOn(company)) return
  const [keeper, other = keeper] = withRole(company, 'kgry')
  const [{ id: raw }, { id: finished }, { id: spare }] = warehouses.of(company)
  // The minimum leaves enough to move: the largest line below takes 12 pieces of loose goods, and
  // the machine only 1.
  const inStock = (whId: number, tracked: number) => products.of(company).filter(({ serviceId, openAttri }) =>
    openAttri === tracked && onHand(company, { serviceId, whId }) > (tracked ? 2 : 20))
  const loose = inStock(raw, 0)
  const [machine] = inStock(finished, 1)
  const [lot] = lotsAt(company, { serviceId: machine.serviceId, whId: finished }).filter(({ quantity }) => quantity)

  // Moves two neighbouring products, with quantities that grow with the index: `move(4)` takes 6
  // of the fifth and 7 of the sixth.
  const move = (index: number, user = keeper) => ({
    transferOutWh: raw, transferInWh: spare, transferDate: now(), transferUser: user.id, remarks: index % 2 ? '补充售后备件' : '',
    transferDetails: [index, index + 1].map((one) => ({ serviceId: loose[one].serviceId, transferQuantity: 2 + one })),
  })
  const send = (days: number, end: 'done' | 'waiting' | 'refused' | 'cancelled' | 'draft', body: () => object) =>
    at(daysAgo(days), () => {
      // `save` only stores a draft, while `add` submits the transfer, so `waiting` needs no
      // further step.
      const transferId = perform<number>(company, other, path(end === 'draft' ? 'save' : 'add'), body())
      const transfer = transfers.get(company, transferId)
      if (end === 'refused') approval.reject(company, transfer, '备件仓暂无货位，请下周再调拨')
      if (end === 'done' || end === 'cancelled') approval.agree(company, transfer)
      if (end === 'cancelled') perform(company, keeper, path('cancel'), { transferId })
    })

  send(80, 'done', () => move(0))
  send(46, 'done', () => move(2))
  send(31, 'cancelled', () => move(4))
  send(15, 'done', () => ({
    ...move(0), transferOutWh: finished, remarks: '展厅样机',
    transferDetails: [{ serviceId: machine.serviceId, transferQuantity: 1, attributeList: [{ quantity: 1, list: lot.values }] }],
  }))
  send(6, 'refused', () => move(5))
  send(2, 'waiting', () => move(7, other))
  send(1, 'draft', () => move(9))
})
