import { dealTotalDate, getWeek } from '@/app/helpers'

interface Planned {
  planStartDt?: string
}

/** Rows by their day: the days in the order in which they first occur, and the heading of each before its first row. */
export function byDay<R extends Planned>(rows: R[]): { rows: R[]; headings: Map<R, string> } {
  const days = dealTotalDate(rows).map(({ dd = '' }) => dd)
  const groups = new Map(days.map((day) => [day, [] as R[]]))
  for (const row of rows) groups.get(row.planStartDt?.slice(0, 10) ?? '')!.push(row)
  const heading = (day: string) => `${day} ${(day && getWeek(day)) || '无日期'}`.trim()
  return { rows: [...groups.values()].flat(), headings: new Map([...groups].map(([day, [first]]) => [first!, heading(day)])) }
}

export const timeOf = ({ planStartDt = '' }: Planned): string => (planStartDt.length > 15 ? planStartDt.slice(10).trim() : '')
