import { defineStore } from 'pinia'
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

/** The empty text until something is chosen. */
const none = <T>() => '' as T | ''

/** A contract on its way through the steps of the registration, each of them a screen of its own. */
export const useContractWizard = defineStore('contractWizard', {
  state: () => ({
    /** Sales and purchase contracts share the steps, but no contract. */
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
    /** As the plan of an editor holds them: their shares are percentages. */
    pactOrderSettlements: [] as SettlementCondition[],
    pactSoId: none<number>(),
    pactSoStatus: none<number>(),
    /** 1: only lines can be added. */
    pactSoMdLevel: 0 as number | '',
    pactAcccoutp: [] as { period: string }[],
  }),

  actions: {
    /** Begins another contract of the same kind with what is given. */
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

    /** Takes up a line to edit it, or begins a new one. */
    editLine(line?: SellsOrderDetail) {
      Object.assign(this, line ? lineFields(line) : noLine)
    },

    /** The accounting periods that are still open: documents are dated within them. */
    async loadPeriods() {
      this.pactAcccoutp = listOf(await askQuietly('/api/sys/getacccoutp'))
    },

    async loadDefaultTerm() {
      const term = await askQuietly<SettlementTerm>('/api/om/getdefaultsettle', { docType: this.docType })
      if (term) this.pactOrderSettlements = [newTerm(term, this.pactSignDate)]
    },
  },
})

/** Nothing of a line. */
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

/** What a stored contract puts into the steps. */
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
