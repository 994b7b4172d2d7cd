import { reactive } from 'vue'
import { format, getMonthWeek, getNowDateShort, getNowDateShortc, getSystemDate } from '@/app/helpers'
import { monthCells } from '@/components/monthCells'

const WEEK = 7

/** What a visit list offers its calendar. */
export interface CalendarHost {
  /** The day that the list shows. */
  currentDate: string
  isLeaveFlag: boolean
  /** Loads the list anew with whatever is not empty. */
  switchQueryParams(date: string, status: string, visitType: string): void
}

export type CalendarMode = 'day' | 'week' | 'month'
export const CALENDAR_MODES: Record<CalendarMode, string> = { month: '月计划', week: '周计划', day: '日计划' }

/**
 * The calendar over a visit list: by day, by the weeks of this month, or any month. Every choice of a day, and every
 * change of the mode, lists the visits of that day that are still to be made.
 */
export function visitCalendar(host: CalendarHost) {
  const list = (date: string) => host.switchQueryParams(date, 'notVisit', '')
  const calendar = reactive({
    currentTime: 'day' as CalendarMode,
    /** A day of the month shown. */
    dateObj: getSystemDate(),
    title: getNowDateShortc(),
    today: getNowDateShort(),
    /** The days to choose from. */
    get cells(): Date[] {
      return monthCells(calendar.dateObj)
    },
    /** By week the month goes by in a strip that opens at today's row. */
    get week(): number | undefined {
      if (calendar.currentTime !== 'week') return undefined
      return Math.floor(calendar.cells.findIndex((day) => format(day, 'yyyy-MM-dd') === calendar.today) / WEEK)
    },
    changeCalendarStyle(mode: CalendarMode) {
      calendar.currentTime = mode
      calendar.changeToCurrent()
    },
    changeToCurrent() {
      calendar.today = getNowDateShort()
      show(getSystemDate())
      list(calendar.today)
    },
    /** Overnight the list goes with the day, unless the user looks at another one. */
    changeDay(before: string) {
      if (host.currentDate === before) calendar.changeToCurrent()
      else calendar.today = getNowDateShort()
    },
    filterTaskByDay: (day: Date) => list(format(day, 'yyyy-MM-dd')),
    /** Looks at another month; the list stays. */
    postChange(months: 1 | -1) {
      const { dateObj } = calendar
      show(new Date(dateObj.getFullYear(), dateObj.getMonth() + months, 1))
    },
  })
  function show(date: Date) {
    calendar.dateObj = date
    const titles = { day: getNowDateShortc, week: getMonthWeek, month: () => format(date, 'yyyy年M月') }
    calendar.title = titles[calendar.currentTime]()
  }
  return calendar
}

export type VisitCalendar = ReturnType<typeof visitCalendar>
