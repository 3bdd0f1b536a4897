/*
 * Keeps the partners of each company and serves the routes that list, pick, save, review and
 * delete them. Sub-accounts and contacts are part of the partner, while bank accounts have their
 * own table, linked by `relatedId`. Adding and editing both go through `savePartner`, which checks
 * the fields, writes the partner and then its bank accounts, which need the partner's id. While
 * the review option is on, a reviewed partner must be set back before it can be edited or deleted.
 */
import { PARTNER } from '../../src/components/pick/records'
import type { Partner, PartnerBank, PartnerContact, PartnerKind, SubAccount } from '../../src/masterdata/records'
import {
  BANK_VALID, CUSTOMER, partnerKinds, REVIEWED, SUB_VALID, SUPPLIER, TO_REVIEW, type ReviewStatus,
} from '../../src/masterdata/records'
import { MAY_SET_ROLES, setPerson } from '../account'
import {
  approvable, attachments, deletable, employee, matches, nameOf, newId, nextNumber, now, optionOn, page, post, refuse,
  refuseIfUsed, sameId, search, table, textOf, type Attachment, type Body, type Call, type Company, type Who,
} from '../core'

/**
 * `realName` is not stored, because `whole` looks it up from `fzr` for each response. A stored
 * copy could differ from the employee's present name.
 */
type StoredPartner = Omit<Partner, 'realName' | 'fjList'> & {
  fjList: Attachment[]
  creator: number
  createTime: string
}

export const partners = table<StoredPartner, 'relatedId'>('relatedId')
export const partnerBanks = table<PartnerBank & { relatedBankId: number; relatedId: number }, 'relatedBankId'>('relatedBankId')
export const dataGroups = table<{ id: number; name: string; type: number }, 'id'>('id')

/** Partners are reviewed without an approval flow, so this only records their history. */
const trail = approvable('partner', partners, {
  number: 'relatedNo', title: 'relatedName', creator: 'creator', created: 'createTime', statusField: 'checkStatus',
  status: { waiting: TO_REVIEW, approved: REVIEWED, rejected: TO_REVIEW },
})

const REVIEW = 20

/**
 * Without the review option the status locks nothing. This matters because partners added in that
 * case start as reviewed and must stay editable.
 */
const isReviewed = (company: Company, partner: StoredPartner) => optionOn(company, REVIEW) && partner.checkStatus === REVIEWED
/**
 * Missing and unreadable values become 0, since NaN is falsy; any other number except 0 becomes 1.
 */
const toFlag = (value: unknown) => (Number(value) ? 1 : 0)
const banksOf = (company: Company, relatedId: unknown) =>
  partnerBanks.of(company).filter((bank) => sameId(relatedId, bank.relatedId))

/**
 * An id is kept only if this partner already has it; otherwise the row gets a new one. Ids must
 * survive an edit because `subName` finds the sub-account by its id.
 */
const subAccounts = (rows: Partial<SubAccount>[], former: SubAccount[] = []): SubAccount[] =>
  rows.map((row) => ({
    subId: former.find(({ subId }) => sameId(row.subId, subId))?.subId ?? newId(),
    subName: textOf(row.subName) || '缺省',
    subText: textOf(row.subText),
    defalut: toFlag(row.defalut),
    status: toFlag(row.status),
  }))

const contacts = (rows: Partial<PartnerContact>[]): PartnerContact[] =>
  rows.map((row) => ({
    contactName: textOf(row.contactName), phone: textOf(row.phone), contactAddress: textOf(row.contactAddress),
    postcode: textOf(row.postcode), email: textOf(row.email), defalut: toFlag(row.defalut),
  }))

/**
 * Checks the request before `savePartner` writes anything. When editing, `partner` itself is
 * skipped in the comparison, so it can keep its name and number. An empty number is allowed here
 * because `savePartner` fills it in.
 */
