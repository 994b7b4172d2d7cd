import type { Slice } from '@/charts/charts'

declare module '@/app/state' {
  interface Shared {
    /** The month whose opportunities are listed, and whether they are those of the team. */
    salesForcastMonth: string
    salesForcastForTeam: boolean
  }
}

export interface ForecastMonth {
  month: string
  amount: number | string
}

/** Months in their order, in units of 10,000 yuan. */
export const columnsOf = (months: readonly ForecastMonth[]): Slice[] =>
  [...months].sort((a, b) => (a.month < b.month ? -1 : 1)).map(({ month, amount }) => ({ name: month, value: Math.round(Number(amount) / 1000) / 10 }))
