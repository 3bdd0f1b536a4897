interface ChainSettings {
  category?: number
  /** The sub-kind of the document; editors whose forms decide it send it themselves. */
  tabType?: number
  /** Copy recipients whom the submitter added stand before those of the flow, and nobody stands there twice. */
  addedFirst?: boolean
  /** The copy recipients that a stored document got from its flow stay as if the submitter had added them. */
  keepsCopies?: boolean
  /** Nobody can be added to the approvers, while the copy recipients are all the submitter's to choose. */
  fixedApprovers?: boolean
  /** The document has no copy recipients. */
  noCopies?: boolean
}

/** By which flow the server chooses the approvers, for each editor. What else decides comes from its form. */
export const editorChains = {
  saleSettlement: { category: 1 },
  reimbursement: { category: 2, tabType: 6, addedFirst: true, keepsCopies: true },
  addOtherExpenses: { category: 2, tabType: 6, addedFirst: true },
  procurementHasOrder: { category: 2, tabType: 7, addedFirst: true },
  procurementNoOrder: { category: 2, addedFirst: true },
  expenseAdd: { category: 2, tabType: 6, fixedApprovers: true },
  expenseNodAdd: { category: 2, tabType: 7, fixedApprovers: true },
  reduceOtherExpenses: {},
  reduceExpenses: {},
  advancePayment: { category: 3, tabType: 2, addedFirst: true },
  prepaidAdd: { category: 3, tabType: 2, fixedApprovers: true },
  otherSellOrderAdd: { category: 3, addedFirst: true },
  businessAllocation: { category: 3, noCopies: true },
  purchaseNewOrder: { category: 5 },
  purchaseEditOrder: { category: 5 },
  purchaseOrderEdit: { category: 5, fixedApprovers: true },
  salesOrderEdit: { category: 7, addedFirst: true },
  editSalesOrder: { category: 7 },
  processingAdd: { category: 8 },
  recipientInfo: { category: 9 },
  budgetAdd: { category: 10 },
  addDisassembly: { category: 11, noCopies: true },
  outInventoryEdit: { category: 13 },
  processingPicking: { category: 13 },
  processingFinish: { category: 13 },
  processingRework: { category: 14 },
  inInventoryEdit: { category: 14 },
  inventoryCheckEdit: { category: 14 },
  processingRejectedMaterial: { category: 14 },
  deliverEdit: { category: 15 },
  reverseDeliverEdit: { category: 15 },
  allocationEdit: { category: 16 },
  projectSetting: { category: 17 },
  jobBooking: { category: 18 },
  addOtherPayment: { category: 19, addedFirst: true },
  pendingPayPay: { category: 21, addedFirst: true },
  materialsListAdd: { category: 22 },
} satisfies Record<string, ChainSettings>

export type ChainEditor = keyof typeof editorChains

export const chainSettings = (editor: ChainEditor): ChainSettings => editorChains[editor]
