/*
 * Answers requests for a user's own payslips and stores the opinions that users send. The payslip
 * handlers compare the stored userId with the user of the call, so a billId in the body cannot
 * open a colleague's slip. Payslips come only from the demo data at the end, which creates 13 for
 * each employee.
 */
import dayjs from 'dayjs'
import { attachments, demoData, employees, many, post, refuse, reply, sum, table, textOf, vary, type Attachment } from '../core'

interface Payslip {
  billId: number
  userId: number
  /** YYYY-MM */
  month: string
  lines: { fieldName: string; amount: number }[]
}

const payslips = table<Payslip, 'billId'>('billId')

/**
 * Deductions are stored as negative amounts, so the plain sum is what remains after them.
 */
const asSlip = ({ lines }: Payslip) => ({ trueSalary: sum(lines, ({ amount }) => amount), templateDetailVOList: lines })

post('/api/sysSalaryDetail/getSalary', ({ company, user, body }) => {
  // Turns 2024年08月 into 2024-08, the form in which months are stored. A missing period becomes an
  // empty text, which equals no stored month, so the answer is an empty list.
  const month = String(body.period ?? '').replace('年', '-').replace('月', '')
  return payslips.of(company).filter((one) => one.userId === user.id && one.month === month).map(asSlip)
})

post('/api/sysSalary/getUserIdAndMonth', ({ company, user, body }) => {
  const slip = payslips.find(company, body.billId)
  // An unknown billId leaves slip undefined, which fails this comparison too, so both cases get
  // the same refusal.
  if (slip?.userId !== user.id) refuse('工资条不存在')
  return { billId: slip.billId, dingId: body.dingId, grantMonth: slip.month, orgId: company.orgId, userId: user.id }
})

// Ignores user ids and keys of the request: users can only see their own payslips.
post('/api/sysSalaryDetail/getUnSignSalary', ({ company, user, body }) =>
  payslips.of(company).filter((one) => one.userId === user.id && one.month === body.grantMonth).map(asSlip),
)

interface Opinion {
  opinionId: number
  userId: number
  content: string
  phone: string
  fjList: Attachment[]
}

const opinions = table<Opinion, 'opinionId'>('opinionId')

post('/api/sys/opinion', ({ company, user, body }) => {
  const content = textOf(body.content)
  if (!content) refuse('请输入意见')
  opinions.add(company, {
    userId: user.id, content, phone: String(body.phone ?? ''), fjList: attachments(company, body.fjList),
  })
  return reply('提交成功')
})

demoData((company) => {
  for (const { id } of employees(company)) {
    const base = vary(id, 60, 180) * 100
    many(13, (ago) => {
      // A base of 8000 gives -840 here, -960 for the fund and -96 as tax. The tax is rounded to
      // two decimals, these two to whole numbers.
      const insured = -Math.round(base * 0.105)
      const fund = -Math.round(base * 0.12)
      payslips.add(company, {
        userId: id,
        month: dayjs().subtract(ago, 'month').format('YYYY-MM'),
        lines: [
          { fieldName: '基本工资', amount: base },
          { fieldName: '岗位津贴', amount: 800 },
          { fieldName: '绩效奖金', amount: vary(id + ago, 5, 40) * 100 },
          { fieldName: '餐补', amount: 440 },
          { fieldName: '社会保险', amount: insured },
          { fieldName: '住房公积金', amount: fund },
          { fieldName: '个人所得税', amount: -Math.round(base * 0.012 * 100) / 100 },
        ],
      })
    })
  }
})
