import { defineStore } from 'pinia'
import type { LostRequest } from '@/components/document/useDocForm'
import type { Attachment } from '@/components/files/attachment'
import type { Employee, PartnerRow } from '@/components/pick/records'
import type { SettlementTerm } from '@/masterdata/records'
import { dateFormat } from '@/shell/format'
import { askQuietly, listOf } from '@/shell/http'
import type { PickerItem } from '@/shell/widgets/WheelPicker.vue'
import { readContract } from './api'
import type { ProductChoice } from './kind'
import { newTerm, termFromWire } from './plan'
import {
  businessTypeList, PURCHASES, SALES, type OmDocType, type SellsOrder, type SellsOrderDetail, type SettlementCondition,
} from './records'

type Person = Pick<Employee, 'id' | 'realName'>
type SubAccount = Pick<SellsOrder, 'subId' | 'subName'>

/** The initial value of a field that later holds a `T`. */
const none = <T>() => '' as T | ''

/** The contract in the older contract wizard, shared by its steps, which are separate screens. */
export const useContractWizard = defineStore('contractWizard', {
  state: () => ({
    /** The kind of the current contract: sales and purchase contracts use the same wizard. */
    docType: SALES as OmDocType,
    pactType: none<PickerItem<number>>(),
    seller: none<Person>(),
    pactPartner: none<PartnerRow>(),
    pactSubAccount: none<SubAccount>(),
    pactSignDate: '',
    pactAbstract: '',
    pactNote1: '',
    pactNote2: '',
    pactDesc: '',
    pactFjList: [] as Attachment[],
    project: none<Pick<SellsOrder, 'projectId' | 'projectName'>>(),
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
    /** The payment plan; `ration` is a percentage here. */
    pactOrderSettlements: [] as SettlementCondition[],
    pactSoId: none<number>(),
    pactSoStatus: none<number>(),
    /** 1: the contract is in force, so that only lines can be added. */
    pactSoMdLevel: 0 as number | '',
    /** The open accounting periods. */
    pactAcccoutp: [] as { period: string }[],
    lostRequest: undefined as LostRequest | undefined,
  }),

  actions: {
    /** Resets the wizard for another contract of the same kind, with the given initial values. */
    begin(given: object = {}) {
      const { docType } = this
      this.$reset()
      Object.assign(this, { docType, ...given })
    },

    async load(soId: number) {
      const { docType, pactSoId, pactSoMdLevel, pactAcccoutp } = this
      const { status, data } = await readContract(soId, docType === PURCHASES ? { docType } : {})
      if (status !== 200 || !data) return
      this.begin({ pactSoId, pactSoMdLevel, pactAcccoutp, ...stored(data, Number(pactSoMdLevel) === 1) })
    },

    /** Fills the fields of the edited line from an existing line, or resets them for a new one. */
    editLine(line?: SellsOrderDetail) {
      Object.assign(this, line ? lineFields(line) : noLine)
    },

    /** Loads the open accounting periods, in which the effective dates of the lines must be. */
    async loadPeriods() {
      this.pactAcccoutp = listOf(await askQuietly('/api/sys/getacccoutp'))
    },

    async loadDefaultTerm() {
      const term = await askQuietly<SettlementTerm>('/api/om/getdefaultsettle', { docType: this.docType })
      if (term) this.pactOrderSettlements = [newTerm(term, this.pactSignDate)]
    },
  },
})

/** The initial values of a new line. Date and business type are not reset. */
const noLine = {
  pactTaxRate: '', pactPrice: '', pactPerformance: '', pactNum: '', pactRecoil: '', pactServerProduct: '',
}

function lineFields(line: SellsOrderDetail) {
  const { serviceId, serviceName, serviceNo = '', specification, unit = '', price, taxRate, openAttri = 0 } = line
  return {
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
  }
}

/** Maps a stored contract to the state of the wizard. */
function stored(order: SellsOrder, isEdit: boolean) {
  const { relatedId, relatedName, relatedType, projectId, projectName } = order
  return {
    pactType: { text: order.categoryName, value: order.orderType },
    pactPartner: { relatedId, relatedName, relatedType },
    project: projectId ? { projectId, projectName } : '',
    pactSubAccount: { subId: order.subId, subName: order.subName },
    pactSignDate: dateFormat(order.signTime),
    pactOrderDetails: order.devo,
    pactOrderSettlements: order.sevo.map((term) => ({ ...termFromWire(term), isEdit })),
    pactOrderAllAmount: order.amount,
    pactAbstract: order.sellsOrderAbstract,
    pactSoStatus: order.status,
    seller: { id: order.suserId, realName: order.userName },
    pactFjList: order.attachs,
    pactNote1: order.note1 ?? '',
    pactNote2: order.note2 ?? '',
    pactDesc: order.bz,
  }
}