function checked(company: Company, body: Body, partner?: StoredPartner) {
  const fields = {
    relatedName: textOf(body.relatedName),
    relatedNo: textOf(body.relatedNo),
    relatedType: Number(body.relatedType) as PartnerKind,
  }
  if (!fields.relatedName) refuse('请填写往来单位名称')
  if (!partnerKinds[fields.relatedType]) refuse('请选择往来单位类型')
  for (const other of partners.of(company)) {
    if (other === partner) continue
    if (other.relatedName === fields.relatedName) refuse(`往来单位“${fields.relatedName}”已存在`)
    if (fields.relatedNo && other.relatedNo === fields.relatedNo) refuse(`编号 ${fields.relatedNo} 已被使用`)
  }
  // Drops the rows that have neither a bank name nor an account, such as blank rows of a form.
  const banks: Partial<PartnerBank>[] = (body.relatedBanks ?? []).filter(
    (bank: Partial<PartnerBank>) => bank.relatedBankName || bank.relatedBankAccount,
  )
  for (const { relatedBankAccount } of banks) {
    // The account may be empty if the bank is named. Otherwise it needs 6 to 40 characters with a
    // digit at both ends, so 6222 0001 passes.
    if (textOf(relatedBankAccount) && !isAccount(relatedBankAccount)) refuse('银行账号格式不正确')
  }
  return { ...fields, banks }
}

/** Digits, which can be grouped by spaces or hyphens. */
const isAccount = (account: unknown) => /^\d[\d -]{4,38}\d$/.test(textOf(account))

/**
 * `rows` is the complete list of accounts: a stored account that is missing from it gets deleted,
 * so callers must not pass only the changed ones.
 */
function saveBanks(company: Company, relatedId: number, rows: Partial<PartnerBank>[]) {
  const former = [...banksOf(company, relatedId)]
  for (const bank of former.filter(({ relatedBankId: id }) => !rows.some((row) => sameId(row.relatedBankId, id)))) {
    // An account in use stops the save here, before the loop below changes or adds any row.
    refuseIfUsed(company, bank, bank.relatedBankId, [], `，银行账号 ${bank.relatedBankAccount} 不能删除，可设为失效`)
    partnerBanks.remove(company, bank)
  }
  for (const row of rows) {
    // The flag is stored under both spellings, and the two must stay equal. The second one is read
    // only if the first is missing or null, so an explicit 0 counts.
    const isDefault = toFlag(row.defaultAccount ?? row.defalutAccount)
    const fields = {
      relatedBankName: textOf(row.relatedBankName), relatedBankAccount: textOf(row.relatedBankAccount),
      defaultAccount: isDefault, defalutAccount: isDefault, status: toFlag(row.status), type: Number(row.type) || PARTNER,
    }
    // Only this partner's accounts are searched. An id that belongs to another partner therefore
    // leads to a new account and leaves the other partner's account unchanged.
    const known = former.find(({ relatedBankId }) => sameId(row.relatedBankId, relatedBankId))
    if (known) Object.assign(known, fields)
    else partnerBanks.add(company, { relatedId, ...fields })
  }
  const usable = banksOf(company, relatedId).filter(({ status }) => status === BANK_VALID)
  // Ensures that a partner with valid accounts has a default among them. If the marked account is
  // disabled and the remaining valid ones are unmarked, the first of those gets the mark.
  if (usable.length && !usable.some(({ defaultAccount }) => defaultAccount)) {
    Object.assign(usable[0], { defaultAccount: 1, defalutAccount: 1 })
  }
}

/**
 * Adds a partner, or changes `partner` if one is given. Permissions and the review lock are not
 * checked here, so the routes must do that before they call it.
 */
