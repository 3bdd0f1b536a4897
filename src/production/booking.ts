import { editedFile, editedIn } from '@/components/document/conflicts'
import type { Attachment } from '@/components/files/attachment'
import { BY_PIECE, BY_TIME, hoursBetween, IN_HOUSE, wageFor, type JobBooking, type OrderProcedure } from './records'
import { ONE_DECIMAL } from './ranges'

type Step = Pick<OrderProcedure,
  'pmanId' | 'proceId' | 'proceName' | 'imgUrl' | 'principalType' | 'principalName' | 'deptName' | 'billingType' | 'price'>

/** The form of a job booking: a step of an order, and the work done on it. */
export interface BookingForm {
  step: Step
  orderId?: number
  processId?: number
  /** Id and name of the employee or partner who did the work. */
  principal: number | string
  responsible: string
  quantity: number | string
  startTime: string
  endTime: string
  userTime: number | string
  remark: string
  fjList: Attachment[]
  reporter: string
}

export const editedBooking = editedIn<BookingForm>(
  ['principal', 'quantity', 'startTime', 'endTime', 'userTime', 'remark'], { fjList: editedFile },
)

/** Creates the form from a step of an order, or from a stored booking. */
export function bookingOf(
  line: Partial<Omit<JobBooking, 'status'>> | Partial<OrderProcedure> & { processId?: number },
): BookingForm {
  const booking = line as Partial<JobBooking>
  const stored = !!booking.orderId
  const { principalType = IN_HOUSE, principalName = '', billType, billingType = BY_PIECE } = booking
  // If several persons are responsible, `principal` is a list of ids, and the user chooses who did the work.
  const single = /^[1-9]\d*$/.test(String(booking.principal ?? ''))
  return {
    step: {
      pmanId: booking.pmanId, proceId: booking.proceId!, proceName: booking.proceName ?? '', imgUrl: booking.imgUrl ?? '',
      principalType, principalName, deptName: booking.deptName ?? '',
      billingType: billType ?? billingType, price: booking.price ?? 0,
    },
    orderId: booking.orderId,
    processId: booking.processId,
    principal: single ? booking.principal! : '',
    responsible: single ? principalName : '',
    quantity: (stored && booking.quantity) || '',
    startTime: (stored && booking.startTime) || '',
    endTime: (stored && booking.endTime) || '',
    userTime: (stored && booking.userTime) || 0,
    remark: (stored && booking.remark) || '',
    fjList: (stored && booking.fjList) || [],
    reporter: booking.reporter ?? '',
  }
}

type Times = Pick<BookingForm, 'startTime' | 'endTime'>

/** Returns undefined unless the end is after the start. */
export const hoursOf = ({ startTime, endTime }: Times) => (startTime < endTime ? hoursBetween(startTime, endTime) : undefined)

export const wageOf = ({ step, quantity, userTime }: BookingForm) => wageFor(step, quantity, userTime)

export function bookingFault(form: BookingForm, submit: boolean) {
  const { step, startTime, endTime, quantity, userTime, principal } = form
  if (step.billingType === BY_TIME && !(startTime && endTime)) return '请选择起止时间'
  if (startTime && endTime && startTime >= endTime) return '请选择正确的起止时间'
  if (!/^[1-9]\d*$/.test(String(quantity))) return '请填写完成数量'
  if (!ONE_DECIMAL.test(String(userTime))) return '用时应为整数或1位小数'
  return submit && !principal && '请选择负责人'
}
