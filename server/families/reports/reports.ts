/*
 * Answers the home reports with figures computed on request from opportunities, accounts, orders
 * and order items. Nearly all records are read through select with scope on, so the figures depend
 * on who is calling. The registered routes either do their own small sum or hand over to the
 * functions further down, which share the same habit: a date is turned into text, and its first
 * characters decide which month or day a record belongs to. Two reports return last period and
 * this one side by side, marked L and T.
 */
import { entry } from '../../body.ts'
import type { Call } from '../../call.ts'
import { date } from '../../clock.ts'
import { refuse } from '../../envelope.ts'
import type { Family } from '../../family.ts'
import { cents, isPlaced } from '../../goods.ts'
import type { Kind } from '../../kinds.ts'
import { nameOf } from '../../seed/valueLists.ts'
import { select } from '../../selection.ts'
import type { Row } from '../../store.ts'

const opportunities = (call: Call) => select({ kind: 'opty', scope: true }, call)

/**
 * Groups come out in the order their value is first met, so stages A, B, A give [[A, 2], [B, 1]].
 * Rows without the field are counted together under undefined.
 */
const countBy = (rows: readonly Row[], field: string) => {
  const counts = new Map<unknown, number>()
  for (const row of rows) counts.set(row[field], (counts.get(row[field]) ?? 0) + 1)
  return [...counts]
}

/** The figures of the home reports, worked out from the records. */
export const reports: Family = (api) => {
  api.get('/mobile/report/queryOptyTop10Report', (call) =>
    opportunities(call).sort((a, b) => Number(b.amount) - Number(a.amount)).slice(0, 10),
  )

  api.get('/mobile/report/queryOptyStageReport', (call) => {
    const rows = opportunities(call)
    // Each rate is rounded on its own, so three equal stages give 33 each and add up to 99. With
    // no rows there are no groups, and the division by zero is not reached.
    return countBy(rows, 'stage').map(([stage, num]) => ({
      stageType: nameOf('OPTY_STAGE', stage), num, rate: Math.round((num / rows.length) * 100),
    }))
  })

  api.get('/mobile/report/queryAccntTypeReport', (call) => {
    // A set terminalType wins over acctType, and each has its own value list to take the name
    // from.
    const typeOf = ({ terminalType, acctType }: Row) => (terminalType ? nameOf('QZ_ACC_CHANNELE', terminalType) : nameOf('ACCT_TYPE', acctType))
    const accounts = select({ kind: 'account', scope: true }, call).map((row) => ({ ...row, typeName: typeOf(row) }))
    // Counting goes by the name and not by the code, so codes that share a name fall into one
    // group.
    return countBy(accounts, 'typeName').map(([accntType, num]) => ({ accntType, num }))
  })

  // Every kind must give a list, which is why the single briefing object is wrapped in one.
  const kinds: Record<string, (call: Call) => object[]> = { appInfo: (call) => [briefing(call)], productSales, salesAmount }
  api.get('/mobile/report/queryReport', (call) => (entry(kinds, call.params.type) ?? refuse('暂无该报表数据'))(call))

  api.get('/mobile/report/saleForecastAll', (call) => {
    const months = new Map<string, number>()
    // Without a security parameter, expected falls back to 'my'. Months appear in the order their
    // first opportunity is met, and a month without any is left out.
    for (const { startDt, amount } of expected(call, call.params.security)) {
      const month = String(startDt).slice(0, 7)
      months.set(month, (months.get(month) ?? 0) + Number(amount))
    }
    return [...months].map(([month, amount]) => ({ month, amount }))
  })
  // These two paths fix the security themselves, so one sent with the request has no effect here.
  for (const [path, security] of [['saleForecastForMeByMonth', 'my'], ['saleForecastForTeamByMonth', 'team']] as const) {
    // A request without a month gets an empty list, not the whole forecast.
    api.get(`/mobile/report/${path}`, (call) => expected(call, security).filter(({ startDt }) => call.params.month && String(startDt).startsWith(call.params.month)))
  }
}

