import { format } from '@/app/helpers'
import type { PageStack } from '@/app/stack'
import { root } from '@/app/state'
import type { Row } from '@/forms/row'
import { pick } from '@/pickers/protocol'

export interface Month {
  /** As the server names it: yyyy年MM月. */
  monthName: string
  monthId: string
}

export const monthRow = (stack: PageStack): Row<Month> => ({
  kind: 'pick', name: 'monthName', label: '月份', placeholder: '请选择月份',
  async pick(query) {
    const row = await pick('week.pick', stack, { currentSelectWeekId: query.monthId })
    if (row) Object.assign(query, { monthName: row.monthName, monthId: row.id })
  },
})

export interface Period {
  startTime: string
  endTime: string
}

/** The current month by the phone's clock, until its end or until today. */
export function thisMonth(until: 'end' | 'today' = 'end'): Period {
  const now = new Date()
  const [year, month] = [now.getFullYear(), now.getMonth()]
  const day = (date: Date) => format(date, 'yyyy-MM-dd')
  return { startTime: day(new Date(year, month, 1)), endTime: day(until === 'end' ? new Date(year, month + 1, 0) : now) }
}

/** They are not compared: whatever is chosen is asked. */
export const periodRows: Row<Period>[] = [
  { kind: 'date', name: 'startTime', label: '开始时间', placeholder: '请选择开始时间' },
  { kind: 'date', name: 'endTime', label: '结束时间', placeholder: '请选择结束时间' },
]

/** Which orders count. */
export const statusRow = (lovType: string): Row<{ status: string }> =>
  ({ kind: 'lov', name: 'status', label: '计入类型', placeholder: '请选择计入类型', lovType, pickRequired: true })

/** How far a report reaches, as the user's menu item for it says. */
export const scopeOf = (code: string): string => root.user.list?.find((item) => item.code === code)?.securityMenuList?.[0]?.securityMode ?? ''
