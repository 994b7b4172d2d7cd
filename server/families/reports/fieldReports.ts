/*
 * Computes the field reports on outlets, visits, sales orders and direct orders, reading from the
 * store and changing nothing. A handler first picks its records, with own for the user's position
 * or inOrg for an organisation, then filters them by period or status and groups and adds them up.
 * Reports on sales by product, store or day go through sold, which joins orders with their lines;
 * direct orders have a collector of their own. Each of the four functions that fieldReports calls
 * registers the routes of one subject.
 */
import type { Call } from '../../call.ts'
import { date } from '../../clock.ts'
import { beside } from '../../envelope.ts'
import type { Api, Family } from '../../family.ts'
import { cents, DIRECT_ORDER, inUnits, isPlaced, isReturn, paidLines, sum } from '../../goods.ts'
import { accountOwner, inScope, orgsBelow, type Ownership } from '../../scope.ts'
import { nameOf } from '../../seed/valueLists.ts'
import { grouped, reaches, type Selection } from '../../selection.ts'
import type { Row } from '../../store.ts'

// What the firm's reports count: always the records that the lists show, as far as the user may see them.

type Rows = Row[]
/**
 * Rows without the field count together as one more value.
 */
const distinct = (rows: Rows, field: string) => new Set(rows.map((row) => row[field])).size
/**
 * A percentage with two decimals: 2 of 3 gives 6667 / 100 = 66.67. An empty whole gives 0, not
 * NaN.
 */
const share = (part: number, whole: number) => (whole ? Math.round((part / whole) * 10_000) / 100 : 0)

/**
 * Keys are text, and rows without the field gather under ''. Groups keep the order of first
 * appearance and hold at least one row each, which the some[0]! further down relies on.
 */
function groups(rows: Rows, field: string): Map<string, Rows> {
  const found = new Map<string, Rows>()
  for (const row of rows) {
    const key = String(row[field] ?? '')
    const group = found.get(key)
    if (group) group.push(row)
    else found.set(key, [row])
  }
  return found
}

/** Records of an organisation and those below it; of the user's own without one. */
function inOrg(kind: Selection['kind'], orgId: string | undefined, call: Call, owner: true | Ownership = true): Rows {
  // An empty orgId counts as none, hence || and not ??.
  const orgs = orgsBelow(call.store, orgId || call.user.org_id)
  // A record must lie below the asked organisation and within the user's reach. So a higher
  // organisation adds nothing to what he sees, and a foreign one leaves nothing.
  const isSeen = reaches(owner, call, 'subOrg')
  return call.store.list(kind).filter((row) => orgs.has(String(row.orgId)) && isSeen(row)) as Rows
}

/** Records of the user's own position. */
const own = (kind: Selection['kind'], { store, user }: Call, owner?: Ownership): Rows =>
  store.list(kind).filter(inScope(store, user, 'my', owner)) as Rows

/** Whatever was given back is no order to be counted. */
const sales = (rows: Rows) => rows.filter((row) => !isReturn(row))
const ownSales = (call: Call) => sales(own('order', call))

/**
 * The type is recognised by its ending, so every acctType that ends in 'Store' counts as an outlet
 * if the account is active.
 */
const isOutlet = ({ acctType, acctStatus }: Row) => String(acctType).endsWith('Store') && acctStatus === 'Y'
/**
 * Both coordinates are needed, and a 0 counts as not located.
 */
const isLocated = ({ lng, lat }: Row) => Boolean(lng && lat)

/** The day of a record lies in the period; an open end holds nothing back. */
const within = (field: string, from = '', to = '') => (row: Row) => {
  // Days are compared as text, which works because year, month and day stand in that order with
  // fixed widths. Cutting off the time keeps the last day in: '2024-02-10 18:00' still lies in a
  // period up to '2024-02-10'.
  const day = String(row[field]).slice(0, 10)
  return day >= from && (!to || day <= to)
}
/**
 * The comparison is by beginning, so a month such as '2024-02' works as well as a day. Without a
 * value every row passes.
 */
