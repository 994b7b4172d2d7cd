/** A number, or a text that reads as one as a whole; everything else gives NaN. */
export function readNumber(value: unknown): number {
  if (typeof value === 'number') return value
  return typeof value === 'string' && value.trim() !== '' ? Number(value) : NaN
}

/** The whole number in a typed text: what stands behind a point is no part of it, and 1.5 is no 15. */
export const digits = (text: string): string => text.replace(/\..*/s, '').replace(/\D/g, '')

export const ABS = (value: number | string): number => Math.abs(Number(value))

/**
 * A round maximum for a chart's value axis with n steps. Without a value the chart scales its axis
 * itself: charts start their running maximum at 1, so up to there nothing is known of the data.
 */
export function getMaxValueForReport(max: number | string, n: number): number | undefined {
  const value = Number.parseFloat(String(max))
  if (value === 0) return 10
  if (value >= 10) return Math.ceil(value / n / 10) * 10 * n
  if (value > 1.1) return Math.ceil(value / n) * n
  if (!(value > 0 && value < 1)) return undefined
  const [digits, exponent] = value.toExponential().split('e')
  return (Math.ceil(Number(digits) / n) * n) / 10 ** -Number(exponent)
}
