import { showAlert } from '@/app/alert'
import { getNowDateShort } from '@/app/helpers'
import { http, type Envelope, type HttpFailure } from '@/services/http'
import type { CalendarHost } from './calendar'

/**
 * Finds out whether the user is on leave on the day that the list shows; true when he is today.
 * `failed` is said, before the server's reason, when that can't be told.
 */
export async function queryLeaveFlag(host: CalendarHost, failed?: string): Promise<boolean> {
  const day = host.currentDate
  const query = http.get<never, Envelope & { total: number }>('/mobile/attendance/countTimeConflict', { startTime: day, endTime: day })
  const reply = await query.catch(({ message }: HttpFailure) => ({ success: false, message, total: 0 }))
  // An answer says something of the day that was asked about, not of the one chosen since.
  const isCurrent = day === host.currentDate
  if (!reply.success) {
    if (isCurrent && failed) showAlert(failed + (reply.message ?? ''))
    return false
  }
  if (isCurrent) host.isLeaveFlag = reply.total > 0
  return reply.total > 0 && day === getNowDateShort()
}