const onDay = (field: string, day?: string) => (row: Row) => !day || String(row[field]).startsWith(day)

const isVisit = ({ visitType }: Row) => visitType === 'Visit'
const isMade = ({ status }: Row) => status === 'visited'
const isExtra = ({ isTemp }: Row) => isTemp === 'Y'

/** Planned visits, those of them that were made, and those made beside the plan. */
function achieved(visits: Rows) {
  // With four planned visits, three of them made, and one extra visit made, plan is 4, made 3,
  // rate 75 and extra 1. The extra one doesn't raise the rate, and an extra visit that wasn't made
  // is counted nowhere.
  const planned = visits.filter((visit) => !isExtra(visit))
  const made = planned.filter(isMade)
  const extra = visits.filter((visit) => isExtra(visit) && isMade(visit))
  return { plan: planned.length, made: made.length, rate: share(made.length, planned.length), extra: extra.length }
}

const thisMonth = ({ clock }: Call) => clock.text().slice(0, 7)

function outlets(api: Api) {
  // accountOwner is passed so that reach is judged by the owner of an account instead of by the
  // default.
  const ofOrg = (call: Call) => inOrg('account', call.params.queryOrgId, call, accountOwner).filter(isOutlet)
  const counted = (rows: Rows, field: string) => [...groups(rows, field)].map(([name, some]) => ({ name, num: some.length })).sort((a, b) => b.num - a.num)

  api.get('/mobile/QzReport/queryAccntTypeNum', (call) => counted(ofOrg(call), 'terminalType').map(({ name, num }) => ({ accntType: name, accntNum: num })))
  // Province and city are joined into one key, so cities of the same name in two provinces stay
  // apart.
  api.get('/mobile/QzReport/queryAccntTypeNum2', (call) =>
    beside({
      privinceResult: counted(ofOrg(call).map((row) => ({ ...row, place: `${row.province}${row.city}` })), 'place')
        .map(({ name, num }) => ({ privince: name, privinceNum: num })),
    }))

  api.get('/mobile/QzReport/queryVisitNum', (call) => {
    // Each run of other characters becomes one hyphen: '2024年02月' turns into '2024-02-' and is cut
    // to '2024-02'.
    const month = (call.params.queryDate || thisMonth(call)).replace(/\D+/g, '-').slice(0, 7)
    const all = ofOrg(call)
    const located = all.filter(isLocated).length
    // Visits are kept only if they went to one of the counted outlets. A visit to a dealer would
    // otherwise raise the number of visited outlets.
    const ids = new Set<unknown>(all.map(({ id }) => id))
    const visits = inOrg('visit', call.params.queryOrgId, call).filter((visit) => isMade(visit) && ids.has(visit.acctId))
    const [year = 0, number = 0] = month.split('-').map(Number)
    // Day 0 of the following month is the last day of this one: for '2024-02' it is new Date(2024,
    // 2, 0), the 29th, as months count from 0. A month that can't be read gives NaN and so no
    // days. Days still to come are left out.
    return Array.from({ length: new Date(year, number, 0).getDate() || 0 }, (_, at) => `${month}-${String(at + 1).padStart(2, '0')}`)
      .filter((day) => day <= date(call.clock.now()))
      .map((dateTime) => {
        // The count runs from the first of the month up to each day, so an outlet visited on the
        // 3rd and the 5th counts once, and the number never falls within the month.
        const visited = distinct(visits.filter(within('schedule', `${month}-01`, dateTime)), 'acctId')
        return {
          dateTime, activeAccntNum: all.length, addressAccntNum: located, accntRate: `${share(located, all.length)}%`,
          visitNum: visited, visitRate: `${share(visited, all.length)}%`,
        }
      })
      .reverse()
  })

  const ownOutlets = (call: Call) => own('account', call).filter(isOutlet)
  api.get('/mobile/QzReport/queryAcctLocatePer', (call) => {
    const all = ownOutlets(call)
    const locateCount = all.filter(isLocated).length
    return [{ accountCount: all.length, locateCount, locateRate: share(locateCount, all.length) }]
  })
  const visitedThisMonth = (call: Call, month = thisMonth(call)) => {
    // Counts outlets, not visits: the set takes each account once, and the next line keeps only
    // those that are the user's own active outlets.
    const ids = new Set(own('visit', call).filter((visit) => isMade(visit) && onDay('schedule', month)(visit)).map(({ acctId }) => acctId))
    return ownOutlets(call).filter(({ id }) => ids.has(id)).length
  }
  api.get('/mobile/QzReport/queryAcctVisitPer', (call) => {
    const [effectCount, visitCount] = [ownOutlets(call).length, visitedThisMonth(call)]
    return [{ effectCount, visitCount, visitRate: share(visitCount, effectCount) }]
  })
  api.get('/mobile/QzReport/countActiveAcctNum', (call) => {
    const month = call.params.currentMonth || thisMonth(call)
    // An outlet is a buyer if at least one placed order was created in the month. Returns are
    // already out through ownSales.
    const buyers = new Set(ownSales(call).filter((order) => isPlaced(order) && onDay('created', month)(order)).map(({ dotId }) => dotId))
    const all = ownOutlets(call)
    return [{ effectiveAcctNum: all.length, activeAcctNum: all.filter(({ id }) => buyers.has(id)).length, visitAcctNum: visitedThisMonth(call, month) }]
  })
}

