/*
 * Holds one contract in shared state while it is registered, either filled step by step or taken
 * from a stored contract. A load asks the server, turns the answer into slice fields and hands
 * these to the reset, so that fields the answer does not fill go back to their start values. The
 * supplier and the creation time outlast a reset unless new values are given. The change level has
 * to be set before a load and the sign date before the default term is fetched, because both are
 * read from the state at that point.
 */
import { dateFormat } from '@/shell/format'
import { ask, call, listOf } from '@/shell/http'
import { defineSlice } from '@/shell/store'
import type { PickerItem } from '@/shell/widgets/MPicker.vue'
import { businessTypeList } from '../codes'
import type { Attachment } from '../files/attachment'
import type { Employee, PartnerRow } from '../pick/records'
import { readContract } from './api'
import type { ProductChoice, TermChoice } from './kind'
import { newTerm, termFromWire } from './plan'
import type { OmDocType, SellsOrder, SellsOrderDetail, SettlementCondition } from './records'

/**
 * Shared by the contract's seller, filled from `suserId` and `userName`, and by a line's
 * `pactPerformance`, filled from `yjr` and `realName`.
 */
type Person = Pick<Employee, 'id' | 'realName'>
type SubAccount = Pick<SellsOrder, 'subId' | 'subName'>

/** The empty text until something is chosen. */
const none = <T>() => '' as T | ''

/** A contract on its way through the steps of the registration, each of them a screen of its own. */
const slice = defineSlice(
  () => ({
    pactTypes: [] as { categoryId: number; categoryName: string }[],
    pactType: none<PickerItem<number>>(),
    preTypes: [] as { typeId: number; categoryName: string }[],
    preType: none<PickerItem<number>>(),
    seller: none<Person>(),
    pactCustomer: none<PartnerRow>(),
    pactSupplier: none<PartnerRow>(),
    pactSubAccount: none<SubAccount>(),
    pactSubAccounts: none<SubAccount[]>(),
    pactSignDate: '',
    pactAbstract: '',
    pactNote1: '',
    pactNote2: '',
    pactDesc: '',
    pactFjList: [] as Attachment[],
    projectId: none<number>(),
    pactOrderDetails: [] as SellsOrderDetail[],
    pactOrderAllAmount: none<number>(),
    // The line that is being edited.
    pactServerProduct: none<ProductChoice>(),
    pactTaxRate: none<number>(),
    pactPrice: none<number>(),
    pactNum: none<number>(),
    pactPerformance: none<Person>(),
    pactRecoil: none<number>(),
    pactBusinessType: none<PickerItem<number>>(),
    pactOrderCreatetime: '',
    /** As the plan of an editor holds them: their shares are percentages. */
    pactOrderSettlements: [] as SettlementCondition[],
    pactSoId: none<number>(),
    pactSoStatus: none<number>(),
    /** 1: only lines can be added. */
    pactSoMdLevel: 0 as number | '',
    pactAcccoutp: [] as { period: string }[],
  }),
  {
    PactAddUpdateOrderTypes: 'pactTypes',
    PactAddUpdateOrderType: 'pactType',
    PreAddUpdateOrderTypes: 'preTypes',
    PreAddUpdateOrderType: 'preType',
    PactAddUpdateSeller: 'seller',
    PactAddUpdateCustomer: ['pactCustomer', 'customer'],
    PactAddUpdateSupplier: ['pactSupplier', 'supplier'],
    PactAddUpdateSubAccount: 'pactSubAccount',
    PactAddUpdateSubAccounts: 'pactSubAccounts',
    PactAddUpdateSignDate: 'pactSignDate',
    PactAddUpdateAbstract: 'pactAbstract',
    PactAddNote1: 'pactNote1',
    PactAddNote2: 'pactNote2',
    PactAddDesc: 'pactDesc',
    PactAddFjList: 'pactFjList',
    ProjectAdd: 'projectId',
    PactAddUpdateOrderAllAmount: 'pactOrderAllAmount',
    PactAddUpdateServerProduct: 'pactServerProduct',
    PactAddUpdateTaxRate: 'pactTaxRate',
    PactAddUpdatePrice: 'pactPrice',
    PactAddUpdateNum: 'pactNum',
    PactAddUpdatePerformance: 'pactPerformance',
    PactAddUpdateRecoil: 'pactRecoil',
    PactAddUpdateBusinessType: 'pactBusinessType',
    PactAddUpdateCreatetime: 'pactOrderCreatetime',
    PactAddSoId: 'pactSoId',
    PactAddSoMdLevel: 'pactSoMdLevel',
  },
  'PactReset',
)

