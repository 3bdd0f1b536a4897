/*
 * Corrects attributes on rows of goods or contract lines, then relabels each row that correctRows
 * returns.
 */
import { post, refuse, type Body } from '../core'
import { correctRows, relabel } from '../goods'

/** Permissions to correct the attributes of received goods and of contract lines. */
const OF_GOODS = ['wh:in:add', 'wh:in:confirm'] as const
const OF_CONTRACTS = ['om:sale:add', 'om:sale:change', 'om:purchase:add', 'om:purchase:change'] as const

const CONTRACT = '3'

post('/api/attri/updateSingleAttributeWh', [...OF_GOODS, ...OF_CONTRACTS], ({ company, body, can }) => {
  // The route admits holders of either permission set; this requires one from the set that fits
  // the direction.
  if (!(String(body.direction) === CONTRACT ? OF_CONTRACTS : OF_GOODS).some(can)) refuse('您无此权限')
  const list: Body[] = body.list ?? []
  // Drops ids that are missing, zero or not numeric.
  const ids = list.map(({ id }) => Number(id)).filter(Boolean)
  const corrected = correctRows(company, Number(body.serviceId), ids, list as Parameters<typeof correctRows>[3])
  if (!corrected.length) refuse('该属性已变化，请重新打开')
  for (const one of corrected) relabel(company, one)
})
