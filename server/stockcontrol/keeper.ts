import { CONFIRMED, REJECTED } from '../../src/stock/records'
import type { Company } from '../core'
import { approvals, heading, NOTE, notifyAbout, record, setStatus, trails, type AnyRow } from '../core/approval/documents'
import type { Table } from '../core/store'
import { cancelStockDocumentsOf, onStockDocument, stockDocumentsOf } from '../goods'

const reasonOf = (documentId: number) => trails.get(documentId)?.slice(-1)[0]?.opinion ?? ''

/**
 * Sets documents of a table to the status `done` once the warehouse keeper has confirmed all their stock documents. If the keeper
 * rejects one of these, all are cancelled and the document returns to its creator, as after a rejection by an approver.
 */
export function completeAfterConfirmation<Row extends object>(rows: Table<Row>, done: number) {
  const of = (company: Company, id: unknown) => rows.find(company, id) && (rows.get(company, id) as AnyRow)
  onStockDocument((who, { id, referId, status }) => {
    const { company, user } = who
    const row = of(company, referId)
    const approval = approvals.get(Number(referId))
    if (!row || !approval) return
    const { kind, docId } = approval
    if (status === REJECTED) {
      const reason = reasonOf(id)
      cancelStockDocumentsOf(who, docId)
      setStatus(kind, row, kind.status.rejected)
      record(docId, user, NOTE, '仓库驳回', { opinion: reason })
      notifyAbout(approval, [Number(row[kind.creator])], `${heading(approval)}被仓库驳回`, reason)
    } else if (stockDocumentsOf(company, docId).every((one) => one.status === CONFIRMED)) {
      setStatus(kind, row, done)
    }
  })
}
