/*
 * Takes stored documents through the steps after submitting: the keeper confirms or rejects them,
 * and they can be cancelled or deleted. The handlers load the document by its id, check the user
 * against it, and then check what its status or origin allows. Confirming, rejecting and regular
 * cancelling are left to the goods functions.
 */
import { stockKinds } from '../../src/kits/goods/kindTable'
import { IN } from '../../src/kits/goods/records'
import { isOneOf } from '../../src/shell/status'
import { CANCELLED, DRAFT, REJECTED, TO_CONFIRM } from '../../src/stock/records'
import { post, refuse, reply, textOf, type Call } from '../core'
import {
  approvalOf, cancelStockDocument, confirmStockDocument, refuseClosedGoods, refuseMoreThanTaken, refuseStockDocument,
  stockDocuments, type StoredDocument,
} from '../goods'
import { refuseIfGenerated } from './save'

const KEEPER = ['wh:in:confirm', 'wh:out:confirm'] as const

const isKeeper = ({ can }: Call, { direction }: StoredDocument) => can(direction === IN ? KEEPER[0] : KEEPER[1])

const documentOf = ({ company, body }: Call) => stockDocuments.get(company, body.id)

/**
 * The routes name the keeper rights of both directions, so this checks the one that fits the
 * document. A keeper with only wh:in:confirm is refused for outgoing goods.
 */
function documentForKeeper(call: Call) {
  const document = documentOf(call)
  return isKeeper(call, document) ? document : refuse('您无此权限')
}

post('/api/wareHouse/whInventoryAll/confirm', KEEPER, (call) => {
  confirmStockDocument(call, documentForKeeper(call))
  return reply('确认成功')
})

post('/api/wareHouse/whInventoryAll/reject', KEEPER, (call) => {
  const reason = textOf(call.body.rejectReason) || refuse('请填写驳回意见')
  refuseStockDocument(call, documentForKeeper(call), reason)
  return reply('驳回成功')
})

post('/api/wareHouse/whInventoryAll/cancel', (call) => {
  const document = documentOf(call)
  // The creator may cancel without any keeper right; everyone else needs the right for this
  // direction.
  if (document.createBy !== call.user.id && !isKeeper(call, document)) refuse('您无此权限')
  refuseIfGenerated(call.company, document)
  refuseClosedGoods(call.company, [document])
  cancelStockDocument(call, document)
  // Refuse if the production order has already returned a part of this material.
  if (stockKinds[document.type].production === 'material') refuseMoreThanTaken(call.company, document)
  return reply('取消成功！')
})

/** Cancels a stock-in of finished goods that the keeper has rejected. The production order does not change. */
post('/api/wareHouse/whInventoryAll/cancelReturnInventory', (call) => {
  const document = documentOf(call)
  if (document.createBy !== call.user.id && !isKeeper(call, document)) refuse('您无此权限')
  const finished = document.direction === IN && stockKinds[document.type].production === 'product'
  if (!finished || document.status !== REJECTED) refuse('只能取消已驳回的完工入库单')
  // Sets only the status, without going through cancelStockDocument. The condition above limits
  // this to rejected documents.
  document.status = CANCELLED
  return reply('取消成功！')
})

post('/api/wareHouse/whInventoryAll/delete', (call) => {
  const document = documentOf(call)
  approvalOf(document).own(call, document)
  // A waiting document cannot be deleted. Editing accepts that status because it withdraws the
  // approval first, which does not happen here.
  if (!isOneOf(document.status, DRAFT, REJECTED, TO_CONFIRM)) refuse('当前状态的单据不能删除')
  refuseIfGenerated(call.company, document)
  stockDocuments.remove(call.company, document)
  return reply('删除成功')
})
