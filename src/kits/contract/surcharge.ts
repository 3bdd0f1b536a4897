/*
 * Opens the spending line editor for a contract's project and sends the result as a pending record
 * tied to that contract. The flag for a lost answer lives outside the save callback, so it carries
 * over from one attempt to the next while the form is open.
 */
import { confirmResend, sendDocument } from '@/components/document/send'
import { EMPLOYEE } from '@/components/pick/records'
import { alert, toast } from '@/shell/notice'
import { useSession } from '@/shell/session'
import { editLine } from '../spending/lines'
import { PENDING } from '../spending/records'
import type { SellsOrder } from './records'

/** Adds a spending record to a contract. The form stays open until the record is saved. */
export function addSurcharge({ sellsOrderId, projectId, projectName }: SellsOrder) {
  const { userId, currentUser: { deptId, deptName } } = useSession()
  let answerLost = false
  return editLine({ projectId, projectName, deptId, deptName }, {
    payee: { id: userId, kind: EMPLOYEE },
    projectFixed: true,
    async save({ amount, expensesType, expensesDate, serviceId, jxfp, recordId, fjList, content, skrId, skrType, ...line }) {
      // The server may already have stored the record, so a second request could duplicate it.
      // Declining sends nothing.
      if (answerLost && !(await confirmResend())) return false
      // The department comes from the edited line, but the project from the contract.
      const saved = await sendDocument('/api/es/addExpenditureRecord', {
        amount, expensesType, expensesDate, deptId: line.deptId, projectId, serviceId, jxfp, recordId, fjList, content, skrId,
        skrType, userId, sellsOrderId, status: PENDING,
      }, undefined, (text) => {
        answerLost = true
        return alert(text)
      })
      if (saved) toast('保存成功')
      return !!saved
    },
  })
}
