import { showAlert } from '@/app/alert'
import { createStack, type PageStack } from '@/app/stack'
import { loadsAnew } from '@/components/loadsAnew'
import { getServiceTime } from '@/services/clock'
import { wordsOf } from '@/services/http'
import { runQuery } from '@/services/query'
import { workplace, type AttendanceRecord } from './record'

export interface AttendanceHome {
  attendanceNavigator: PageStack
  /** When the user came to work last. */
  LastUpdItem: AttendanceRecord | undefined
  getLastUpdItem(): Promise<void>
  goJob(job: 'sign' | 'leave'): void
  checkRecord(): void
  LeaveRecord(): void
}

export function attendanceController(screen: AttendanceHome): void {
  const stack = createStack()
  Object.assign(screen, {
    attendanceNavigator: stack,
    LastUpdItem: undefined,
    async getLastUpdItem() {
      const reply = await runQuery<AttendanceRecord | undefined>({
        path: '/mobile/attendance/getLastUpdItem', params: { type: 'sign', securityModel: 'my' },
        refused: '获取数据失败：', failed: (failure) => `系统错误!${wordsOf(failure)}`,
      })
      if (reply) screen.LastUpdItem = reply.result ?? undefined
    },
    goJob(job) {
      if (job === 'leave') stack.pushPage('html/attendance/attendance.leave.new')
      else if (workplace()) stack.pushPage('html/attendance/attendance.check')
      else showAlert('请维护当前签到位置')
    },
    checkRecord: () => stack.pushPage('html/attendance/attendance.check.record'),
    LeaveRecord: () => stack.pushPage('html/attendance/attendance.leave.record'),
  } satisfies AttendanceHome)
  void screen.getLastUpdItem()
  loadsAnew(screen.getLastUpdItem)
  void getServiceTime()
}