/** How many records of each kind this month has brought. */
function briefing(call: Call) {
  const month = call.clock.text().slice(0, 7)
  // The first seven characters of the clock's text serve as a prefix, so created has to be stored
  // in the same form.
  const made = (kind: Kind) => select({ kind, scope: true, where: (row) => String(row.created).startsWith(month) }, call).length
  return {
    acctcount: made('account'), contcount: made('contact'), cluecount: made('clue'),
    optycount: made('opty'), actioncount: made('flowUp'), ordercount: made('order'),
  }
}

/** Opportunities of this month and the next five that may still bring something. */
function expected(call: Call, security = 'my'): Row[] {
  const now = call.clock.now()
  // Counting from day 1 matters: one month added to 31 January would otherwise land in March.
  // Months past December roll into the next year, so October as first gives March as last.
  const [first, last] = [0, 5].map((months) => date(new Date(now.getFullYear(), now.getMonth() + months, 1)).slice(0, 7))
  // Comparing as text works because year and month stand first and have fixed widths. Both ends
  // are included, six months in all.
  const isAhead = (month: string) => month >= first! && month <= last!
  // A missing startDt becomes the text 'undefine', which sorts after any digit and so falls
  // outside the range.
  const where = ({ stage, startDt }: Row) => !['失单', '丢单'].includes(String(stage)) && isAhead(String(startDt).slice(0, 7))
  // The copied call carries security alone, so the request's other parameters, such as month, do
  // not reach select.
  return select({ kind: 'opty', scope: true, where }, { ...call, params: { security } })
}

const orders = (call: Call, where: (row: Row) => boolean) => select({ kind: 'order', scope: true, where }, call)

/** What each product brought last month and in this one, the best first. */
function productSales(call: Call) {
  const now = call.clock.now()
  // In January, one month ago is month -1, which Date turns into December of the year before.
  const month = (ago: number) => date(new Date(now.getFullYear(), now.getMonth() - ago, 1)).slice(0, 7)
  // Maps each placed order in scope to its month. Items are read from the whole store below, so
  // this map is what limits them: an item whose order is not in it gets undefined and matches
  // neither month.
  const made = new Map(orders(call, isPlaced).map(({ id, created }) => [id, String(created).slice(0, 7)]))
  return ([['L', month(1)], ['T', month(0)]] as const).flatMap(([type, wanted]) => {
    const sums = new Map<string, number>()
    for (const { orderId, abbreviation, prodName, promoTotalAmount } of call.store.list('orderItem') as Row[]) {
      if (made.get(String(orderId)) !== wanted) continue
      // Sums are kept by shown name, so products with the same abbreviation are added together.
      const name = String(abbreviation || prodName)
      sums.set(name, (sums.get(name) ?? 0) + Number(promoTotalAmount))
    }
    // Sorting happens within one month, so last month's products all come before this month's.
    return [...sums].map(([product, sum]) => ({ type, product, salesamount: cents(sum) })).sort((a, b) => b.salesamount - a.salesamount)
  })
}

/** What closed orders brought on each day of last week and of this one. */
function salesAmount(call: Call) {
  const today = call.clock.now()
  // getDay starts with 0 on Sunday, so this shift counts the days since Monday: Wednesday gives 2
  // and Sunday 6. On Sunday the 10th, monday is therefore 4. Early in a month it can be zero or
  // negative.
  const monday = today.getDate() - ((today.getDay() + 6) % 7)
  const closed = orders(call, ({ orderStatus }) => orderStatus === 'Closed')
  // Always yields fourteen entries, Monday to Sunday twice, because a day without closed orders
  // still gets a sum of 0.
  return ([['L', monday - 7], ['T', monday]] as const).flatMap(([type, first]) =>
    [...'一二三四五六日'].map((name, at) => {
      // Date rolls days below 1 back into the previous month: day 0 is its last day and -1 the one
      // before.
      const day = date(new Date(today.getFullYear(), today.getMonth(), first + at))
      const amount = closed.filter(({ created }) => String(created).startsWith(day)).reduce((sum, order) => sum + Number(order.afterAmount), 0)
      return { type, dt: `星期${name}`, amount: cents(amount) }
    }),
  )
}
