import { sendDocument } from '@/components/document/send'
import { dateFormat, DATE_TIME } from '@/shell/format'
import { toast } from '@/shell/notice'
import { openPanel } from '@/shell/panels'
import { useSession } from '@/shell/session'
import type { SellsOrder } from './records'

/** What the form of a spending record hands over. */
interface SpendingForm {
  expensesDate: string
  relatedId?: number
  userId?: number
  skrId?: number
  skrType?: number
  [field: string]: unknown
}

const SENT = ['amount', 'expensesType', 'deptId', 'projectId', 'serviceId', 'jxfp', 'recordId', 'fjList', 'content']

/** Records what was spent on a contract. The form closes once `save` has answered true, and stays as typed until then. */
export function addSurcharge(contract: SellsOrder) {
  const { userId } = useSession()
  async function save(form: SpendingForm) {
    const saved = await sendDocument('/api/es/addExpenditureRecord', {
      ...Object.fromEntries(SENT.map((field) => [field, form[field]])),
      expensesDate: dateFormat(form.expensesDate, DATE_TIME),
      status: 1,
      userId,
      skrId: form.skrId ? form.relatedId || userId : form.userId,
      skrType: form.skrType ?? 1,
      sellsOrderId: contract.sellsOrderId,
    })
    if (saved) toast('保存成功')
    return !!saved
  }
  return openPanel('newpendingEdit', { skrId: userId, skrType: 1, orderInfo: contract, save }, '添加附加费')
}
