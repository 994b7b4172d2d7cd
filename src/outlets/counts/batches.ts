import { calendarDays, getDateForNDay, isEmpty, readDate } from '@/app/helpers'
import { isCount, type Count } from '@/goods/counts'
import { countIn, countsOf, IN_UNITS, isCounted, type GoodsLine, type UnitCounts } from '@/goods/lines'

/** How much of a product there is from one day's production. */
export interface Batch extends UnitCounts {
  id: string
  prodId?: string
  productDate: string
  batchNum: string
  dataOperationType?: 'new' | 'update' | ''
  /** At KA stores: one count instead of those in units, and what it was when it was loaded. */
  minUnitCount?: Count
  tempMinUnitCount?: Count
  /** Days that the goods keep. */
  aliveDays?: number | string
  /** The parts of a new number: its date, a letter, a sequence. */
  batchNum1?: string
  batchNum2?: string
  batchNum3?: string
}

/** A product with batches at an account. */
export interface BatchedProduct extends GoodsLine {
  prodId: string
  recordName?: string
  recordTime?: string
  lastUpdated?: string
  acctId?: string
  /** What a batch begun of it has of its units. */
  units?: Partial<Batch>
  [field: string]: unknown
}

/** Letters of batch numbers: there is no V. */
export const batchTwoList = [...'ABCDEFGHIJKLMNOPQRSTUWXYZ']

/** The day of a batch as its number begins with it. */
export const todayInNumber = (): string => getDateForNDay(0).replaceAll('-', '')

const isBlank = (value: unknown) => String(value ?? '').trim() === ''

/**
 * Gives new batches their numbers and marks stored ones that were counted anew. Answers what keeps them from
 * being saved. Only the count of a batch just begun may be missing, where `incomplete` says so.
 */
export function settleNumbered(batches: readonly Batch[], incomplete: string, countsRequired: boolean): string | undefined {
  for (const batch of batches) {
    const { batchNum1 = '', batchNum2 = '', batchNum3 = '', minUnitCount } = batch
    if (batch.dataOperationType === 'new') {
      if ([batchNum1, batchNum2, batchNum3].some(isEmpty)) return incomplete
      batch.batchNum3 = batchNum3.padStart(2, '0')
      batch.batchNum = `${batchNum1} ${batchNum2}${batch.batchNum3}`
      batch.productDate = batchNum1.replace(/(....)(..)(..)/, '$1-$2-$3')
    } else {
      batch.dataOperationType = Number(minUnitCount) === Number(batch.tempMinUnitCount) ? '' : 'update'
    }
    if (!isCount(minUnitCount) && (countsRequired || !isBlank(minUnitCount))) return `${batch.batchNum}数据输入错误`
  }
  const numbers = batches.map(({ batchNum }) => (batchNum ?? '').toUpperCase())
  const repeated = batches.find((_, at) => numbers[at] && numbers.indexOf(numbers[at]) !== numbers.lastIndexOf(numbers[at]))
  return repeated && `批次号：${repeated.batchNum}重复`
}

/** What is wrong with the batches of an outlet that were there already. */
export function faultOfStored(batches: readonly Batch[]): string | undefined {
  const wrong = batches.find((batch) => !isCounted(batch))
  return wrong && `${wrong.batchNum}数据输入错误`
}

/** What is missing in the batches of an outlet, new ones among them. */
export function faultOfNew(batches: readonly Batch[]): string | undefined {
  for (const batch of batches) {
    if (countsOf(batch, IN_UNITS).some((count) => isBlank(countIn(batch, count)))) return '请输入产品数量'
    if (isBlank(batch.productDate)) return '请输入生产日期'
  }
  return undefined
}

/** How long the goods of a batch still keep: green in the first third of their time, red in the last and after it. */
export function freshness({ productDate, aliveDays }: Batch): { days: number; tone: 'good' | 'warn' | 'bad' } | undefined {
  const made = readDate(productDate)
  const whole = Number(aliveDays)
  if (!made || isEmpty(aliveDays) || Number.isNaN(whole)) return undefined
  const age = calendarDays(made, new Date())
  return { days: whole - age, tone: age * 3 <= whole ? 'good' : age * 3 <= whole * 2 ? 'warn' : 'bad' }
}
