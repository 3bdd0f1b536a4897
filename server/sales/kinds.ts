import { purchaseRow, saleRow, type KindRow } from '../../src/kits/contract/kindTable'
import { CHANGED, PURCHASES, RENEWED, SALES, SIGNED, type LineType, type OmDocType } from '../../src/kits/contract/records'
import type { Kind, Right } from '../core'

/** What is special about sales and about purchases, wherever the server treats contracts alike. */
export interface ContractKind extends KindRow {
  /** How the ledger calls what was agreed, and what was settled of it. */
  signed: Kind
  settled: Kind
  /** The field of its form that holds the project. */
  project: string
  /** The right to see its amounts in lists. */
  money: Right
  /** How its lines come about. */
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

/** The kind that a request names; sales where it names none. */
export const askedKind = (docType: unknown) => contractKinds[Number(docType) === PURCHASES ? PURCHASES : SALES]