export function savePartner(call: Who, body: Body, partner?: StoredPartner) {
  const { company, user } = call
  const { banks, ...fields } = checked(company, body, partner)
  // Drops the rows whose `kfId` is no employee of this company.
  const services = (body.rcs ?? []).filter((row: { kfId?: unknown }) => employee(company, row.kfId))
  // The number comes from the request, then from the stored partner, and only then from the
  // sequence. Without sub-accounts in the request, an edit keeps the stored ones and a new partner
  // gets a default one named 缺省. `rcCoco` has no such fallback: leaving it out of an edit empties
  // it.
  const next = {
    ...fields,
    relatedNo: fields.relatedNo || partner?.relatedNo || nextNumber(company, 'WLDW'),
    location: textOf(body.location),
    phone: textOf(body.phone),
    nsrsbh: textOf(body.nsrsbh),
    bankName: textOf(body.bankName),
    bankAccount: textOf(body.bankAccount),
    fzr: employee(company, body.fzr)?.id,
    did: dataGroups.find(company, body.did)?.id,
    rcSub: subAccounts(body.rcSub ?? partner?.rcSub ?? [{ defalut: 1 }], partner?.rcSub),
    rcContact: contacts(body.rcContact ?? partner?.rcContact ?? []),
    rcCoco: body.rcCoco ?? [],
    // Without people in the request, keep the stored ones. The app sends one empty entry in this case.
    rcservice: services.length
      ? services.map((row: { kfId: number; content?: string }) => ({
          kfId: Number(row.kfId), realName: nameOf(row.kfId), content: textOf(row.content), status: 0,
        }))
      : (partner?.rcservice ?? []),
  }
  let saved = partner
  if (!saved) {
    // With the review option off, a new partner counts as reviewed at once.
    saved = partners.add(company, {
      ...next, checkStatus: optionOn(company, REVIEW) ? TO_REVIEW : REVIEWED, rcUsedList: [],
      fjList: attachments(company, body.fjList), creator: user.id, createTime: now(),
    })
    trail.note(call, saved, '新建')
  } else {
    if (saved.relatedName !== next.relatedName) {
      // A former name was in use since the last renaming, or since creation if there was none. For
      // a partner created in January and renamed in March and May, the second entry runs from
      // March to May.
      const startTime = saved.rcUsedList.at(-1)?.endTime ?? saved.createTime
      saved.rcUsedList.push({ oldName: saved.relatedName, startTime, endTime: now() })
    }
    // Compares the stored sub-accounts with the new ones, so it must run before `Object.assign`
    // replaces them. A sub-account that a record uses cannot be dropped.
    for (const { subId } of saved.rcSub) {
      if (!next.rcSub.some((sub) => sub.subId === subId)) refuseIfUsed(company, saved, subId!)
    }
    Object.assign(saved, next)
    trail.note(call, saved, '修改')
  }
  // Tests the request and not `banks`, which is an empty list in both cases: without
  // `relatedBanks` the accounts stay as they are, while an empty list deletes them.
  if (body.relatedBanks) saveBanks(company, saved.relatedId, banks)
  const { relatedId, relatedName, relatedNo, relatedType, rcSub } = saved
  return { relatedId, relatedName, rc: { relatedId, relatedName, relatedNo, relatedType }, rcSub }
}

/**
 * Setting the status that the partner already has is refused, so the history gets an entry only
 * for a real change.
 */
function review(call: Call, partner: StoredPartner, checkStatus: ReviewStatus) {
  if (partner.checkStatus === checkStatus) refuse(checkStatus === TO_REVIEW ? '该往来单位尚未审核' : '该往来单位已审核')
  partner.checkStatus = checkStatus
  trail.note(call, partner, checkStatus === TO_REVIEW ? '反审核' : '审核')
}

const whole = (partner: StoredPartner): Partner => ({ ...partner, realName: nameOf(partner.fzr) })

/** A row for partner pickers, with the default sub-account and contact for the document. */
function choice(partner: StoredPartner) {
  // The default counts only among valid sub-accounts; if it is disabled, the first valid one takes
  // its place. Contacts have no status, so their first entry is the fallback.
  const valid = partner.rcSub.filter(({ status }) => status === SUB_VALID)
  const sub = valid.find(({ defalut }) => defalut) ?? valid[0]
  const contact = partner.rcContact.find(({ defalut }) => defalut) ?? partner.rcContact[0]
  return {
    ...whole(partner),
    subId: sub?.subId ?? '',
    subName: sub?.subName ?? '',
    contactName: contact?.contactName ?? '',
    contactPhone: contact?.phone ?? '',
    contactAddress: contact?.contactAddress ?? '',
    postcode: contact?.postcode ?? '',
  }
}

post('/api/sys/rc', ['setting:biz:related:view', 'setting:biz:related:menu'], ({ company, body }) => {
  const rows = search(partners.of(company), body.keyword, 'relatedName', 'relatedNo').filter((row) =>
    matches(body.relatedType, row.relatedType) && matches(body.checkStatus, row.checkStatus) && matches(body.fzr, row.fzr))
  return page([...rows].reverse(), body, whole)
})

post('/api/sys/rcbyId', ({ company, body }) => choice(partners.get(company, body.relatedId)))

/** Users who edit spending documents can also add payees. */
const MAY_ADD = ['setting:biz:related:add', 'er:es:add', 'er:loan:add', 'es:other:add', 'bg:bg:add'] as const

post('/api/sys/addrc', MAY_ADD, (call) => savePartner(call, call.body))

post('/api/sys/cgrc', 'setting:biz:related:add', (call) => {
  const partner = partners.get(call.company, call.body.relatedId)
  if (isReviewed(call.company, partner)) refuse('已审核的往来单位不能修改，请先反审核')
  return savePartner(call, call.body, partner)
})

