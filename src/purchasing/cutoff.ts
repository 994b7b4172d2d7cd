/** An address for which orders are taken all day. */
export const NO_LIMIT = '无限制'

/** Whether the time of day, "HH:mm:ss", is over. The phone's own clock tells. */
export function isOver(limit: string): boolean {
  const [hours, minutes = 0, seconds = 0] = limit.split(':').map(Number)
  const end = new Date().setHours(hours!, minutes, seconds, 0)
  // A text, as `NO_LIMIT`, gives no time, and nothing is later than that.
  return Date.now() > end
}
