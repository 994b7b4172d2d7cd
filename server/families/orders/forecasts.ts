import { entry } from '../../body.ts'
import type { Call } from '../../call.ts'
import { date } from '../../clock.ts'
import { refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { inUnits } from '../../goods.ts'
import { save } from '../../saving.ts'
import { page, select } from '../../selection.ts'
import type { Row } from '../../store.ts'

// What users expect to have delivered: a line for each product, forecast on one day for another.

const FORECAST = { kind: 'forecast' as const, scope: true as const, match: ['deliveryDate', 'submitter'], filters: { created: 'forecastDate' } }

/** The goods that a sales centre trades in. */
const TRADES: Record<string, string> = { NormalSalesCenter: '常温', FreshSalesCenter: '保鲜' }

/** What one person forecast on one day for another, as one row. */
function groups(call: Call): Row[] {
  const groups = new Map<string, Row & { prodNum: number }>()
  for (const { forecastDate, deliveryDate, submitter, createdBy } of select({ ...FORECAST, sort: '-forecastDate' }, call)) {
    const id = [forecastDate, deliveryDate, createdBy].join()
    const group = groups.get(id) ?? { id, created: forecastDate, deliveryDate, submitter, prodNum: 0 }
    group.prodNum++
    groups.set(id, group)
  }
  return [...groups.values()]
}

const inBothUnits = (quantity: number, product: Row) => inUnits({ ...product, orderQty: quantity }).orderQtyUnit

/** What the user forecast of a product for the days before a delivery. */
function forecastsBefore({ store, user, params }: Call) {
  const product = store.get('product', params.prodId) ?? refuse('该产品不存在')
  const own = store.list('forecast').filter((row) => row.createdBy === user.id && row.prodId === product.id)
  const quantityBefore = (days: number) => {
    const day = new Date(`${params.deliveryDate}T12:00`)
    day.setDate(day.getDate() - days)
    return Number(own.find(({ deliveryDate }) => deliveryDate === date(day))?.forecastNum ?? 0)
  }
  const week = Array.from({ length: 7 }, (_, at) => quantityBefore(at + 1))
  const average = Math.round(week.reduce((sum, quantity) => sum + quantity, 0) / week.length)
  const [yesterday, lastWeek, weekly] = [week[0]!, week[6]!, average].map((quantity) => inBothUnits(quantity, product))
  return {
    yesForecastNumMax: yesterday!.maxUnitCount, yesForecastNumMin: yesterday!.minUnitCount,
    lastWeekForecastNumMax: lastWeek!.maxUnitCount, lastWeekForecastNumMin: lastWeek!.minUnitCount,
    avgWeekForecastNumMax: weekly!.maxUnitCount, avgWeekForecastNumMin: weekly!.minUnitCount,
    maxunit: product.prodUnit, minunit: product.minUnit,
  }
}

/**
 * Forecasts are made and corrected on the day itself. A line is known by what it is about, and so stored once though it
 * is sent again after a lost answer. What has become an order already stays.
 */
function saveForecast(sent: Row, call: Call): void {
  const { store, user, clock } = call
  const { id: prodId, prodCode, prodName, abbreviation } = store.get('product', sent.prodId) ?? refuse('该产品不存在')
  const forecastDate = date(clock.now())
  const deliveryDate = String(sent.deliveryDate)
  if (!/^\d{4}-\d\d-\d\d$/.test(deliveryDate) || deliveryDate <= forecastDate) refuse('送货日期必须大于预报日期')
  const forecastNum = /^\d{1,9}$/.test(String(sent.forecastNum)) ? Number(sent.forecastNum) : refuse(`${String(prodName)}数量不正确`)

  const about = { createdBy: user.id, forecastDate, deliveryDate, prodId }
  const old = store.find('forecast', (row) => Object.entries(about).every(([field, value]) => row[field] === value))
  if (!sent.dataOperationType || old?.forecastStatus === 'Generated') return
  if (forecastNum) {
    const line = { ...about, prodCode, prodName, abbreviation, forecastNum, forecastStatus: 'New', submitter: user.name }
    save({ ...line, id: old?.id ?? '' }, FORECAST, call)
  } else if (old) store.remove('forecast', old.id)
}

export const forecasts: Family = (api) => {
  api.get('/mobile/directForecast/queryDirectForecast', (call) => page(groups(call), {}, call))
  api.all('/mobile/directForecast/queryDirectProd', {
    ...FORECAST, sort: 'prodCode',
    map: (line, { store }) => ({ ...line, forecastNumUnit: inBothUnits(Number(line.forecastNum), store.get('product', line.prodId) ?? line) }),
  })
  api.get('/mobile/directForecast/queryDirectForecastIndex', forecastsBefore)
  api.each('/mobile/directForecast/batchInsert', saveForecast)
  api.list('/qz/product/queryForecastProdPage', {
    kind: 'product', match: ['descTypeBill'], sort: 'prodCode',
    filters: { marketingCenter: ({ descLogisBill }, center) => (entry(TRADES, center) ?? descLogisBill) === descLogisBill },
  })
}
