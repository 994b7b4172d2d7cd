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

type CalendarMode = 'day' | 'week' | 'month'
export const CALENDAR_MODES: Record<CalendarMode, string> = { month: '月计划', week: '周计划', day: '日计划' }

/**
 * The calendar over a visit list: by day, by the weeks of this month, or any month. Every choice of a day, and every
 * change of the mode, lists the visits of that day that are still to be made.
 */
export function visitCalendar(host: CalendarHost) {
  const list = (date: string) => host.switchQueryParams(date, 'notVisit', '')
  /** A cell: the day in the month in which it is shown. Those beside the month are blank, and can be marked too. */
  const cellOf = (day: Date, month: Date) => `${format(month, 'yyyy-MM')}/${format(day, 'yyyy-MM-dd')}`
  const todaysCell = () => cellOf(getSystemDate(), getSystemDate())
  /** The day tapped last. */
  let clicked: string | undefined
  const calendar = reactive({
    currentTime: 'day' as CalendarMode,
    /** A day of the month shown. */
    dateObj: getSystemDate(),
    title: getNowDateShortc(),
    today: getNowDateShort(),
    marks: [todaysCell()],
    /** The days to choose from: a month, or the week of today. */
    get cells(): Date[] {
      const cells = monthCells(calendar.dateObj)
      if (calendar.currentTime !== 'week') return cells
      const row = Math.floor(cells.findIndex((day) => format(day, 'yyyy-MM-dd') === calendar.today) / WEEK)
      return cells.slice(row * WEEK, (row + 1) * WEEK)
    },
    /** The marked days of the month shown. */
    get chosen(): string[] {
      const month = `${format(calendar.dateObj, 'yyyy-MM')}/`
      return calendar.marks.filter((cell) => cell.startsWith(month)).map((cell) => cell.slice(month.length))
    },
    changeCalendarStyle(mode: CalendarMode) {
      calendar.currentTime = mode
      calendar.changeToCurrent()
    },
    changeToCurrent() {
      calendar.today = getNowDateShort()
      calendar.marks = [todaysCell()]
      show(getSystemDate())
      list(calendar.today)
    },
    /** Overnight the list goes with the day, unless the user looks at another one. */
    changeDay(before: string) {
      if (host.currentDate === before) calendar.changeToCurrent()
      else calendar.today = getNowDateShort()
    },
    mark(day: Date) {
      calendar.marks = [cellOf(day, calendar.dateObj)]
    },
    filterTaskByDay(day: Date) {
      calendar.mark(day)
      clicked = calendar.marks[0]
      list(format(day, 'yyyy-MM-dd'))
    },
    /** Looks at another month; the list stays. The day tapped last shows its mark again. */
    postChange(months: 1 | -1) {
      const { dateObj } = calendar
      if (clicked && !calendar.marks.includes(clicked)) calendar.marks.push(clicked)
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
