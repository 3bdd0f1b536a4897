/*
 * Prepares contracts for clients in three shapes: a list row, the full detail and a table of the
 * lines. `names` turns ids into texts, `definedList` puts these into the configured form fields,
 * and both `listed` and the detail route lay the results over the stored contract. The detail
 * route also works out what is settled and still open on terms and lines, and narrows them by the
 * `stock` and `settlement` parameters. The line table is built separately from the configured line
 * fields.
 */
import type { DefinedField } from '../../src/kits/contract/records'
import { departments } from '../core/people'
import {
  cents, dayOf, docKindOf, get, moneyText, nameOf, numberOf, partsOf, percentText, post, priceText, settled, takenAmount,
  type Call, type Company,
} from '../core'
import { attributesOf, lotsOfLine, openQuantity, priceToken, returnable } from '../goods'
import { PARTNER, products, subName } from '../masterdata'
import { madeFor } from '../production/records'
import { projectGroups, projects } from '../projects'
import { approvalOf } from './contracts'
import { fieldsOf } from './form'
import { contractKinds } from './kinds'
import { linesToSettle, progressOf, settledOnLine } from './progress'
import { contracts, deliveryOf, PURCHASES, readsContract, SALES, typeName, type Contract, type Line } from './records'

/** The names for the ids in the header. */
function names(company: Company, contract: Contract) {
  return {
    categoryName: typeName(company, contract),
    userName: nameOf(contract.suserId),
    cjr: nameOf(contract.userId),
    deptName: departments.find(company, contract.deptId)?.deptName ?? '',
    subName: subName(company, contract.relatedId, contract.subId),
    projectName: projects.find(company, contract.projectId)?.projectName ?? '',
    groupName: projectGroups.find(company, contract.groupId)?.groupName ?? '',
  }
}

/** All header fields as texts, in the order of the form. */
function definedList(company: Company, contract: Contract): DefinedField[] {
  const named = names(company, contract)
  // Keyed by field name. A system field of the form needs an entry here, or its value is
  // undefined. `project_id` and `project_id_sales` are two field names for the same text.
  const texts: Record<string, string> = {
    order_type: named.categoryName,
    sells_order_no: contract.sellsOrderNo,
    sells_order_abstract: contract.sellsOrderAbstract,
    suser_id: named.userName,
    dept_id: named.deptName,
    related_id: contract.relatedName,
    sub_id: named.subName,
    sign_time: dayOf(contract.signTime),
    delivery_time: dayOf(contract.deliveryTime),
    project_id: named.projectName,
    project_id_sales: named.projectName,
    project_group: named.groupName,
    amount: moneyText(contract.amount),
    taxRate: contract.taxRate === undefined ? '' : percentText(contract.taxRate),
  }
  // Field types whose own values go through `dayOf`. The system dates are already formatted in
  // `texts`.
  const DATES = [4, 5]
  return fieldsOf(company, contract.docType, 0).map(({ name, displayName, system, type }) => {
    const own = contract.own[name] ?? ''
    return { name, key: displayName, value: system ? texts[name] : DATES.includes(type) ? dayOf(own) : own, system }
  })
}

/**
 * Takes the call once and returns a mapper, so that the result can be applied to one contract
 * after another.
 */
export function listed(call: Call) {
  const { company } = call
  return (contract: Contract) => {
    // Everything left in `row` is sent to the client, so parts that a list must not carry are
    // taken out here.
    const { devo: _lines, sevo: _terms, own: _own, fjList: _files, agreed: _former, signed: _signed, ...row } = contract
    const { unsettled, undelivered } = progressOf(company, contract)
    // The right depends on the kind of document, so one list can show amounts in some rows and
    // hide them in others. Without it, `amount` and `undeliverAmount` are null and the `amount`
    // field leaves the defined list, while `jsFlag` and `jfFlag` are still sent.
    const sees = call.can(contractKinds[contract.docType].money)
    return {
      ...row,
      amount: sees ? row.amount : null,
      ...names(company, contract),
      userAllDefinedList: definedList(company, contract).filter(({ name }) => sees || name !== 'amount'),
      ...approvalOf(contract).nextApprover(call, contract),
      jsFlag: unsettled <= 0,
      jfFlag: undelivered <= 0,
      undeliverAmount: sees ? undelivered : null,
    }
  }
}

/**
 * A value of the `stock` parameter. `forStock` treats other non-zero values as returns.
 */
const TO_COME = 1

/** The quantity of a line still to be moved or, for returns, the returnable quantity with its price and lots. */
function forStock(company: Company, { detailId, serviceId, untaxPrice }: Line, stock: number) {
  if (stock === TO_COME) return { quantity: openQuantity(company, detailId) }
  return {
    quantity: returnable(company, detailId),
    storagePriceToken: priceToken(company, serviceId, untaxPrice),
    attributeList: lotsOfLine(company, detailId),
  }
}

/** The id of the document of a kind that settled a term; null if there is none or more than one. */
function onlyOne(parts: { taker: number }[], ofKind: (kind: ReturnType<typeof docKindOf>) => boolean) {
  const own = parts.filter(({ taker }) => ofKind(docKindOf(taker)))
  // Two matching documents give null, because one id could not stand for both.
  return own.length === 1 ? own[0].taker : null
}

/**
 * The value of `settlement` that also lets terms with `autoSettlement` through.
 */
const EARLY = 3

