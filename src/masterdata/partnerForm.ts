import type { PickerOption } from 'vant'
import { marked } from '@/components/document/mergeRows'
import { useSession } from '@/shell/session'
import type { Region } from '@/shell/widgets/RegionPicker.vue'
import type { Partner, PartnerBank, PartnerContact, PartnerKind, SavedPartner, SubAccount } from './records'

/** What the partner forms edit. */
export interface PartnerForm {
  relatedNo: string
  relatedType?: PartnerKind
  relatedName: string
  region: Region[] | null
  street: string
  phone: string
  nsrsbh: string
  /** The person in charge. */
  person?: { id: number; realName: string }
  /** The data group. */
  did?: number
  relatedBanks: PartnerBank[]
  rcSub: SubAccount[]
  rcContact: PartnerContact[]
  /** The record as it was loaded; a new partner has none. */
  stored?: Partner
}

export const emptyPartner = (given: Partial<PartnerForm> = {}): PartnerForm => ({
  relatedNo: '', relatedName: '', region: null, street: '', phone: '', nsrsbh: '', relatedBanks: [], rcSub: [], rcContact: [],
  ...given,
})

/** A new partner's person in charge is whoever writes it down. */
export function me() {
  const { id, realName = '' } = useSession().currentUser
  return id ? { id, realName } : undefined
}

/** The server reads and writes the mark in two spellings. */
function withBothMarks(bank: PartnerBank): PartnerBank {
  const mark = bank.defaultAccount ?? bank.defalutAccount
  return { ...bank, defaultAccount: mark, defalutAccount: mark }
}

export const formOf = (stored: Partner & { relatedBanks: PartnerBank[] }): PartnerForm => ({
  relatedNo: stored.relatedNo ?? '',
  relatedType: stored.relatedType,
  relatedName: stored.relatedName ?? '',
  region: null,
  street: stored.location ?? '',
  phone: stored.phone ?? '',
  nsrsbh: stored.nsrsbh ?? '',
  person: stored.fzr ? { id: stored.fzr, realName: stored.realName } : undefined,
  did: stored.did,
  relatedBanks: stored.relatedBanks.map(withBothMarks),
  rcSub: stored.rcSub ?? [],
  rcContact: stored.rcContact ?? [],
  stored,
})

/**
 * The street of an address whose region is chosen anew: the former one goes. It is a province, then its city, then its
 * district, as the picker offers them; the first of them may be missing.
 */
export function withoutRegion(address: string, provinces: readonly PickerOption[]) {
  let street = address
  const take = (regions: readonly PickerOption[]) => {
    const region = regions.find(({ text }) => text && street.startsWith(String(text)))
    if (region) street = street.slice(String(region.text).length)
    return region
  }
  const within = (regions: readonly PickerOption[]): PickerOption[] => regions.flatMap(({ children = [] }) => children)
  const province = take(provinces)
  const cities = within(province ? [province] : provinces)
  const city = take(cities)
  take(within(city ? [city] : province ? cities : []))
  return street
}

/** What every partner form sends. */
export const headerOf = ({ relatedType, relatedName, region, street, phone, nsrsbh, person }: PartnerForm) => ({
  relatedType,
  relatedName,
  location: (region ?? []).map(({ name }) => name).join('') + street,
  phone,
  nsrsbh,
  fzr: person?.id,
})

/** The whole record. What the form does not show goes back as it was loaded. */
export function bodyOf(form: PartnerForm) {
  const { stored } = form
  const services = (stored?.rcservice ?? []).filter(({ kfId }) => kfId)
  return {
    ...headerOf(form),
    relatedId: stored?.relatedId ?? null,
    relatedNo: form.relatedNo,
    salesman: form.person?.realName,
    did: form.did,
    bankName: stored?.bankName,
    bankAccount: stored?.bankAccount ?? '',
    subId: '',
    rcSub: form.rcSub,
    rcContact: form.rcContact,
    rcCoco: stored?.rcCoco ?? [],
    rcs: services.length
      ? services.map(({ kfId, content, status = 0 }) => ({ kfId, content, status }))
      : [{ kfId: '', content: '', status: 0 }],
    relatedBanks: form.relatedBanks.map((bank) => ({ ...bank, type: form.relatedType })),
    status: stored && 0,
  }
}

/** The new partner as a document takes it: with its first sub-account. */
export const chosenPartner = ({ relatedId, relatedName, rc, rcSub }: SavedPartner) => ({
  relatedId,
  relatedName: relatedName || 'defaultName',
  rc,
  ...rcSub?.[0],
})

/** A new row like this one, without the ids of its own record and of its partner. */
const copyOf = <Row extends object>(row: Row) =>
  Object.fromEntries(Object.entries(row).filter(([key]) => !/id$/i.test(key))) as Row

/** The next partner starts with the same data group, sub-accounts and addresses. A bank account is its owner's. */
export const nextPartner = ({ did, rcSub, rcContact }: PartnerForm) =>
  emptyPartner({
    did,
    rcSub: rcSub.map(copyOf),
    rcContact: rcContact.map(copyOf),
  })

export const yesOrNo = [{ text: '是', value: 1 }, { text: '否', value: 0 }]
export const yesNo = (yes: unknown) => (yes ? '是' : '否')

/** What keeps a text from being an account number, as a message. */
export const accountFault = (account: string) =>
  /^\d[\d -]{4,38}\d$/.test(account.trim()) ? undefined : '银行账号格式不正确'

/** Rows of which one can be the default. */
export interface Marked {
  defalut?: number
  defaultAccount?: number
  defalutAccount?: number
}

/** Puts an edited row in the place of the former one, or at the end. A new default takes the mark from the others. */
export function putRow<Row extends Marked>(rows: Row[], row: Row, former?: Row): Row[] {
  const isDefault = row.defalut || row.defaultAccount
  const next = rows.map((other) => (other === former ? row : isDefault ? marked(other, 0) : other))
  return former ? next : [...next, row]
}
