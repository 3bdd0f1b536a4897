import { editedFile, editedIn } from '@/components/document/conflicts'
import type { Attachment } from '@/components/files/attachment'
import { BY_PIECE, BY_TIME, hoursBetween, IN_HOUSE, wageFor, type JobBooking, type OrderProcedure } from './records'
import { ONE_DECIMAL } from './ranges'

type Step = Pick<OrderProcedure,
  'pmanId' | 'proceId' | 'proceName' | 'imgUrl' | 'principalType' | 'principalName' | 'deptName' | 'billingType' | 'price'>

/** What the form holds of a booking: the step that the work was done on, and the work. */
export interface BookingForm {
  step: Step
  orderId?: number
  processId?: number
  /** Who did it, and the name. */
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

/** From a step of an order, or from what was booked on one. */
export function bookingOf(
  line: Partial<Omit<JobBooking, 'status'>> | Partial<OrderProcedure> & { processId?: number },
): BookingForm {
  const booking = line as Partial<JobBooking>
  const known = !!booking.orderId
  const { principalType = IN_HOUSE, principalName = '', billType, billingType = BY_PIECE } = booking
  // Where several people answer for a step, the user says who has done the work.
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
    quantity: (known && booking.quantity) || '',
    startTime: (known && booking.startTime) || '',
    endTime: (known && booking.endTime) || '',
    userTime: (known && booking.userTime) || 0,
    remark: (known && booking.remark) || '',
    fjList: (known && booking.fjList) || [],
    reporter: booking.reporter ?? '',
  }
}

type Times = Pick<BookingForm, 'startTime' | 'endTime'>

/** The hours between the two times; nothing where the second is not the later one. */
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