function visits(api: Api) {
  api.get('/mobile/QzReport/queryMonthVisitPer', (call) => {
    // onDay gets a month here and therefore covers all its days up to now and those still planned.
    const { plan, made, rate, extra } = achieved(own('visit', call).filter((visit) => isVisit(visit) && onDay('schedule', thisMonth(call))(visit)))
    return [{ planCount: plan, actualCount: made, visitRate: rate, temporaryCount: extra }]
  })
  api.get('/mobile/QzReport/queryOrgVisitPer', (call) => {
    const { orgId, attr1, attr2, attr7 } = call.params
    // Without attr7 all visits stay. 'Y' keeps those whose creator has isCorvel 'Y', and any other
    // value keeps the rest, including visits whose creator isn't found.
    const isAsked = ({ createdBy }: Row) => !attr7 || (call.store.get('emp', createdBy)?.isCorvel === 'Y') === (attr7 === 'Y')
    const { plan, made, rate, extra } = achieved(inOrg('visit', orgId, call).filter(isVisit).filter(within('schedule', attr1, attr2)).filter(isAsked))
    // leaf6 is all that was made, planned or not, while the rate in leaf3 looks at the plan alone:
    // with 4 planned, 3 made and 1 extra, leaf6 is 4 and leaf3 is '75%'.
    return [{ leaf1: plan, leaf2: made, leaf3: `${rate}%`, leaf5: extra, leaf6: made + extra }]
  })
  api.get('/mobile/QzReport/queryAuditRateNum', (call) => {
    const { OrgId, startTime, endTime } = call.params
    // Inspections are counted by the same rules as visits, with achieved telling planned ones from
    // extra ones.
    const audits = inOrg('visit', OrgId, call).filter(({ visitType }) => visitType === 'Inspection').filter(within('schedule', startTime, endTime))
    const { plan, made, rate, extra } = achieved(audits)
    return [{ planAuditNum: plan, actualAuditNum: made, auditRate: rate, temAuditNum: extra }]
  })
}

