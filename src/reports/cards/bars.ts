import { cny } from '@/filters'
import { ranked, type Chart } from '@/charts/charts'

/** The amount behind a long name must still be seen on the narrowest phone. */
const LONGEST = 13
const short = (name: string) => (name.length > LONGEST ? `${name.slice(0, LONGEST - 1)}…` : name)

/** Amounts below each other in units of 10,000 yuan, as the server ranked them. */
export const rankedAmounts = <Row extends object>(rows: readonly Row[], name: keyof Row, amount: keyof Row, end?: number): Chart =>
  ranked('金额(万元)', rows.map((row) => ({ name: String(row[name] ?? ''), value: Number(row[amount]) / 10_000 })), {
    colour: '#39b6d6', end, plain: true, label: (slice) => `${short(slice.name)} (${cny(slice.value)}万)`,
  })

export interface Opportunity {
  optyName: string
  amount: number | string
}
