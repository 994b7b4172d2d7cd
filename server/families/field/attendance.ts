import { approversAbove, renewFlow, submitForApproval } from '../../approvals.ts'
import type { Call } from '../../call.ts'
import { date } from '../../clock.ts'
import { beside, refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import type { SaveOptions } from '../../saving.ts'
import { inScope } from '../../scope.ts'
import { page, select, type ListOptions } from '../../selection.ts'
import type { Row } from '../../store.ts'

/** A record of the user's own, whatever the request says of him; it never becomes one of another type. */
const ownRecord = (type: string, check: NonNullable<SaveOptions['check']>, after?: SaveOptions['after']): SaveOptions => ({
  kind: 'attendance',
  check(row, call, old) {
    if (old && old.type !== type) refuse('无权修改该记录')
    Object.assign(row, { type, userId: call.user.id, userName: call.user.name })
    check(row, call, old)
  },
  ...(after && { after }),
})

const day = (time: unknown) => String(time ?? '').slice(0, 10)

/** How much other leave the user has in a period. What was refused is none. */
const countLeave = ({ id, startTime, endTime }: Partial<Row>, { store, user }: Call): number =>
  store.list('attendance').filter((row) =>
    row.type === 'leave' && row.userId === user.id && row.id !== id && row.status !== 'Refused' &&
    day(row.startTime) <= day(endTime) && day(row.endTime) >= day(startTime)).length

function checkLeave(row: Row, call: Call, old?: Row): void {
  const { clock, store, user } = call
  const { startTime, endTime } = row
  if (old && old.status !== 'New') refuse('该申请已审批，不能修改')
  if (![startTime, endTime].every((text) => /^\d{4}-\d\d-\d\d$/.test(String(text)))) refuse('请选择请假时间')
  if (day(startTime) > day(endTime)) refuse('请假结束时间不能早于开始时间')
  if (day(startTime) <= date(clock.now())) refuse('请假开始时间不能为当天以及之前的时间')
  if (countLeave(row, call)) refuse('申请时间段存在冲突')
  const [above] = approversAbove(store, user.postn_id)
  // Nobody has to agree to the leave of the head of the firm.
  Object.assign(row, { status: above ? 'New' : 'Approved', approver: above?.emp.name ?? '', leaveTime: old?.leaveTime ?? clock.text() })
}

function askForLeave(row: Row, call: Call, old?: Row): void {
  if (old) renewFlow(row, call, old)
  else if (row.status === 'New') submitForApproval('leave', `${call.user.name}的休假申请`, row.id, call)
}

/** Coming to work, and leave. Visits keep their signs in the same records. */
export const attendance: Family = (api) => {
  api.save('/mobile/attendance/insert', ownRecord('sign', (row, { clock }) => {
    Object.assign(row, { status: row.status === 'Inrange' ? 'Inrange' : 'Outrange', signDate: clock.text().slice(0, 16) })
  }))
  api.save('/mobile/attendance/leaveInsert', ownRecord('leave', checkLeave, askForLeave))
  api.get('/mobile/attendance/countTimeConflict', (call) => beside({ total: countLeave(call.params, call) }))

  api.get('/mobile/attendance/getLastUpdItem', (call) =>
    select({ kind: 'attendance', match: ['type'], where: ({ userId }) => userId === call.user.id, sort: '-signDate' }, call)[0])
  api.get('/mobile/attendance/queryByExamplePage', (call) => {
    const { store, user, params: { security = '' } } = call
    // What somebody did is his own in whichever position he works.
    const isInReach = security === 'my' ? () => false : inScope(store, user, security)
    const options: ListOptions = {
      kind: 'attendance', match: ['type'], search: ['userName', 'comments', 'address'], where: (row) => row.userId === user.id || isInReach(row), sort: '-created',
    }
    return page(select(options, call), options, call)
  })
}
