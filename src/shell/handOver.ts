import { defineSlice } from './store'

// eslint-disable-next-line @typescript-eslint/no-explicit-any
type Row = Record<string, any>

/** What one screen leaves for the next, or for its own later visits. */
export const handOver = defineSlice(
  () => ({
    /** Route parameters of the list and of the editor that were last opened with some. */
    enParams: undefined as Row | undefined,
    addParams: undefined as Row | undefined,
    sheetType: undefined as string | number | undefined,
    backNum: undefined as string | number | undefined,
    InvoiceSevo: '' as Row | '',
    projectContent: '',
    jfItem: {} as Row,
    shoufuObj: {} as Row,
    lrorlcObj: {} as Row,
    /** The category that products are filtered by; -1 for all. */
    cpfwlbId: -1,
    selectValue: { id: -1, typeName: '' },
    projectTabIndex: 1,
  }),
  {
    UpdateEnparams: 'enParams',
    UpdateAddparams: 'addParams',
    SheetUpdateType: 'sheetType',
    backNumAdd: 'backNum',
    NewPageRequest: 'InvoiceSevo',
    projectUpdateContent: 'projectContent',
    mutationJfItem: 'jfItem',
    mutationShoufuObj: 'shoufuObj',
    mutationLrorlcObj: 'lrorlcObj',
    mutationCpfwlbList: 'cpfwlbId',
    mutationSelectValue: 'selectValue',
    mutationProjectTabIndex: 'projectTabIndex',
  },
  'HandOverReset',
)

/** Lists that pickers fill page by page. */
export const pickerLists = defineSlice(
  () => ({
    customers: [] as Row[],
    suppliers: [] as Row[],
    sellers: [] as Row[],
    settlementCons: [] as Row[],
  }),
  {
    updateCustomers: 'customers',
    updateSuppliers: 'suppliers',
    updateSellers: 'sellers',
    updateSettlementCons: 'settlementCons',
  },
  'PickerListsReset',
)
