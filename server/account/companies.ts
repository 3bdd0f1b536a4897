/*
 * Creates companies and their members, for registration and subsidiaries as well as for the demo
 * data. `foundCompany` sets up roles, options and departments, after which `join` can link a
 * person to a role and department of that company. A person exists once and may have memberships
 * in several companies. `resetData` builds the demo world from the tables in `demoPeople` and
 * keeps a snapshot of it for the rest of the day.
 */
import type { CustomOption } from '../../src/account/records'
import { at, daysAgo, now, period, today } from '../core/clock'
import { readUntil } from '../core/messages'
import { ACTIVE, companies, departments, memberships, people, roles, type Company, type Person } from '../core/people'
import { hashed } from '../core/sessions'
import { origin } from '../core/settings'
import { emptyStore, fillBasics, fillDemo, newId, snapshot } from '../core/store'
import { onRollback } from '../core/undo'
import { demoCompanies, demoNewcomer, demoSignIns, importableStaff, type DemoCompany } from './demoPeople'

const roleNames = {
  cjgly: '系统管理员',
  cwry: '财务人员',
  xsry: '销售人员',
  cgry: '采购人员',
  kgry: '库管人员',
  cnry: '出纳人员',
  ptry: '普通员工',
}

const optionTexts: [type: number, name: string, description: string][] = [
  [1, '收款认领显示往来单位', '开启后，收款认领列表显示付款方名称。'],
  [2, '合同自动归档', '开启后，合同完成时自动归档。'],
  [4, '应收结算自动交付', '开启后，提交应收结算单时自动生成合同交付。'],
  [5, '合同交付自动确认', '开启后，提报的合同交付无需再次确认。'],
  [6, '审批前可打印', '开启后，应收结算单、报销单和预支申请单在审批完成前即可打印。'],
  [8, '往来单位子账户', '开启后，往来单位可设置多个子公司或订货账户。'],
  [9, '项目必填', '开启后，所有包含项目的表单必须选择项目。'],
  [10, '零税率合同可开票', '开启后，税率为 0% 的销售合同也可申请开票。'],
  [15, '自动创建项目', '开启后，可根据销售合同自动创建项目。'],
  [16, '固定审批流程', '开启后，提交单据时不能再添加审批人和抄送人。'],
  [20, '往来单位审核', '开启后，新建的往来单位待审核，已审核的不能修改。'],
  [100, '库存模块', '开启后，可使用出入库、盘点、调拨和生产加工。'],
]

/**
 * An action of 0 means enabled and 1 disabled, so a company founded without a list of types starts
 * with all options off.
 */
const options = (on: number[]): CustomOption[] =>
  optionTexts.map(([type, name, description]) => ({
    id: newId(), type, action: on.includes(type) ? 0 : 1, name, description,
  }))

const usualDepartments = `
总经办
销售部
采购部
生产部
  加工车间
仓储部
财务部`

/**
 * Blank lines go, such as the one after the opening backtick, but indentation stays, since
 * `addDepartments` derives the level from it.
 */
const lines = (text: string) => text.split('\n').filter((line) => line.trim())

/** Adds departments from a text with one name per line, indented by two spaces per level. */
function addDepartments(company: Company, text: string) {
  // Holds the id of the latest department at each depth. 加工车间 has two leading spaces, so its depth
  // is 1 and its parent is `path[0]`, the id of 生产部. At depth 0, `path[-1]` is undefined and the
  // parent becomes -1. Indentation must grow by one level at a time, or a line would find no
  // parent or a stale one.
  const path: number[] = []
  for (const line of lines(text)) {
    const depth = (line.length - line.trimStart().length) / 2
    const { deptId } = departments.add(company, {
      deptName: line.trim(),
      pid: path[depth - 1] ?? -1,
      status: 0,
      dingtalkId: newId(),
    })
    path[depth] = deptId
  }
}

/** Creates a company with roles, options, departments and the initial data of all business areas. */
export function foundCompany(
  fields: Partial<Company> & Pick<Company, 'orgName'>, on: number[] = [], departmentTree = usualDepartments,
) {
  // The passed fields are spread last and override these defaults, for example the start period,
  // which is otherwise the current month.
  const company: Company = {
    orgId: newId(),
    orgAbbrName: fields.orgName.slice(0, 6),
    pid: -1,
    corpId: '',
    status: 0,
    startPeriod: period(),
    business: '',
    taxCode: '',
    bankName: '',
    bankAccount: '',
    contact: '',
    phone: '',
    address: '',
    createTime: now(),
    options: options(on),
    ...fields,
  }
  companies.push(company)
  // Removes the last company, so it relies on this one still being at the end when the undo runs.
  onRollback(() => companies.pop())
  // Roles and departments must exist before anyone joins: `join` looks the role up by code and
  // falls back to the first department.
  for (const [code, name] of Object.entries(roleNames)) roles.add(company, { code, name })
  fillBasics(company)
  addDepartments(company, departmentTree)
  return company
}

