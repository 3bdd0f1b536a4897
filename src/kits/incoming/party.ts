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
  /** Labels of the options, whose values are '1' to '3'. With the last one the user chooses a party. */
  options: [string, string, string]
  /** Value of the option that is selected at the start. */
  first: string
  /** Label of the field for the chosen party. */
  label: string
  pick: () => Promise<ChosenParty | undefined>
  /** Sends the choice. If it returns nothing, the sheet stays open and the user can try again. */
  save?: (choice: Choice) => Promise<unknown>
}

export interface Choice {
  option: string
  party?: ChosenParty
}

const ask = (question: Question) => openSheet(PartySheet, question)

const blankOption: InvoiceApplyOption = {
  payeeType: '0', skrType: '0', skrId: '0', relatedCompanyHandle: 0, relatedCompanyId: 0,
}

/** Asks how the seller of a pool invoice is stored. `oneOff` preselects 一次性单位. */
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
  return choice && { ...blankOption, relatedCompanyHandle: choice.option, relatedCompanyId: choice.party?.id ?? 0 }
}

/** Asks who is paid for the spending records that are created from invoices; `save` creates them. */
export const askPayee = (save: (option: InvoiceApplyOption) => Promise<unknown>) =>
  ask({
    title: '生成的支出记录“收款人”选择：',
    options: ['操作人', '销售方', '请选择：'],
    first: '1',
    label: '收款人',
    pick: () => pickPartyOrEmployee(),
    save: ({ option, party: { kind = '0', id = '0' } = {} as Partial<ChosenParty> }) =>
      save({ ...blankOption, payeeType: option, skrType: kind, skrId: id }),
  })