get('/api/om/sellsorderdetail', readsContract, (call) => {
  const { company, body } = call
  const { agreed: _former, ...contract } = contracts.get(company, body.soId)
  // A missing parameter becomes NaN, which is falsy like 0, so the filters and extra figures that
  // depend on it are skipped.
  const [stock, settlement] = [Number(body.stock), Number(body.settlement)]
  const { orgId, orgName } = company
  const terms = contract.sevo.map((term) => {
    // Several documents can settle one term. `receivableId` and `receivableDate` describe the
    // first, or are null if there is none. `numbers` keeps the order of `parts`, which
    // `isErNoList` relies on when it reads `numbers[at]`.
    const parts = partsOf(company, term.settlementId, 'settle')
    const numbers = parts.map(({ taker }) => numberOf(company, taker))
    // `yjamount` comes from `settled` but `wjamount` from `takenAmount`, so don't derive one from
    // the other. For a term of 1,000 with 400 taken, `wjamount` is 600; with 1,200 taken it is 0,
    // not negative.
    const yjamount = settled(company, term.settlementId, 'settle')
    return {
      ...term,
      yjamount,
      wjamount: Math.max(cents(term.amount - takenAmount(company, term.settlementId, 'settle')), 0),
      receivableId: parts[0]?.taker ?? null,
      receivableDate: parts[0]?.time ?? null,
      settlementBillNo: numbers,
      ...(contract.docType === PURCHASES && {
        isErNoList: parts.map(({ taker }, at) => ({ billNo: numbers[at], isErNo: docKindOf(taker) !== 'advance' })),
        // If there are several documents, the client finds them by the numbers in `isErNoList`.
        erId: onlyOne(parts, (kind) => kind !== 'advance'),
        loanId: onlyOne(parts, (kind) => kind === 'advance'),
      }),
    }
  })
  // Terms that settle automatically are only listed to settle them early.
  const sevo = settlement
    ? terms.filter(({ wjamount, autoSettlement }) => wjamount > 0 && (settlement === EARLY || !autoSettlement))
    : terms
  // With `stock` set, lines whose product is not found or has no `stock` flag are left out. Each
  // line is copied before figures are added, so the stored line stays as it is.
  const devo = contract.devo.filter(({ serviceId }) => !stock || products.find(company, serviceId)?.stock).map((line) => ({
    ...line,
    purchasePrice: products.find(company, line.serviceId)?.cost,
    settlementAmount: settledOnLine(company, contract, line),
    ...(stock && forStock(company, line, stock)),
    // Clients that create purchases or production orders for a sales contract send its `docType` and need these figures.
    ...(Number(body.docType) === SALES && madeFor(company, line, contract.projectId)),
  }))
  // A function, so that this is worked out only for a purchase contract without lines that is to
  // be settled. The condition below tests `contract.devo` and not the filtered `devo`, so lines
  // removed by `stock` don't trigger it.
  const whole = () => linesToSettle(contract).map((line) =>
    ({ ...line, settlementAmount: settledOnLine(company, contract, line) }))
  // Later keys replace earlier ones: `devo` and `sevo` with their figures must come after the
  // spread of `contract`, which holds the stored lists.
  return {
    ...contract,
    ...names(company, contract),
    typeId: contract.orderType,
    typeName: typeName(company, contract),
    orgId,
    orgName,
    relatedType: PARTNER,
    autoDeliver: deliveryOf(company, contract),
    definedList: definedList(company, contract),
    attachs: contract.fjList,
    devo: settlement && contract.docType === PURCHASES && !contract.devo.length ? whole() : devo,
    sevo,
    ...(body.docType && { ses: sevo }),
    ...approvalOf(contract).of(call, contract),
  }
})

const TAX = { name: 'tax', displayName: '税额' }

post('/api/om/getSinglesellsService', readsContract, ({ company, body }) => {
  const contract = contracts.get(company, body.sellsOrderId)
  const fields = fieldsOf(company, contract.docType, 1, 2)
  // The tax column is added at the end unless the form has a field of that name, which then keeps
  // its own label and position.
  const head = fields.some(({ name }) => name === TAX.name) ? fields : [...fields, TAX]
  // The keys must equal the field names of the form. A name "Bolt" with the specification "M8"
  // gives "Bolt（M8）", and an empty specification adds no brackets.
  const texts = (line: Line): Record<string, unknown> => ({
    service_id: `${line.serviceName}${line.specification && `（${line.specification}）`}`,
    service_no: line.serviceNo,
    quantity: line.quantity,
    price: priceText(line.price),
    sumAll: moneyText(line.amount),
    discountRate: percentText(line.discountRate),
    taxRate: percentText(line.taxRate),
    tax: moneyText(line.tax),
    create_time: dayOf(line.createTime),
    endTime: dayOf(line.endTime),
    unit: line.unit,
    yjr: line.realName,
    note1: contractKinds[contract.docType].lineTypes[line.note1],
    note2: moneyText(line.note2),
  })
  return {
    head: head.map(({ name, displayName }) => ({ name, key: displayName })),
    valueList: contract.devo.map((line) => {
      const known = texts(line)
      const attributes = attributesOf(company, line.detailId).length > 0
      // Cells follow the order of `head`, so they line up with the titles. A value comes from
      // `texts`, else from the line's own fields in `moreList`, else it is ''. Because of `??`, a
      // quantity of 0 stays 0.
      return head.map(({ name, displayName }) => ({
        name,
        key: displayName,
        value: known[name] ?? line.moreList.find((field) => field.name === name)?.code ?? '',
        attr: name === 'quantity' && attributes ? 1 : 0,
        id: line.serviceId,
        detailId: line.detailId,
      }))
    }),
  }
})