/**
 * Does not check whether the number is taken. `importStaff` and `foundDemoCompany` search for it
 * before they call this.
 */
export function addPerson(fields: Partial<Person> & Pick<Person, 'mobile'>) {
  const one: Person = {
    id: newId(), realName: '', email: '', imgUrl: '', openingBank: '', bankAccount: '', matterChoose: '', ...fields,
  }
  people.push(one)
  return one
}

/** Adds a user to a company. The user's first company becomes the selected one. */
export function join(company: Company, who: Person, roleCode: string, deptName?: string) {
  // The code must be one of `roleNames`, otherwise the next use of `role` throws. An unknown or
  // omitted department name leads to the first department.
  const role = roles.of(company).find(({ code }) => code === roleCode)!
  const tree = departments.of(company)
  const { deptId } = tree.find((one) => one.deptName === deptName) ?? tree[0]
  who.orgId ??= company.orgId
  return memberships.add(company, {
    userId: who.id,
    deptId,
    jsList: [{ id: newId(), rid: role.id, startTime: now(), endTime: '' }],
    status: ACTIVE,
    appRoleId: roleCode === 'cjgly' ? '2' : '1',
  })
}

/**
 * Simulates the staff import from the host app (同步员工). Only a newly registered company without other employees gets any;
 * subsidiaries copy employees from their parent company instead.
 */
export function importStaff(company: Company, leaderId: number) {
  // The founder is the one member allowed here. After an import there are more, which makes a
  // repeated call do nothing.
  if (company.pid !== -1 || memberships.of(company).length > 1) return
  const password = hashed(demoSignIns[0].password)
  let number = 13800001000
  for (const line of lines(importableStaff)) {
    const [realName, deptName] = line.split(' ')
    // Skips numbers in use. Each added person takes the current number, so the next line moves on:
    // with all free, the five employees get 13800001000 to 13800001004.
    while (people.some(({ mobile }) => mobile === String(number))) number++
    join(company, addPerson({ mobile: String(number), realName, password }), 'ptry', deptName).leaderId = leaderId
  }
}

function foundDemoCompany({ on, departments: tree, staff, ...fields }: DemoCompany, pid: number, password: string) {
  const company = foundCompany({ ...fields, pid, corpId: pid < 0 ? 'ding8f3c21e6a7' : '' }, on, tree)
  for (const [index, line] of lines(staff).entries()) {
    const [digits, realName, roleCode, deptName] = line.split(' ')
    const mobile = `1380000${digits}`
    // Users 0001 and 0002 are listed in both demo companies. The second time they are found here
    // and get another membership instead of a second account.
    const who = people.find((one) => one.mobile === mobile) ?? addPerson({
      mobile,
      realName,
      password,
      email: `u${digits}@chenhe.example`,
      imgUrl: index % 6 ? '' : `${origin}/portraits/${(index / 6) % 4}.svg`,
      openingBank: '杭州联合银行滨江支行',
      bankAccount: `62309110${digits}7745${digits}`,
      matterChoose: company.business,
    })
    join(company, who, roleCode, deptName)
  }
  // The contact must be the real name of a person added by now, or this lookup throws.
  const leaderId = people.find(({ realName }) => realName === fields.contact)!.id
  for (const one of memberships.of(company).slice(1)) one.leaderId = leaderId
  return company
}

let demoSnapshot: { day: string; restore: () => void } | undefined

/** Resets all data to the demo data. Creates it on the first call of a day, and later restores a snapshot, which is faster. */
export function resetData() {
  // Demo data is dated relative to the current day, so a snapshot from an earlier day is not
  // reused.
  if (demoSnapshot?.day === today()) {
    demoSnapshot.restore()
    return
  }
  emptyStore()
  // Hashing is slow on purpose, so all demo users share one hash.
  const password = hashed(demoSignIns[0].password)
  const founded: Company[] = []
  at(`${new Date().getFullYear() - 1}-01-04 09:00:00`, () => {
    // The first company has no parent (-1). Those after it become its subsidiaries.
    for (const demo of demoCompanies) founded.push(foundDemoCompany(demo, founded[0]?.orgId ?? -1, password))
  })
  const [digits, realName] = demoNewcomer.split(' ')
  // Added without `join`, so this user has no membership and can go through registration.
  addPerson({ mobile: `1380000${digits}`, realName, password })
  fillDemo(founded)
  for (const company of founded) readUntil(company, daysAgo(7))
  // Taken last, so that it contains all the steps above. If one of them throws, no snapshot is
  // stored and the next call starts over.
  demoSnapshot = { day: today(), restore: snapshot() }
}
