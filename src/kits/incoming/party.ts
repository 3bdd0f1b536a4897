import { pickPartyOrEmployee } from '@/components/pick/pick'
import { pickPartner } from '@/masterdata/pick'
import { openSheet } from '@/shell/covers'
import { lazy } from '@/shell/lazy'
import type { InvoiceApplyOption } from './records'

const PartySheet = lazy(() => import('./PartySheet.vue'))

export interface ChosenParty {
  kind?: number
  id: number | string
  name: string
}

export interface Question {
  title: string
  /** The answers, whose values are 1 to 3. With the last one the user names a party. */
  options: [string, string, string]
  first: string
  /** What the user calls that party. */
  label: string
  pick: () => Promise<ChosenParty | undefined>
  /** Does what the question is about. Until this has answered with something, the choice stays as it is. */
  save?: (choice: Choice) => Promise<unknown>
}

export interface Choice {
  option: string
  party?: ChosenParty
}

const ask = (question: Question) => openSheet(PartySheet, question)

const nobody: InvoiceApplyOption = {
  payeeType: '0', skrType: '0', skrId: '0', relatedCompanyHandle: 0, relatedCompanyId: 0,
}

/** What becomes of the seller of an invoice. */
export async function askSeller(oneOff = false): Promise<InvoiceApplyOption | undefined> {
  const choice = await ask({
    title: '生成的发票“销售方”选择：',
    options: ['发票中销售方（自动创建同名往来单位，已有不再创建）', '一次性单位', '请选择：'],
    first: oneOff ? '2' : '1',
    label: '销售方',
    async pick() {
      const partner = await pickPartner({ kind: 'supplier' })
      return partner && { id: partner.relatedId, name: partner.relatedName }
    },
  })
  return choice && { ...nobody, relatedCompanyHandle: choice.option, relatedCompanyId: choice.party?.id ?? 0 }
}

/** Who is paid for the records that invoices become. */
export const askPayee = (save: (option: InvoiceApplyOption) => Promise<unknown>) =>
  ask({
    title: '生成的支出记录“收款人”选择：',
    options: ['操作人', '销售方', '请选择：'],
    first: '1',
    label: '收款人',
    pick: () => pickPartyOrEmployee(),
    save: ({ option, party: { kind = '0', id = '0' } = {} as Partial<ChosenParty> }) =>
      save({ ...nobody, payeeType: option, skrType: kind, skrId: id }),
  })
