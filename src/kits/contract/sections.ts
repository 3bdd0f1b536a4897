import type { Row, Rows } from '@/components/document/rows'
import { dateFormat, ratioFormat } from '@/shell/format'
import type { Envelope } from '@/shell/http'
import { invoicesOf } from './api'
import { invoiceKind, type InvoiceRow, type SettlementCondition, type SpendingRow } from './records'

interface Card {
  title?: string
  rows: Rows
}

/** A section of the contract detail: the related documents of one kind, each shown as a card. */
interface ContractSection<Document extends object = object> {
  key: string
  title: string
  /** Documents that were loaded with the contract. */
  rows?: Document[]
  /** Loads the documents when the section is opened. */
  load?: () => Promise<Envelope<Document[] | { list: Document[] } | null>>
  card(document: Document): Card
  /** A card with the totals, shown last. */
  sum?(documents: Document[]): Card
}

/** `false` is skipped, for sections that depend on a condition. */
export type ContractSections = readonly (ContractSection | false)[]

/** Lets TypeScript infer the document type of each section in a list. */
export const section = <Document extends object>(one: ContractSection<Document>): ContractSection => one

type Money = (amount: unknown) => string

export const withSpecification = ({ serviceName, specification }: { serviceName: string; specification?: string }) =>
  `${serviceName}(${specification || '无规格'})`

/** The payment plan with settled and open amounts. `bills` returns the row with the documents that settled a term. */
export const planSection = <Term extends SettlementCondition>(terms: Term[], money: Money, bills: (term: Term) => Row) =>
  section<Term>({
    key: 'settled',
    title: '结算情况',
    rows: terms,
    card: (term) => ({
      title: term.termName,
      rows: [
        ['结算比例', ratioFormat(term.ration)],
        ['应结金额', money(term.amount)],
        ['已结金额', money(term.yjamount)],
        ['未结金额', money(term.wjamount)],
        ['预结日期', dateFormat(term.settlementDate)],
        ['自动结算', Number(term.autoSettlement) ? '是' : '否'],
        bills(term),
      ],
    }),
  })

interface InvoiceSettings {
  /** The screen text for invoices. */
  called: string
  money: Money
  /** The field that is shown as the date of the application. */
  date: 'createTime' | 'invoiceDate'
  progress: (status: unknown) => string
  open?: (invoice: InvoiceRow) => unknown
}

/** The invoice applications of a contract. */
export const invoiceSection = (sellsOrderId: number, { called, money, date, progress, open }: InvoiceSettings) =>
  section<InvoiceRow>({
    key: 'invoiced',
    title: `${called}情况`,
    load: () => invoicesOf(sellsOrderId),
    card: (invoice) => ({
      title: `${called}抬头:${invoice.relatedName ?? ''}`,
      rows: [
        ['申请日期', dateFormat(invoice[date])],
        ['申请人', invoice.claimer],
        ['价税金额', money(invoice.invoiceMoney)],
        ['进展状态', progress(invoice.status)],
        ['发票类型', invoiceKind(invoice.invoiceType)],
        ['结算单状态', progress(invoice.status)],
        ['申请单号', invoice.invoiceNo, open && (() => open(invoice))],
        ['发票号码', invoice.invoiceNumber],
        ['快递公司', invoice.expressCompany],
        ['快递单号', invoice.expressNo],
      ],
    }),
  })

/** A spending record. `number` is the row with its document number, `writer` the label for the employee who recorded it. */
export const spendingCard = (spending: SpendingRow, money: Money, number: Row, writer: string): Card => ({
  title: spending.typeName,
  rows: [
    ['支出金额', money(spending.amount)],
    ['支出日期', dateFormat(spending.expensesDate)],
    number,
    ['状态', spending.zt],
    ['支出类型', spending.typeName],
    ['收款人', spending.reciver],
    [writer, spending.realName],
  ],
})