/** Orders of outlets and sales from vans, in one form. What was given back lowers the amounts. */
const sold = (call: Call, orders: Rows, vans: Rows): { heads: Rows; lines: Rows } => {
  const { status, startTime, endTime } = call.params
  // The status has to match exactly and has no default, so a caller must send one. The period
  // looks at the day of creation.
  const isCounted = (row: Row) => row.orderStatus === status && within('created', startTime, endTime)(row)
  const heads = [...orders, ...vans].filter(isCounted)
  // The lines are grouped by order once, instead of searching all lines again for each order. Both
  // kinds share one map, so an order and a van order must not have the same id.
  const goods = grouped([...call.store.list('orderItem'), ...call.store.list('vanOrderItem')], 'orderId')
  // Lines take over store and order type from their order, because the reports count stores and
  // leave out returns line by line.
  const lines = heads.flatMap((head) =>
    paidLines(goods.get(head.id) ?? [], head).map((line) => ({ ...line, dotId: head.dotId, orderType: head.orderType })))
  return { heads, lines }
}

/**
 * Without orders the average is 0 and not a division by 0, which can happen where a group holds
 * nothing but returns.
 */
const average = (amount: number, count: number) => (count ? cents(amount / count) : 0)

function salesOrders(api: Api) {
  api.get('/mobile/QzReport/countLatelyOrderNum', (call) => {
    const orders = ownSales(call)
    // Each of the seven days gets a row, with zeros where nothing was ordered.
    return lastDays(call.clock.now()).map((created) => {
      const of = (status: string) => orders.filter((order) => order.orderStatus === status && onDay('created', created)(order)).length
      return { created, submitNum: of('Submitted'), approvalNum: of('Approval'), shipmentNum: of('Shipment') }
    })
  })
  api.get('/mobile/QzReport/countSaleOrderNum', (call) => {
    const orders = ownSales(call).filter(onDay('created', call.params.currentDate))
    // Order lines don't say whose they are, so the products are counted through the ids of the
    // orders picked above.
    const ids = new Set(orders.map(({ id }) => id))
    const of = (status: string) => orders.filter(({ orderStatus }) => orderStatus === status).length
    return [{
      accntTotal: own('account', call).filter(isOutlet).length, subminttedOrderNum: of('Submitted'), shipmentOrderNum: of('Shipment'), orderTotal: orders.length,
      prodCount: distinct((call.store.list('orderItem') as Rows).filter(({ orderId }) => ids.has(String(orderId))), 'prodId'),
    }]
  })
  // The highest last, here and below.
  api.get('/mobile/QzReport/queryAccntTop10', (call) => {
    const shipped = ownSales(call).filter((order) => order.orderStatus === 'Shipment' && onDay('created', call.params.month)(order))
    // Sorted upwards, so the last ten are the highest: with outlets of 1 to 12 orders, those with
    // 3 to 12 remain, in that order.
    return [...groups(shipped, 'dotName')].map(([accntName, some]) => ({ accntName, orderNum: some.length })).sort((a, b) => a.orderNum - b.orderNum).slice(-10)
  })

  // The names of the two fields in a row are passed in, as each report calls them differently.
  // Lines are added up by promoTotalAmount, whole orders by afterAmount.
  const ranked = (rows: Rows, field: string, name: string, amount: string, of = 'afterAmount') =>
    [...groups(rows, field)].map(([key, some]) => ({ [name]: key, [amount]: sum(some, of) })).sort((a, b) => Number(a[amount]) - Number(b[amount]))
  const inPeriod = (call: Call) => {
    // These reports leave out van sales, hence the empty list.
    const { heads, lines } = sold(call, inOrg('order', call.params.OrgId, call), [])
    // Names are looked up before ranking because the groups are formed by them and not by ids.
    const named = heads.map((head) => ({ ...head, orgName: call.store.get('org', head.orgId)?.name, fstName: call.store.get('emp', head.createdBy)?.name }))
    return { heads: named as Rows, lines }
  }
  const top = (path: string, rank: (sales: ReturnType<typeof inPeriod>) => object[]) => api.get(`/mobile/SaleOrderReport/${path}`, (call) => rank(inPeriod(call)))
  top('queryProdTop', ({ lines }) => ranked(lines, 'prodName', 'prodName', 'orderProdAmount', 'promoTotalAmount'))
  top('queryOrgTop', ({ heads }) => ranked(heads, 'orgName', 'orgName', 'orderOrgAmount'))
  top('queryPostnTop', ({ heads }) => ranked(heads, 'fstName', 'fstName', 'orderPostnAmount'))
  top('queryDealerTop', ({ heads }) => ranked(heads, 'acctName', 'acctAgencyName', 'orderDealerAmount'))
  top('queryStoreTop', ({ heads }) => ranked(heads, 'dotName', 'storeName', 'orderStoreAmount'))

  api.get('/mobile/SaleAndCarOrder/queryStoreSalesVolume', (call) => {
    const { heads } = sold(call, own('order', call), own('vanOrder', call))
    return [...groups(heads, 'dotId').values()].map((some) => {
      // Returns stay in the amount but not in the count. Orders of 60 and 40 with a return that
      // stands at -20 give amount 80, orderCount 2 and an average of 40.
      const [amount, orderCount] = [sum(some, 'afterAmount'), sales(some).length]
      return { acctCode: some[0]!.dotNo, storeName: some[0]!.dotName, orderCount, orderStoreAmount: amount, avgAmount: average(amount, orderCount) }
    })
  })
  const ofOrg = (call: Call) => sold(call, inOrg('order', call.params.OrgId, call), inOrg('vanOrder', call.params.OrgId, call))
  api.get('/mobile/SaleAndCarOrder/queryProductSalesVolume', (call) =>
    [...groups(ofOrg(call).lines, 'prodId').values()].map((some) => {
      const { prodCode, prodName } = some[0]!
      // An order may have several lines of one product, so orders are counted by distinct orderId
      // and not by lines.
      const [amount, orderCount] = [sum(some, 'promoTotalAmount'), distinct(sales(some), 'orderId')]
      // inUnits is given the first line of the product with the summed quantity in orderQty, since
      // the lines here hold theirs in qty.
      const { orderQtyUnit: qty } = inUnits({ ...some[0]!, orderQty: sum(some, 'qty') })
      return {
        prodCode, prodName, orderCount, acctCount: distinct(sales(some), 'dotId'), orderProdAmount: amount, avgAmount: average(amount, orderCount),
        minQtyCountUnit: { ...qty, maxUnitName: nameOf('QZ_FORC_UNIT_TYPE', qty.maxUnitName), minUnitName: nameOf('QZ_FORC_UNIT_TYPE', qty.minUnitName) },
      }
    }))
  api.get('/mobile/SaleAndCarOrder/queryDateSalesVolume', (call) => {
    const { heads } = ofOrg(call)
    // With a time the text is read as local time. A bare date would be read as UTC and could fall
    // on the day before in zones west of it.
    const last = new Date(`${call.params.created || date(call.clock.now())}T12:00`)
    // lastDays begins with the latest day, so it is turned round to run from the oldest to the
    // latest.
    return lastDays(last).reverse().map((created) => {
      const some = heads.filter(onDay('created', created))
      return { created, orderCount: sales(some).length, orderDateAmount: sum(some, 'afterAmount') }
    })
  })
}

