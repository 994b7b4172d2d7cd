import { readNumber } from '@/app/helpers'

/** Rounded to hundredths, half up: 1.005 gives 1.01, although the machine holds a little less. What is no number counts as 0. */
export function cents(value: unknown): number {
  const amount = readNumber(value) || 0
  // Fifteen digits are what such a number is exact to. Adding 0 keeps a minus away from a rounded zero.
  return (Math.sign(amount) * Math.round(Number((Math.abs(amount) * 100).toPrecision(15)))) / 100 + 0
}

/** The same as a text with two decimals. */
export const money = (value: unknown): string => cents(value).toFixed(2)
