import { createStack, type PageStack } from '@/app/stack'
import { openPeriod, type Line } from '@/components/rowLines'
import { BasicListController, type ListScreen } from '@/lists/basic'
import { getlov } from '@/services/lov'
import { pageInfo, type PageInfo } from '@/services/page'
import type { AttendanceRecord } from './record'

/** What the server adds to a record when it lists it. */
interface ListedRecord extends AttendanceRecord {
  userName?: string
  approver?: string
  leaveTime?: string
}

interface Kind {
  noun: string
  searchModel: string
  lines(record: ListedRecord): Line[]
}

const statusOf = ({ status }: ListedRecord) => getlov(status, 'QZ_ATTENDANCE_STATUS')

function rangeOf(record: ListedRecord): string | undefined {
  if (!record.status) return '范围内'
  return ['Inrange', 'Outrange'].includes(record.status) ? statusOf(record) : ''
}

export const KINDS = {
  sign: {
    noun: '签到',
    searchModel: 'attRecordList',
    lines: (record) => [
      { text: `${rangeOf(record)}打卡`, tone: record.status === 'Outrange' ? 'bad' : 'main', end: [record.userName ?? ''] },
      { text: record.signDate, end: [getlov(record.type, 'QZ_ATTENDANCE_TYPE')] },
    ],
  },
  leave: {
    noun: '请假',
    searchModel: 'LeaRecordList',
    lines: (record) => [
      { text: record.comments, name: true, end: [{ text: statusOf(record), tone: 'bad' }] },
      openPeriod(record.startTime, record.endTime),
      { text: record.approver && `审批人：${record.approver}` },
      { text: `申请人：${record.userName ?? ''}`, end: [record.leaveTime ?? ''] },
    ],
  },
} satisfies Record<AttendanceRecord['type'], Kind>

/** Whose records a header view shows, before the noun of the list. */
const SCOPES: Record<string, string> = { my: '我的', team: '我职位及下级职位的', org: '我组织的', subOrg: '我组织及下级组织的' }

export interface AttendanceRecords extends ListScreen {
  records: PageInfo<ListedRecord>
  attendanceCRNavigator: PageStack
}

/** The check-ins or the leave that the user may see. Both have the views of the menu item, under names of their own. */
export function attendanceRecordsController(screen: AttendanceRecords, type: AttendanceRecord['type']): void {
  const { noun, searchModel } = KINDS[type]
  screen.attendanceCRNavigator = createStack()
  screen.records = pageInfo('/mobile/attendance/queryByExamplePage', { type })
  screen.security = 'my'
  BasicListController(screen, { currentDataVar: 'records', currentsearchModel: searchModel })
  const nameOf = (security: string) => `${SCOPES[security] ?? '所有的'}${noun}`
  screen.CURRENT_TOP_SHOW = screen.CURRENT_TOP_SHOW.map((view) => ({ ...view, value: nameOf(view.security) }))
  screen.currentvalue = nameOf(screen.security)
  screen.initData()
}
