import { homepageNavigator } from '@/navigation/container'

interface Day {
  /** What stands in the cell: the number, for the first day with its month. */
  s: string
  /** Empty in the cells before the first day. */
  day: number | ''
  /** It is today. */
  td?: boolean
}

interface Month {
  month: number
  year: number
  /** Seven to the week, from Monday on. */
  dayList: Day[]
}

export const openCalendar = (): void => homepageNavigator.pushPage('html/workplan/calendar')

/** The month of the given day and the six after it. */
export const createNewCalendar = (today: Date): Month[] =>
  Array.from({ length: 7 }, (_, later) => {
    const first = new Date(today.getFullYear(), today.getMonth() + later, 1)
    const [year, month] = [first.getFullYear(), first.getMonth() + 1]
    const blanks = Array.from({ length: (first.getDay() + 6) % 7 }, (): Day => ({ s: '', day: '' }))
    const days = Array.from({ length: new Date(year, month, 0).getDate() }, (_, at): Day => ({
      s: at ? String(at + 1) : `${month}.1`, day: at + 1, td: later === 0 && at + 1 === today.getDate(),
    }))
    return { month, year, dayList: [...blanks, ...days] }
  })
