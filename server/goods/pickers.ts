/*
 * Answers pickers with stock per product, the lots in a place, and the progress of a contract
 * line. Stock and lots are computed from `./stock`, while received and open quantities come from
 * the contract parts kept in `./ordered`. The handlers keep no state of their own.
 */
import { post } from '../core'
import { productsToPick } from '../masterdata'
import { attributesOf, attriBuild, type AttributeValue } from './attributes'
import { lotsAt, lotsOfLine, quantityOf, stockOf } from './stock'
import { fulfilled, openQuantity } from './ordered'

post('/api/sys/getsysService', ({ company, body }) =>
  productsToPick(company, body, ({ serviceId, fjList }) => {
    const place = { serviceId, whId: body.whId, projectId: body.projectId }
    return { ...stockOf(company, place), attachments: fjList }
  }),
)

// Used-up lots are listed too, with `exist` false; `quantity` still includes reserved goods.
post('/api/attri/outWhAttributeDetail', ({ company, body }) => ({
  pageInfo: lotsAt(company, body).map(({ lotId, quantity, values: list }) => ({
    lotId, list, quantity, exist: quantity > 0, attriBuild: attriBuild(list),
  })),
}))

/**
 * Extra attributes in `whole` are ignored, so an order for red also counts a lot that is red and
 * large. An empty `part` fits every lot.
 */
const holds = (whole: AttributeValue[], part: AttributeValue[]) =>
  part.every(({ fieldId, valueId }) => whole.some((value) => value.fieldId === fieldId && value.valueId === valueId))

/** The ordered attributes of a contract line with the quantities received, and received attributes that were not ordered. */
post('/api/attri/getOrderWhAttri', ({ company, body }) => {
  const detailId = Number(body.detailId)
  const rows = attributesOf(company, detailId)
  // Leaves out goods without attributes, so these lots can add up to less than `whQuantity`.
  const received = lotsOfLine(company, detailId)
  const others = received.filter(({ list }) => !rows.some(({ listForm }) => holds(list, listForm)))
  return {
    orderList: rows.map(({ quantity, listForm }) => ({
      attriBuild: attriBuild(listForm), quantity, inQuantity: quantityOf(received.filter((one) => holds(one.list, listForm))),
    })),
    whList: others.map(({ attriBuild: text, quantity }) => ({ attriBuild: text, quantity })),
    whQuantity: fulfilled(company, detailId),
    daiQuantity: openQuantity(company, detailId),
  }
})
