import type { Call } from './call.ts'
import { refuse } from './envelope.ts'
import { cents } from './goods.ts'
import { offer, offers } from './purchases.ts'
import { linesOf, type DocumentOptions } from './saving.ts'
import type { User } from './scope.ts'
import type { Row, Store } from './store.ts'

// What dealers plan to call off: fresh goods and those that keep are planned apart, by different people.

export type Centre = 'Fresh' | 'Normal'
export const centreOf = ({ marketingCenter }: User): Centre => (marketingCenter === 'FreshSalesCenter' ? 'Fresh' : 'Normal')

/** How many days ahead the firm has to know, by product class. */
const PERIODS: Record<string, string> = { Fresh: 'x+1', Yogurt: 'x+2' }

const plannable = (store: Store, { id, prodName, price, minUnit, prodUnit, transfer, prodBigCategory }: Row): Row => ({
  id, prodName, price, minUnit, prodUnit, transfer, prodBigCategory, prodCode: store.get('product', id)!.prodCode,
  reportPeriod: PERIODS[String(prodBigCategory)] ?? 'x+3',
})

/** What the user may plan. */
export const plannables = (call: Call): Row[] => offers(call, centreOf(call.user) === 'Fresh' ? '保鲜' : '常温').map((row) => plannable(call.store, row))

/** A product as a line of a plan begins; nothing where the price list doesn't have it. */
export function planLine(store: Store, priceListId: unknown, prodId: unknown): Omit<Row, 'id'> | undefined {
  const found = offer(store, priceListId, prodId)
  if (!found) return undefined
  const { id, prodBigCategory: _, ...product } = plannable(store, found)
  return { ...product, prodId: id, reqNumber: 0 }
}

function checkLine(line: Row, head: Row, { store }: Call): void {
  const product = planLine(store, head.priceListId, line.prodId) ?? refuse('产品不在价目表中')
  const reqNumber = Math.max(0, Math.trunc(Number(line.reqNumber) || 0))
  Object.assign(line, product, { reqNumber, acctId: head.acctId, packProp: line.packProp === 'Y' ? 'Y' : 'N' })
}

export const PLAN = {
  kind: 'plan',
  scope: { dealer: ['acctId'] },
  lines: { kind: 'planItem', field: 'items', head: 'headId', check: checkLine },
} satisfies DocumentOptions

/** Until they are submitted, and when the firm sends them back. */
export const isOpen = ({ status }: Row): boolean => status === 'New' || status === 'Returned'

/** Days on which what a dealer calls off does not count against his credit. */
export const freeDays = ({ store }: Pick<Call, 'store'>, acctId: unknown): Row[] => store.list('creditFreeDays').filter((row) => row.acctId === acctId)

/** What of a plan counts against the dealer's credit. */
export function creditAmount(call: Pick<Call, 'store'>, plan: Row): number {
  const free = freeDays(call, plan.acctId)
  const isFree = (day: string) => free.some(({ startDate, endDate }) => day >= String(startDate) && day <= String(endDate))
  const counted = linesOf(call.store, PLAN.lines, plan.id).filter(({ orderDay }) => !isFree(String(orderDay)))
  return cents(counted.reduce((sum, { reqNumber, price }) => sum + Number(reqNumber) * Number(price), 0))
}
