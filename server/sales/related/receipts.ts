/*
 * Keeps the receipts and refunds of sales contracts together with employee advances, and serves
 * them to the contract pages. `receive` stores a receipt and books it through `bookReceipt`;
 * cancelling books the opposite amount through the same function and removes the row. The sign of
 * `receivAmount` tells a receipt from a refund everywhere, and what is still open is calculated
 * from the write-offs stored in the receipt.
 */
import {
  book, cents, movesMoney, nameOf, nextNumber, now, post, table, type Attachment, type Company,
} from '../../core'
import { bankAccounts } from '../../funds'
import { partners } from '../../masterdata'
import { projects } from '../../projects'
import { contracts, type Contract } from '../records'

const CONFIRMED = 1

/** Money from a customer or, with a negative amount, back to one. */
interface Receipt {
  receivId: number
  orderNo: string
  sellsOrderId: number
  relatedId: number
  receivTime: string
  receivAmount: number
  referNo: string
  status: number
  skType: number
  userId: number
  note: string
  fjList: Attachment[]
  /** The settlements that it pays. */
  writeoffs: { receivableNo: string; termName: string; amount: number }[]
}

const receipts = table<Receipt>('receivId')

/**
 * Shared by `receive` and `cancel`, so that both entries carry the same partner, contract and
 * document and cancel each other out. Employee and project come from the contract as it is now, so
 * the contract must still exist when a receipt is cancelled.
 */
function bookReceipt(company: Company, { receivId, sellsOrderId, relatedId }: Receipt, amount: number) {
  const { suserId, projectId } = contracts.get(company, sellsOrderId)
  book(company, {
    kind: 'received', amount, partnerId: relatedId, employeeId: suserId, projectId, contractId: sellsOrderId,
    documentId: receivId,
  })
}

movesMoney({
  kind: 'receipt',
  find(company, id) {
    // An unknown id gives undefined instead of a refusal, because `row &&` stops there.
    const row = receipts.find(company, id)
    return row && {
      documentNo: row.orderNo, category: row.receivAmount < 0 ? '销售退款' : '销售回款', partyType: 2, partyId: row.relatedId,
      partyName: partners.find(company, row.relatedId)?.relatedName ?? '', referNo: row.referNo, note: row.note,
    }
  },
  cancel({ company }, id) {
    const row = receipts.get(company, id)
    // A receipt of 500 gets an entry of -500, and a refund of -200 gets one of 200, so the
    // document adds up to 0 in the ledger. The row is removed only after that.
    bookReceipt(company, row, -row.receivAmount)
    receipts.remove(company, row)
  },
})

interface Advance {
  loanId: number
  loanNo: string
  sellsOrderId: number
  userId: number
  amount: number
  /** What has not been written off. */
  open: number
  subject: string
  createTime: string
}

const advances = table<Advance>('loanId')

export function receive(
  company: Company,
  { sellsOrderId, relatedId, suserId }: Contract,
  receivAmount: number,
  writeoffs: Receipt['writeoffs'] = [],
) {
  // The row comes first, since the ledger entry needs its `receivId` as the document. Refunds are
  // numbered with another prefix than receipts; an amount of 0 counts as a receipt.
  const receipt = receipts.add(company, {
    orderNo: nextNumber(company, receivAmount < 0 ? 'FKD' : 'SKD'), sellsOrderId, relatedId, receivTime: now(), receivAmount,
    referNo: `${now().replace(/\D/g, '').slice(0, 12)}`, status: CONFIRMED, skType: 1, userId: suserId, note: '', fjList: [],
    writeoffs,
  })
  bookReceipt(company, receipt, receivAmount)
}

export const advance = (company: Company, { sellsOrderId, suserId }: Contract, amount: number, subject: string) =>
  advances.add(company, {
    loanNo: nextNumber(company, 'YZSQ'), sellsOrderId, userId: suserId, amount, open: amount, subject, createTime: now(),
  })

/**
 * Ids in a request can be text, so they are converted before the strict comparison. An id that is
 * not a number matches no row.
 */
const ofContract = <Row extends { sellsOrderId: number }>(rows: Row[], id: unknown) =>
  rows.filter(({ sellsOrderId }) => sellsOrderId === Number(id))

/**
 * What is left of a receipt: 1000 with write-offs of 300 and 200 leaves 500. Without write-offs it
 * is the full amount.
 */
const open = ({ receivAmount, writeoffs }: Receipt) =>
  cents(writeoffs.reduce((left, { amount }) => left - amount, receivAmount))

post('/api/fs/omsk', ({ company, body }) => {
  const rows = ofContract(receipts.of(company), body.sellsOrderId).map(({ relatedId, ...row }) => ({
    ...row, relatedName: partners.find(company, relatedId)?.relatedName,
  }))
  // Refunds are stored as negative amounts but listed as positive payments: -200 becomes a
  // `subAmount` of 200. An amount of 0 is in neither list.
  return {
    sk: rows.filter(({ receivAmount }) => receivAmount > 0),
    fk: rows.filter(({ receivAmount }) => receivAmount < 0).map(({ relatedName, receivTime, receivAmount, ...row }) => ({
      ...row, reciver: relatedName, paymentDate: receivTime, subAmount: -receivAmount,
    })),
  }
})

post('/api/fs/fsonereceipt', ({ company, body }) => {
  const receipt = receipts.get(company, body.receivId)
  // The receipt is read as if it were there, while contract, partner and account may be missing
  // and then leave their fields empty.
  const contract = contracts.find(company, receipt.sellsOrderId)
  const partner = partners.find(company, receipt.relatedId)
  // The receipt does not store an account, so the first one of the company is shown.
  const account = bankAccounts.of(company)[0]
  return {
    ...receipt,
    relatedName: partner?.relatedName,
    subName: partner?.rcSub.find(({ subId }) => subId === contract?.subId)?.subName ?? '',
    paymentMethod: '银行转账',
    accountName: account?.accountName,
    bankAccount: account?.bankAccount,
    rluserName: nameOf(receipt.userId),
    projectName: projects.find(company, contract?.projectId)?.projectName ?? '',
    notWriteOff: open(receipt),
    list: receipt.writeoffs.map(({ receivableNo, termName, amount }) => ({
      detailName: contract?.sellsOrderAbstract, writeoffAmount: amount, writeoffDate: receipt.receivTime, receivableNo, termName,
    })),
  }
})

const ADVANCE = 1
const RECEIPT = 2

/** The advances for a contract and the money received on it, each with what is not written off. */
post('/api/om/loanreceipt', ({ company, body }) => [
  ...ofContract(advances.of(company), body.sellsOrderId).map((row) => ({
    docCate: '预支申请', docCateType: ADVANCE, docType: '员工借款', docAmount: row.amount, nwoDocAmount: row.open,
    createDate: row.createTime, docNo: row.loanNo, relatedName: nameOf(row.userId), note: row.subject, relatedId: row.loanId,
  })),
  ...ofContract(receipts.of(company), body.sellsOrderId).filter(({ receivAmount }) => receivAmount > 0).map((row) => ({
    docCate: '收款', docCateType: RECEIPT, docType: '销售回款', docAmount: row.receivAmount, nwoDocAmount: open(row),
    createDate: row.receivTime, docNo: row.orderNo, relatedName: partners.find(company, row.relatedId)?.relatedName,
    note: row.note, receivId: row.receivId,
  })),
])
