import { showAlert } from '@/app/alert'
import { digits, format, readDate } from '@/app/helpers'
import type { Line } from '@/components/rowLines'
import { price, showsPrices } from '@/filters'
import { WHOLE, type CountRule } from '@/goods/counts'
import { unitText } from '@/goods/lines'
import { count, inBoth } from '@/goods/quantities'
import type { CreditBalance } from '@/services/credit'
import type { FreeDays, PlanLine, StoredLine } from './records'

const MOST = 99_999

function limited<T>(value: T): T | number {
  if (!(Number(value) > MOST)) return value
  showAlert(`数字输入过大，最大数据为${MOST}`)
  return MOST
}

/** How the counts of a line are typed and stepped. */
export const COUNTS: CountRule = {
  clean: (text) => String(limited(digits(text).replace(/^0+(?=\d)/, ''))),
  step: (value, by) => limited(WHOLE.step(value, by)),
}

/** A field that was emptied counts as 0. */
export const quantityOf = ({ maxReqNumber, minReqNumber, transfer }: PlanLine): number => count(maxReqNumber) * count(transfer, 1) + count(minReqNumber)

/** A stored quantity as the counts of both units. */
export function countsOf({ reqNumber, transfer }: StoredLine): Pick<PlanLine, 'maxReqNumber' | 'minReqNumber'> {
  const { prodNum, prodSubNum } = inBoth(count(reqNumber), { transfer })
  return { maxReqNumber: prodNum, minReqNumber: prodSubNum }
}

/** The first day for which a product can be called off by a plan of that day. */
export function firstDay(planDay: string, { reportPeriod }: Pick<StoredLine, 'reportPeriod'>): string {
  const day = readDate(planDay)
  if (!day) return planDay
  day.setDate(day.getDate() + count(/\+(\d+)/.exec(reportPeriod)?.[1]))
  return format(day, 'yyyy-MM-dd')
}

/** Whether a line counts against the credit ('N') or not ('Y'). Without free days it keeps the mark that it has. */
export function creditMark(
  { orderDay, packProp }: Pick<PlanLine, 'orderDay' | 'packProp'>, { checkFlag }: CreditBalance, free: readonly FreeDays[]
): 'Y' | 'N' | undefined {
  if (checkFlag === 'N') return 'Y'
  if (!free.length) return packProp
  const day = Number(readDate(orderDay))
  return free.some(({ startDate, endDate }) => day >= Number(readDate(startDate)) && day <= Number(readDate(endDate))) ? 'Y' : 'N'
}

export const amountOf = (lines: readonly PlanLine[]): number => lines.reduce((sum, { reqNumber, price }) => sum + count(reqNumber) * (Number(price) || 0), 0)

/** A planned product to be read. */
export const plannedProduct = (line: PlanLine): Line[] => {
  const { prodName, maxReqNumber, minReqNumber, reqNumber, prodUnit, minUnit, orderDay } = line
  return [
    { text: prodName, name: true },
    `预报数量：${count(maxReqNumber)}${unitText(prodUnit)} ${count(minReqNumber)}${unitText(minUnit)}${reqNumber ? ` / 共 ${reqNumber}${unitText(minUnit)}` : ''}`,
    { text: `订单日期：${orderDay}`, ...(showsPrices() && { end: [{ text: `金额：${price(amountOf([line]))}`, tone: 'strong' }] }) },
  ]
}