/**
 * The same object that the setters write to, so the functions below change its fields and never
 * replace it.
 */
const { state } = slice

/** Nothing of a line. */
const noLine = {
  pactTaxRate: '', pactPrice: '', pactPerformance: '', pactNum: '', pactRecoil: '', pactServerProduct: '',
} as const

/** Empties the contract; what `keep` names takes the values given there. */
function PactAddRest({ keep = {} }: Parameters<typeof slice.PactReset>[0] = {}) {
  // Both have to be read before the reset, which would empty them.
  const { pactSupplier, pactOrderCreatetime } = state
  // `keep` comes last so that it wins: a loaded purchase brings its own supplier, while a loaded
  // sales contract leaves the earlier one in place.
  slice.PactReset({ keep: { pactSupplier, pactOrderCreatetime, ...keep } })
}

/** What a stored contract of either kind puts into the slice. */
function loaded(order: SellsOrder, purchase: boolean) {
  const { relatedId, relatedName, relatedType } = order
  const partner = { relatedId, relatedName, relatedType }
  const type = { text: order.categoryName, value: order.orderType }
  // The order does not supply these, so they are carried over the reset by hand. Of the two type
  // lists only the one of the loaded kind survives; the other is emptied.
  const { pactSubAccounts, pactSoId, pactSoMdLevel, pactAcccoutp, pactTypes, preTypes } = state
  // Any field missing here is reset, among them the line being edited and, for a purchase, the
  // customer. The seller comes from `suserId`, not from `userId`. Terms pass through
  // `termFromWire`, which turns a share of 0.3 into 30. They get `isEdit` true only at change
  // level 1; an empty level counts as 0.
  return {
    pactSubAccounts, pactSoId, pactSoMdLevel, pactAcccoutp,
    ...(purchase
      ? { preTypes, preType: type, pactSupplier: partner, projectId: order.projectId }
      : { pactTypes, pactType: type, pactCustomer: partner }),
    pactSubAccount: { subId: order.subId, subName: order.subName },
    pactSignDate: dateFormat(order.signTime),
    pactOrderDetails: listOf<SellsOrderDetail>(order.devo),
    pactOrderSettlements: listOf<SettlementCondition>(order.sevo).map((term) => ({
      ...termFromWire(term), isEdit: Number(pactSoMdLevel) === 1,
    })),
    pactOrderAllAmount: order.amount,
    pactAbstract: order.sellsOrderAbstract,
    pactSoStatus: order.status,
    seller: { id: order.suserId, realName: order.userName },
    pactFjList: listOf<Attachment>(order.attachs),
    pactNote1: order.note1 ?? '',
    pactNote2: order.note2 ?? '',
    pactDesc: order.bz,
  }
}

async function load(soId: number, docType?: OmDocType) {
  // Without a `docType` the parameter is left out of the request altogether.
  const { status, data } = await readContract(soId, docType ? { docType } : {})
  // A failed or empty answer leaves the state as it was, and the caller is not told. Only
  // `docType` 2 is read as a purchase; 1 and a missing one both mean a sales contract.
  if (status === 200 && data) PactAddRest({ keep: loaded(data, docType === 2) })
}