// `toFlag` reduces the requested status to 0 or 1 before `review` compares and stores it.
post('/api/sys/checkSysRelated', 'setting:biz:related:examine', (call) =>
  review(call, partners.get(call.company, call.body.id), toFlag(call.body.checkStatus)),
)

deletable('sys_related_company_all', 'setting:biz:related:add', ({ company }, id) => {
  const partner = partners.get(company, id)
  if (isReviewed(company, partner)) refuse('已审核的往来单位不能删除，请先反审核')
  const banks = [...banksOf(company, id)]
  // Comes before the removals, so a refusal leaves the partner and its accounts complete. The
  // accounts are deleted along with the partner, as their `relatedId` would otherwise lead
  // nowhere.
  refuseIfUsed(company, partner, partner.relatedId, banks)
  for (const bank of banks) partnerBanks.remove(company, bank)
  partners.remove(company, partner)
})

post('/api/public/selectRelated', ({ company, body }) => {
  // `bkgys` excludes suppliers, `bkkh` excludes customers.
  const without = Number(body.bkgys) === 1 ? SUPPLIER : Number(body.bkkh) === 1 ? CUSTOMER : undefined
  // Without either flag `without` is undefined, which equals no type, so all partners stay. If
  // both flags are set, only suppliers are excluded.
  const rows = partners.of(company).filter(({ relatedType }) => relatedType !== without)
  // `choice` must run before the search, because it adds `contactPhone` and `contactName`. Only
  // the contact it picks can therefore be found, not the partner's other contacts.
  const found = search(rows.map(choice), body.keyword, 'relatedName', 'relatedNo', 'phone', 'contactPhone', 'contactName')
  return page([...found].reverse(), body)
})

post('/api/om/omSub', ({ company, body }) => {
  // `filter` returns a new array, so the sorting below does not reorder the stored sub-accounts.
  // An unknown partner gives an empty list.
  const usable = partners.find(company, body.relatedId)?.rcSub.filter((sub) => matches(body.status, sub.status)) ?? []
  return usable.sort((a, b) => b.defalut - a.defalut)
})

post('/api/sysRelatedBank/list', ({ company, body }) => {
  if (Number(body.type) === PARTNER) {
    return banksOf(company, body.relatedId)
      .filter((bank) => matches(body.status, bank.status))
      .sort((a, b) => b.defaultAccount - a.defaultAccount)
  }
  // Employees have no rows in `partnerBanks`. Their one account is built from their own fields and
  // carries the employee's id.
  const who = employee(company, body.relatedId)
  if (!who?.bankAccount) return []
  return [{ id: who.id, openingBank: who.openingBank, bankAccount: who.bankAccount, status: BANK_VALID, defaultAccount: 1 }]
})

// Returns the id under which `partyBank` reports the account: that of the new row for a partner,
// the employee's own id for an employee.
post('/api/sysRelatedBank/add', ({ company, user, body, can }) => {
  const [bankName, account] = [textOf(body.relatedBankName), textOf(body.relatedBankAccount)]
  if (!bankName) refuse('请填写银行开户行')
  if (!isAccount(account)) refuse('银行账号格式不正确')
  if (Number(body.type) === PARTNER) {
    const { relatedId } = partners.get(company, body.relatedId)
    const others = banksOf(company, relatedId)
    if (others.some(({ relatedBankAccount }) => relatedBankAccount === account)) refuse('该账号已存在')
    // The first account of a partner becomes its default; later ones leave the default as it is.
    const isDefault = others.length ? 0 : 1
    return partnerBanks.add(company, {
      relatedId, relatedBankName: bankName, relatedBankAccount: account, status: BANK_VALID, type: PARTNER,
      defaultAccount: isDefault, defalutAccount: isDefault,
    }).relatedBankId
  }
  const who = employee(company, body.relatedId) ?? refuse('员工不存在')
  // This route only fills in a missing account, so it never replaces one that an employee already
  // has.
  if (who.bankAccount) refuse('该员工已有收款账户')
  // Otherwise a colleague could redirect the payments to this employee.
  if (who.id !== user.id && !can(MAY_SET_ROLES)) refuse(`${who.realName}的收款账户只能由本人填写`)
  setPerson(user, who.id, { openingBank: bankName, bankAccount: account })
  return who.id
})

post('/api/sys/getDataGroupList', ({ company, body }) =>
  page(dataGroups.of(company).filter(({ type }) => matches(body.type, type)), body),
)
