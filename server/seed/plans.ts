/*
 * Seeds the first dealer's planning: templates, a span of credit-free days and plans with their
 * lines. The lines are worked out from the purchase price list by `planLine`, and their order days
 * from the plan's day. Accounts, addresses, products and dealer users must be there first, since
 * they are looked up without a fallback.
 */
import { PLAN, planLine, type Centre } from '../plans.ts'
import type { Row, Store } from '../store.ts'
import type { Seeder } from './world.ts'

/** Products by their codes that are planned together; the first template of a centre is its main one. */
const TEMPLATES: [Centre, string, number[]][] = [
  ['Fresh', '低温日常要货', [2001, 2002, 2003, 3001, 3003]],
  ['Fresh', '酸奶要货', [3001, 3002, 3003, 3004, 3005, 3006]],
  ['Normal', '常温日常要货', [1001, 1002, 1004, 4001]],
  ['Normal', '节日礼盒要货', [1006, 1007, 1010]],
]

/** Plans: centre, planned day counted from today, status, address, cases of products, remark. */
const PLANS: [Centre, number, string, string, Record<number, number>, string][] = [
  ['Normal', -2, 'Approved', '', { 1001: 60, 1004: 20 }, ''],
  ['Normal', -1, 'Submitted', '', { 1001: 40, 4001: 12 }, ''],
  ['Normal', 1, 'Returned', '-1', { 1002: 30 }, '请按整箱提报'],
  ['Normal', 2, 'New', '', { 1001: 25, 1010: 10 }, ''],
  ['Fresh', -1, 'Approved', '', { 2001: 12, 2002: 20, 3001: 15 }, ''],
  ['Fresh', 0, 'Submitted', '', { 2001: 10, 2003: 8 }, '早班车送达'],
  ['Fresh', 1, 'New', '-2', { 2002: 18, 3003: 6 }, ''],
]

/**
 * The plans add their own ending to it: none for the first address, `-1` or `-2` for others.
 */
const ADDRESS = 'ADDR-DL-01'

/**
 * A plain day is read as UTC and written as UTC, so the local time zone cannot shift the result.
 */
const after = (day: string, days: number) => new Date(Date.parse(day) + days * 86_400_000).toISOString().slice(0, 10)

function linesOf(store: Store, headId: string, planDay: string, cases: Record<number, number>): Row[] {
  return Object.entries(cases).map(([code, count]) => {
    const line = planLine(store, 'PL-PURCHASE', `PR-${code}`)!
    // What follows the first two characters of `reportPeriod` is taken as a number of days and
    // added to the plan's day.
    const orderDay = after(planDay, Number(String(line.reportPeriod).slice(2)))
    // Cases become units: 60 cases with a `transfer` of 24 ask for 1440. The fields after the
    // spread replace those of `planLine`.
    return { ...line, id: `${headId}-${code}`, headId, acctId: 'DL-01', reqNumber: count * Number(line.transfer), orderDay, minDate: orderDay, packProp: 'N' }
  })
}

/** What the first dealer has planned, for fresh goods and for those that keep. */
export const plans: Seeder = ({ store, day, past }) => {
  TEMPLATES.forEach(([marketCenter, name, codes], at) => {
    // Only the first template found for a centre is the main one, here those at index 0 and 2.
    // Reordering the table changes the flags.
    const mainFlag = TEMPLATES.findIndex(([centre]) => centre === marketCenter) === at ? 'Y' : 'N'
    store.put('planTemplate', { id: `PT-${at + 1}`, name, mainFlag, marketCenter, prodIds: codes.map((code) => `PR-${code}`) })
  })
  store.put('creditFreeDays', { id: 'CF-1', acctId: 'DL-01', startDate: day(7), endDate: day(9) })

  const dealer = store.get('account', 'DL-01')!
  PLANS.forEach(([marketCenter, ahead, status, address, cases, comments], at) => {
    const id = `RP-${at + 1}`
    const { id: receiveAddrId, addr: receiveAddr, addressName: receiveAddrName, priceListId } = store.get('acctAddress', ADDRESS + address)!
    // Made the day before the planned one, but never in the future: a plan for day -2 dates from 3
    // days ago, one for day 2 from today.
    const created = past(Math.max(0, 1 - ahead), `08:${30 + at}`)
    const isSubmitted = status !== 'New'
    const orderDay = day(ahead)
    for (const line of linesOf(store, id, orderDay, cases)) store.put(PLAN.lines.kind, { ...line, created })
    // New plans have no code and no submit date yet. The author is the dealer's user whose centre
    // fits: `EMP-15` for fresh goods, `EMP-04` for the others.
    store.put('plan', {
      id, gpCode: isSubmitted ? `YH${created.slice(0, 10).replaceAll('-', '')}${String(at + 1).padStart(4, '0')}` : '', gpType: 'Normal',
      gpSource: 'Dealer GP', acctId: dealer.id,
      acctName: dealer.acctName, dataSource: 'APP', dataDealer: dealer.id, orderSource: 'Dealer', dataOwnerShip: 'Dealer', marketCenter, status,
      row_status: 'New', busType: 'Channel',
      receiveAddrId, receiveAddr, receiveAddrName, orderDay, priceListId, comments, submitDate: isSubmitted ? created : '', copiedFrom: '',
      created,
      createdBy: store.find('emp', ({ acctId, marketingCenter }) =>
        acctId === dealer.id && (marketingCenter === 'FreshSalesCenter') === (marketCenter === 'Fresh'))!.id,
    })
  })
}
