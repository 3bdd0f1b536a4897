import { purchaseRow, saleRow, type KindRow } from '../../src/kits/contract/kindTable'
import { CHANGED, PURCHASES, RENEWED, SALES, SIGNED, type LineType, type OmDocType } from '../../src/kits/contract/records'
import type { Kind, Right } from '../core'

/** The differences between sales and purchase contracts, for code that handles both. */
export interface ContractKind extends KindRow {
  /** Kinds of the ledger entries for the signed and the settled amount. */
  signed: Kind
  settled: Kind
  /** Name of the project field in the contract form. */
  project: string
  /** Permission to see amounts in lists. */
  money: Right
  lineTypes: Record<LineType, string>
}

export const contractKinds: Record<OmDocType, ContractKind> = {
  [SALES]: {
    ...saleRow, signed: 'saleSigned', settled: 'receivable', project: 'project_id_sales', money: 'data:sale:totalmoney:view',
    lineTypes: { [SIGNED]: '新签', [RENEWED]: '续费', [CHANGED]: '变更' },
  },
  [PURCHASES]: {
    ...purchaseRow, signed: 'purchaseSigned', settled: 'payable', project: 'project_id', money: 'data:purchase:money:menu',
    lineTypes: { [SIGNED]: '新签', [RENEWED]: '续购', [CHANGED]: '变更' },
  },
}

/** The settings for a document type; defaults to sales. */
export const contractKindOf = (docType: unknown) => contractKinds[Number(docType) === PURCHASES ? PURCHASES : SALES]
