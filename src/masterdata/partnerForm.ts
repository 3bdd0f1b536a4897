import type { PickerOption } from 'vant'
import { marked } from '@/components/document/mergeRows'
import { useSession } from '@/shell/session'
import type { Region } from '@/shell/widgets/RegionPicker.vue'
import type { Partner, PartnerBank, PartnerContact, PartnerKind, SavedPartner, SubAccount } from './records'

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
  /** The loaded record, undefined for a new partner. */
  stored?: Partner
}

export const emptyPartner = (given: Partial<PartnerForm> = {}): PartnerForm => ({
  relatedNo: '', relatedName: '', region: null, street: '', phone: '', nsrsbh: '', relatedBanks: [], rcSub: [], rcContact: [],
  ...given,
})

/** The current user, who is the default person in charge of a new partner. */
export function me() {
  const { id, realName = '' } = useSession().currentUser
  return id ? { id, realName } : undefined
}

/** Sets the default mark in both spellings: the server reads one of them and writes the other. */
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
 * Removes the region from the start of an address, since the user has chosen another one. A region is a province, city and
 * district as in the region picker. The province or the city may be missing.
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

/** Fields that all partner forms send. */
export function headerOf({ relatedType, relatedName, region, street, phone, nsrsbh, person }: PartnerForm) {
  const place = (region ?? []).map(({ name }) => name).join('')
  // After a lost answer, the merged address already starts with the region.
  const location = street.startsWith(place) ? street : place + street
  return { relatedType, relatedName, location, phone, nsrsbh, fzr: person?.id }
}

/** The complete record. Fields that the form does not show are sent back unchanged. */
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

/** Converts a saved partner to the choice of a picker, with its first sub-account. */
export const chosenPartner = ({ relatedId, relatedName, rc, rcSub }: SavedPartner) => ({
  relatedId,
  relatedName: relatedName || 'defaultName',
  rc,
  ...rcSub?.[0],
})

/** Copies a row without any ids, so that the server creates a new one. */
const copyOf = <Row extends object>(row: Row) =>
  Object.fromEntries(Object.entries(row).filter(([key]) => !/id$/i.test(key))) as Row

/** Form for the next partner, with the same data group, sub-accounts and addresses. Bank accounts belong to one partner only. */
export const nextPartner = ({ did, rcSub, rcContact }: PartnerForm) =>
  emptyPartner({
    did,
    rcSub: rcSub.map(copyOf),
    rcContact: rcContact.map(copyOf),
  })

export const yesOrNo = [{ text: '是', value: 1 }, { text: '否', value: 0 }]
export const yesNo = (yes: unknown) => (yes ? '是' : '否')

/** Returns an error message if the text is not a bank account number. */
export const accountFault = (account: string) =>
  /^\d[\d -]{4,38}\d$/.test(account.trim()) ? undefined : '银行账号格式不正确'

/** Rows of which one can be the default. The server uses several spellings. */
export interface Marked {
  defalut?: number
  defaultAccount?: number
  defalutAccount?: number
}

/** Replaces the previous version of a row, or appends a new row. If the row is the default, resets the default of all others. */
export function putRow<Row extends Marked>(rows: Row[], row: Row, previous?: Row): Row[] {
  const isDefault = row.defalut || row.defaultAccount
  const next = rows.map((other) => (other === previous ? row : isDefault ? marked(other, 0) : other))
  return previous ? next : [...next, row]
}