export const contractSlice = {
  ...slice,
  PactAddRest,

  /** Takes up a line to edit it, or begins a new one. */
  editLine(line?: SellsOrderDetail) {
    // `noLine` does not name the business type and the creation time, so a new line starts with
    // those of the line before.
    if (!line) return void Object.assign(state, noLine)
    const { serviceId, serviceName, serviceNo = '', specification, unit = '', price, taxRate, openAttri = 0 } = line
    // Rates and `note1` go through Number because they may be texts: a `note1` of "2" finds the
    // entry 续费. An empty one becomes 0, matches no entry and leaves the business type empty.
    Object.assign(state, {
      pactServerProduct: {
        serviceId, serviceName, serviceNo, specification, serviceUnit: unit, price, taxRatio: Number(taxRate), openAttri,
      },
      pactTaxRate: Number(taxRate),
      pactPerformance: { id: line.yjr, realName: line.realName },
      pactPrice: price,
      pactNum: line.quantity,
      pactRecoil: line.note2 ?? '',
      pactOrderCreatetime: dateFormat(line.createTime),
      pactBusinessType: businessTypeList.find(({ value }) => value === Number(line.note1)) ?? '',
    })
  },

  /** With `concat` the lines go behind those that are there; the same for the terms below. */
  PactAddUpdatepactOrderDetails(change: { pactOrderDetails?: SellsOrderDetail[]; concat?: boolean } = {}) {
    // Called without lines, this empties the list, or leaves its content alone if `concat` is set.
    const { pactOrderDetails = [], concat } = change
    state.pactOrderDetails = concat ? [...state.pactOrderDetails, ...pactOrderDetails] : pactOrderDetails
  },
  PactAddUpdateOrderSettlements(change: { pactOrderSettlements?: SettlementCondition[]; concat?: boolean } = {}) {
    // The terms must already hold percentages, 30 and not 0.3, since nothing is converted here.
    const { pactOrderSettlements = [], concat } = change
    state.pactOrderSettlements = concat ? [...state.pactOrderSettlements, ...pactOrderSettlements] : pactOrderSettlements
  },
  PactAddUpdatepactAcccoutp({ pactAcccoutp }: { pactAcccoutp?: { period: string }[] | null } = {}) {
    state.pactAcccoutp = pactAcccoutp ?? []
  },

  async getOmType({ status = 0 } = {}) {
    // Sales types go to `pactTypes`. The purchase types below come from another address and go to
    // `preTypes`, so neither list overwrites the other.
    slice.PactAddUpdateOrderTypes({ pactTypes: listOf(await ask('/api/om/omType', { status, docType: 1 })) })
  },
  async getOmTypePre({ status = 0 } = {}) {
    slice.PreAddUpdateOrderTypes({ preTypes: listOf(await ask('/api/sys/selectECType', { status, docType: 2 })) })
  },
  /** The accounting periods that are still open: documents are dated within them. */
  async getAcccoutp() {
    const answer = await call<{ period: string }[]>('/api/sys/getacccoutp')
    // After a failed call the periods known so far stay.
    if (answer.status === 200) contractSlice.PactAddUpdatepactAcccoutp({ pactAcccoutp: listOf(answer.data) })
    // Hands back the whole answer, or undefined on failure, so a caller can tell a failed call
    // from one without open periods.
    return answer.status === 200 ? answer : undefined
  },
  async getDefaultSettle(body: { docType: OmDocType }) {
    const term = await ask<TermChoice>('/api/om/getdefaultsettle', body)
    // The default replaces the whole plan, as `concat` is not set. The sign date is read after the
    // answer has arrived, so a date chosen in the meantime counts. Without a default term the plan
    // stays.
    if (term) contractSlice.PactAddUpdateOrderSettlements({ pactOrderSettlements: [newTerm(term, state.pactSignDate)] })
  },
  // With `docType` 1 the answer also has `ses`, but the plan in the slice is still taken from
  // `sevo`.
  getSellsOrderDetail: ({ soId, docType }: { soId: number; docType?: 1 }) => load(soId, docType),
  // The 2 does two things: it is sent to the server, and it makes `load` fill the supplier, the
  // purchase type and the project.
  getSellsProcurementDetail: ({ soId }: { soId: number }) => load(soId, 2),
}
