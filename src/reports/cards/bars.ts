import { cny } from '@/filters'
import { ranked, type Chart } from '@/charts/charts'

/** Amounts below each other in units of 10,000 yuan, as the server ranked them. */
export const rankedAmounts = <Row extends object>(rows: readonly Row[], name: keyof Row, amount: keyof Row, end?: number): Chart =>
  ranked('金额(万元)', rows.map((row) => ({ name: String(row[name] ?? ''), value: Number(row[amount]) / 10_000 })), {
    colour: '#39b6d6', end, label: (slice) => `${slice.name} (${cny(slice.value)}万)`,
  })

export interface Opportunity {
  optyName: string
  amount: number | string
}
