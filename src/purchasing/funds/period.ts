import { format, readDate } from '@/app/helpers'

/** What a statement covers. */
export type DateType = 'monthFilter' | 'quarterFilter' | 'yearFilter'

export interface Period {
  /** Sent as they are: months, or the year. */
  startDate: string
  endDate: string
  /** As the user reads it. */
  selectDate: string
}

const QUARTERS = ['第一季度', '第二季度', '第三季度', '第四季度']
const MONTHS: Record<DateType, number> = { monthFilter: 1, quarterFilter: 3, yearFilter: 12 }

/** The month, quarter or year that a day lies in. */
export function periodOf(date: string, type: DateType): Period {
  const [year = '', month = ''] = date.split('-')
  if (type === 'yearFilter') return { startDate: year, endDate: '', selectDate: `${year}年` }
  if (type === 'monthFilter') return { startDate: `${year}-${month}`, endDate: '', selectDate: `${year}年${month}月` }
  const quarter = Math.floor((Number(month) - 1) / 3)
  const monthAt = (place: number) => `${year}-${String(quarter * 3 + place).padStart(2, '0')}`
  return { startDate: monthAt(1), endDate: monthAt(3), selectDate: `${year}年${QUARTERS[quarter]}` }
}

/** The same day so many periods later, or the last of a month that is too short for it. */
export function moved(date: string, type: DateType, steps: number): string {
  const from = readDate(date)!
  const months = from.getMonth() + steps * MONTHS[type]
  const last = new Date(from.getFullYear(), months + 1, 0).getDate()
  return format(new Date(from.getFullYear(), months, Math.min(from.getDate(), last)), 'yyyy-MM-dd')
}