/** Seven days, the latest first. */
const lastDays = (last: Date) => Array.from({ length: 7 }, (_, back) => date(new Date(last.getFullYear(), last.getMonth(), last.getDate() - back)))

function directOrders(api: Api) {
  /** The lines of direct orders that the filters leave, each with its store and who entered it. */
  const lines = (call: Call, isSeen: (row: Row) => boolean): Rows => {
    const { created, shipDate, orderType, acctId, prodId, descLogisBill, descTypeBill } = call.params
    // Filters that weren't sent let every order through. isSeen comes from the caller and decides
    // whose orders are counted at all.
    const heads = (call.store.list('directOrder') as Rows).filter(
      (row) =>
        isSeen(row) && onDay('created', created)(row) && onDay('shipDate', shipDate)(row) &&
        (!orderType || row.orderType === orderType) && (!acctId || row.acctId === acctId))
    const byId = new Map(heads.map((head) => [head.id, head]))
    return (call.store.list('directOrderItem') as Rows)
      .filter((line) => byId.has(String(line.headId)) && (!prodId || line.prodId === prodId))
      .filter((line) => (!descLogisBill || line.descLogisBill === descLogisBill) && (!descTypeBill || line.descTypeBill === descTypeBill))
      .map((line) => {
        // The first filter kept only lines whose order is in byId, so the lookup can't fail here.
        // Changing that filter would break the !.
        const { acctId, acctName, createdBy } = byId.get(String(line.headId))!
        return { ...line, acctId, acctName, createdBy }
      })
  }
  // Judged by the user's own position, whatever position or security model the parameters name.
  const mine = (call: Call) => lines(call, inScope(call.store, call.user, 'my', DIRECT_ORDER.scope))
  const summed = (rows: Rows, field: string, make: (some: Rows) => object) => [...groups(rows, field).values()].map(make)
  // The units come from the first line of the group, while orderQty is the sum of all its lines.
  const quantity = (some: Rows) => inUnits({ ...some[0]!, orderQty: sum(some, 'orderQty') })

  api.get('/mobile/QzReport/queryStoreDirectCount', (call) =>
    summed(mine(call), 'acctId', (some) => {
      const { acctId, acctName } = some[0]!
      return { acctId, acctName, orderCount: some.length, orderStoreAmount: sum(some, 'afterAmount') }
    }))
  const byProduct = (some: Rows) => {
    const { prodId, prodName, abbreviation } = some[0]!
    // The same sum goes out under two names because two routes share this function and their
    // clients read different fields.
    return { prodId, prodName, abbreviation, ...quantity(some), afterAmount: sum(some, 'afterAmount'), orderProdAmount: sum(some, 'afterAmount') }
  }
  api.get(['/mobile/QzReport/queryStoreDirectDetail', '/mobile/QzReport/queryProdDirectCount'], (call) => summed(mine(call), 'prodId', byProduct))
  api.get('/mobile/QzReport/queryProdDirectDetail', (call) =>
    summed(mine(call), 'acctId', (some) => ({ acctName: some[0]!.acctName, ...quantity(some), orderProdAmount: sum(some, 'afterAmount') })))
  // Unlike its neighbours, this report lets securityModel choose how far the user looks, but
  // reaches still sets the limit. Groups are formed by the person who entered the order.
  api.get('/mobile/QzReport/queryPostnDirectCount', (call) =>
    summed(lines(call, reaches(DIRECT_ORDER.scope, call, call.params.securityModel)), 'createdBy', (some) =>
      ({ fstName: call.store.get('emp', some[0]!.createdBy)?.name, orderCount: some.length, orderPostnAmount: sum(some, 'afterAmount') })))

  api.get('/mobile/directForecast/queryDirectReport', (call) => {
    const { created, deliveryDate, descLogisBill, descTypeBill } = call.params
    // The product's fields go in first, so the forecast's own values win where both have one, such
    // as id. The filters on the two bill fields come after the join, since a forecast may get them
    // from its product.
    const forecasts = own('forecast', call)
      .filter((row) => onDay('created', created)(row) && onDay('deliveryDate', deliveryDate)(row))
      .map((row) => ({ ...call.store.get('product', row.prodId), ...row }) as Row)
      .filter((row) => (!descLogisBill || row.descLogisBill === descLogisBill) && (!descTypeBill || row.descTypeBill === descTypeBill))
    return summed(forecasts, 'prodId', (some) => {
      const { prodName, abbreviation, transfer, minUnit } = some[0]!
      return { prodName, abbreviation, transfer, minunit: nameOf('QZ_FORC_UNIT_TYPE', minUnit), forecastTotalNum: sum(some, 'forecastNum') }
    })
  })
}

/**
 * The order of the four doesn't matter for the figures, as each one registers routes of its own.
 */
export const fieldReports: Family = (api) => [outlets, visits, salesOrders, directOrders].forEach((add) => add(api))
