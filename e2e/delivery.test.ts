/*
 * Plays a delivery through the roles of seller, approver, warehouse keeper and boss, and compares
 * the figures before and after. The helpers each do one step for one role, and the order is fixed:
 * the seller submits, the approver agrees, then the keeper decides. The sessions stay open for the
 * whole test, so each helper first opens the list it needs. The second test is separate, and
 * concerns the form while it loads.
 */
import { expect, numberIn, onHome, test, type User } from './app'

const CUSTOMER = '两江'

/** Taps a button on the newest card of this customer. */
async function press(user: User, list: string, button: string) {
  await user.open(list)
  await user.press(CUSTOMER, button)
}

async function submit({ tap, see }: User) {
  await tap('提交')
  await see('提交成功！')
}

async function agree(user: User) {
  await user.open('/deliver')
  await user.agree(CUSTOMER)
}

/** Confirms or rejects the delivery as the warehouse keeper. */
async function decide(user: User, button: '确认' | '驳回', success: string, reason = '') {
  await press(user, '/deliver', button)
  await user.type('请输入意见', reason)
  await user.tap('确定')
  await user.see(success)
}

/** Changes the quantity of the only line, once the form has loaded. */
async function setQuantity({ fill, see, tap }: User, label: string, quantity: string) {
  await see(label)
  await tap(/^机器人示教器（/)
  await fill(label, quantity)
  await tap('保存')
}

test('a contract is delivered in two parts, one piece is returned, and stock, contract and Home agree', async ({ openApp }) => {
  const seller = await openApp({ as: 'sales', at: '/mine' })
  const approver = await openApp({ as: 'approver', at: '/mine' })
  const keeper = await openApp({ as: 'stock', at: '/mine' })
  const boss = await openApp({ as: 'boss' })

  const earned = async () => (await onHome(boss, '本月交付金额(元)'))[0]
  async function inStock() {
    await keeper.visit('/check')
    await keeper.type('名称，编号', '机器人示教器')
    // Waits until the search has narrowed the list to one card, so that the number is not read
    // from an unfiltered list.
    await expect(keeper.page.locator('.doc-card')).toHaveCount(1)
    return numberIn(keeper.card('机器人示教器'), /库存现有量\s*([\d.]+)/)
  }
  // Taken before the first delivery, because the final checks compare differences and not absolute
  // figures.
  const before = { earned: await earned(), stock: await inStock() }

  // The goods are in two warehouses: the default one of the form, and another one.
  await press(seller, '/unDeliver', '交付')
  // Ten pieces cost 56,000, so one costs 5,600.
  await setQuantity(seller, '应交付量', '10')
  await seller.see('产品服务的实交付小于应交付')
  await seller.see('56,000.00')
  await submit(seller)
  await agree(approver)
  await decide(keeper, '确认', '交付确认成功！')

  // Three pieces are left. The second delivery is rejected and corrected.
  await press(seller, '/unDeliver', '交付')
  // Three pieces at 5,600 each.
  await seller.see('16,800.00')
  await seller.tap('仓库')
  await seller.tap('成品仓')
  await seller.tap('确定')
  await submit(seller)
  await agree(approver)
  await decide(keeper, '驳回', '驳回成功！', '客户只收两台')
  await press(seller, '/deliver', '修改')
  // The keeper's reason must reach the seller in the form for the correction.
  await expect(seller.page.getByLabel('审批信息').last()).toHaveValue('客户只收两台')
  await setQuantity(seller, '应交付量', '2')
  await submit(seller)
  await agree(approver)
  await decide(keeper, '确认', '交付确认成功！')

  await seller.visit('/rejected')
  await press(seller, '/rejected', '退货')
  await setQuantity(seller, '待逆交付量', '1')
  await submit(seller)
  await agree(approver)
  await decide(keeper, '确认', '交付确认成功！')

  // Ten and two pieces went out and one came back: 10 + 2 - 1 = 11.
  expect(await inStock()).toBe(before.stock - 11)
  // Eleven pieces at 5,600 are 61,600. Home shows the figure in units of ten thousand, hence 6.16.
  expect(await earned()).toBeCloseTo(before.earned + 6.16, 2)
  await press(seller, '/unDeliver', '交付')
  // Of the 13 pieces 11 are delivered, so two are open again: 2 × 5,600.
  await seller.see('11,200.00')
})

test('lines of the previous contract cannot be edited while those of the new one are loading', async ({ openApp }) => {
  const { page, hold, see, tap } = await openApp({ as: 'sales', at: '/deliverEdit/-1' })
  const choose = async (project: string) => {
    await tap('销售合同')
    await page.locator('.pick-row', { hasText: project }).first().click()
    // The picker must have closed, or the next click could still hit one of its rows.
    await expect(page.locator('.pick-row')).toHaveCount(0)
  }
  const previousLine = page.getByText(/^皮带输送线（/)
  await choose('南通装配线升级项目')
  await previousLine.waitFor()
  const answer = await hold('/api/rs/getDeliverSellsOrderDetails')
  await choose('常州能耗监测项目')
  // `force` skips the checks that would otherwise wait until the line can be clicked, so the click
  // really happens while the answer is held back.
  await previousLine.click({ force: true })
  answer()
  await see('输送带接头套件')
  await expect(previousLine).toHaveCount(0)
})
