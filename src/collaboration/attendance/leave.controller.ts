import { showAlert } from '@/app/alert'
import { oneAtATime } from '@/app/guard'
import { getNowDateShort, getNowDateShortn } from '@/app/helpers'
import { stillOpen } from '@/app/state'
import { passes, type Check } from '@/forms/checks'
import { gotoMenu } from '@/navigation/menus'
import { runAction } from '@/services/action'
import type { Envelope } from '@/services/http'
import { freshRecord, type AttendanceRecord } from './record'

export interface LeaveRequest {
  attendanceLeaItem: AttendanceRecord
  ItemPageIsReadOnly: boolean
  LeaveSave(): Promise<void>
}

const CHECKS: Check<AttendanceRecord>[] = [
  { field: 'startTime', text: '请选择开始时间' },
  { field: 'endTime', text: '请选择结束时间' },
  { field: 'endTime', wrong: ({ startTime, endTime }) => startTime > endTime, text: '请假结束时间不能早于开始时间' },
  { field: 'startTime', wrong: ({ startTime }) => startTime <= getNowDateShort(), text: '请假开始时间不能为当天以及之前的时间' },
]

/** Asks for whole days of leave. */
export function addendanceLeaveNewController(screen: LeaveRequest): void {
  const tomorrow = getNowDateShortn(1)
  const isOpen = stillOpen()
  let hasSent = false

  Object.assign(screen, {
    attendanceLeaItem: freshRecord('leave', { status: 'New', startTime: tomorrow, endTime: tomorrow }),
    ItemPageIsReadOnly: false,
    LeaveSave: oneAtATime(async () => {
      const { attendanceLeaItem: leave } = screen
      if (!passes(leave, CHECKS)) return
      const { id, startTime, endTime } = leave
      const failed = '查询请假时间是否存在冲突出错'
      const conflict = await runAction<unknown, Envelope & { total?: number }>({
        method: 'GET', path: '/mobile/attendance/countTimeConflict', about: leave, refused: () => failed, failed,
        // Where only the answer got lost, the request would be in conflict with itself.
        body: { startTime, endTime, ...(hasSent && { id }) },
      })
      if (!conflict) return
      if (Number(conflict.total) > 0) return showAlert('申请时间段存在冲突')
      hasSent = true
      const sent = await runAction({
        path: '/mobile/attendance/leaveInsert', body: leave, refused: '提交失败:', failed: '提交失败，请重新提交或联系管理员',
      })
      if (!sent || !isOpen()) return
      showAlert('提交成功,请在申请历史查看审批状态')
      gotoMenu('attendance')
    }),
  } satisfies LeaveRequest)
}
