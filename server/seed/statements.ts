/*
 * Builds five months of cost and finance statements for the dealer `DL-01`. `months` works out the
 * periods, stages and dates once, and both kinds of statement are made from that one list, so they
 * agree on month and status. Cost statements stand alone within their month, while each finance
 * statement opens with the balance that the month before closed with.
 */
import { cents } from '../goods.ts'
import type { Row } from '../store.ts'
import type { Seeder, World } from './world.ts'

/** The latest month waits for the dealer, those before it have gone further. */
const STAGES = [
  ['To Confirm', 'New'], ['Confirmed', 'New'], ['Rejected', 'New'], ['System Confirm', 'Confirmed'], ['Confirmed', 'Confirmed'],
] as const

/** What was spent: activity, cost item, how it is paid. */
const COSTS = [
  ['常温奶堆头陈列', '堆头费', '货补'], ['社区团购试饮', '试饮费', '货补'], ['乳饮料校园推广', '推广费', '票折'], ['流通渠道货架陈列', '陈列费', '票折'],
] as const

/** Whose costs these are, and what they are for: fresh goods are settled subject by subject. */
const CENTRES = [
  ['NormalSalesCenter', 'CW', ['']],
  ['FreshSalesCenter', 'XX', ['Promotion', 'Display']],
] as const

/**
 * What the cost and the finance statement of one month have in common. `rest` carries a blank id,
 * so it has to be spread before the statement's own id.
 */
interface Month {
  /** Months ago. */
  ago: number
  /** 2024-05, and as statements write it. */
  month: string
  accountMonth: string
  status: string
  signStatus: string
  /** When it was decided on, and by whom it was signed. */
  rest: Row
}

function months({ day, past, person }: World): Month[] {
  const buyer = person('CHENJIE')
  // `today` holds the month number from 1 to 12; the day is cut off by the cast.
  const [year, today] = day(0).split('-').map(Number) as [number, number]
  return STAGES.map(([status, signStatus], at) => {
    // Date counts months from 0, so minus 2 is last month. In February 2024 the first two are
    // index 0, January 2024, and index -1, which Date rolls back to December 2023. Day 1 exists in
    // every month, so none is skipped.
    const first = new Date(year, today - 2 - at, 1)
    const month = `${first.getFullYear()}-${String(first.getMonth() + 1).padStart(2, '0')}`
    // Blank for the latest month, which is undecided; `lastUpdated` then falls back to yesterday.
    const decided = at ? past(30 * at, '10:30') : ''
    const isSigned = signStatus === 'Confirmed'
    return {
      ago: at, month, accountMonth: `${first.getFullYear()}年${first.getMonth() + 1}月`, status, signStatus,
      rest: {
        id: '', acctId: 'DL-01', deadLine: day(7 - 30 * at), confirmDate: status === 'Rejected' ? '' : decided,
        signatory: isSigned ? buyer.name : '', signDate: isSigned ? past(30 * at, '11:00').slice(0, 16) : '', lastUpdated: decided || past(1, '09:00'),
      },
    }
  })
}

function costStatements({ store, between }: World, all: Month[]): void {
  for (const [marketingCenter, letters, subjects] of CENTRES) {
    for (const { ago, month, accountMonth, status, signStatus, rest } of all) {
      subjects.forEach((costSubject, at) => {
        const id = `CS-${letters}-${month}-${at + 1}`
        const isRejected = status === 'Rejected'
        // The latest is longer than a page.
        const lines = Array.from({ length: ago ? 4 : 24 }, (_, number): Row => {
          const [activityName, subjectName, cashWay] = COSTS[number % COSTS.length]!
          // A rejected statement shows its difference in one of two places: on its second line
          // where the cost subject is empty, on the statement itself where there is one.
          const isWrong = isRejected && !costSubject && number === 1
          return {
            id: `${id}-${number + 1}`, headId: id,
            activityName: `${accountMonth}${activityName}${number < COSTS.length ? '' : `（第${Math.floor(number / COSTS.length) + 1}期）`}`,
            brand: number % 3 ? '青竹' : '', prodName: '青竹纯牛奶250ml*24', subjectName, cashWay,
            briefOrigionAmount: between(200, 3000) + between(0, 99) / 100, remarks: '',
            iswrong: isRejected ? (isWrong ? 'Rejected' : 'Confirmed') : '', differenceAmount: isWrong ? 120.5 : 0, differenceReason: isWrong ? '少计两场试饮' : '',
          }
        })
        for (const line of lines) store.put('costStatementItem', line)
        // The lines are built first because the amount to pay is their sum.
        store.put('costStatement', {
          ...rest, id, marketingCenter, costConfirmCode: `FY${letters}${month.replace('-', '')}${String(at + 1).padStart(3, '0')}`, accountMonth,
          costSubject, status, signStatus,
          payAmount: cents(lines.reduce((total, line) => total + Number(line.briefOrigionAmount), 0)),
          differenceAmount: isRejected && costSubject ? 86 : 0, otherReason: isRejected && costSubject ? '漏计一场活动' : '',
        })
      })
    }
  }
}

/** What happened to the dealer's account in a month: its balance after each line follows from the one before. */
function financeLines({ store, between }: World, id: string, month: string, beginning: number, count: number): { balance: number } {
  let balance = beginning
  for (let at = 0; at < count; at++) {
    // Spreads the lines over the month in rising order. With 32 lines the last falls on day 1 +
    // floor(31 * 27 / 32) = 27, so the date exists in February too.
    const day = String(1 + Math.floor((at * 27) / count)).padStart(2, '0')
    // Runs in fives: three deliveries, a receipt, a discount.
    const kind = at % 5 === 3 ? 'receiptAmount' : at % 5 === 4 ? 'discountAmount' : 'deliveryAmount'
    const amount = kind === 'deliveryAmount' ? between(2000, 9000) + between(0, 99) / 100 : kind === 'receiptAmount' ? between(10, 20) * 1000 : between(100, 600)
    // The balance is what the dealer owes: deliveries raise it, receipts and discounts lower it.
    // Rounding at each line keeps fractions from piling up.
    balance = cents(balance + (kind === 'deliveryAmount' ? amount : -amount))
    // `[kind]` comes after the three blank amounts so that it overwrites the one that applies.
    store.put('financeStatementItem', {
      id: `${id}-${at + 1}`, headId: id,
      deliveryOrderandReceiptNumber: `${kind === 'receiptAmount' ? 'SK' : 'TH'}${month.replace('-', '')}${day}${String(at + 1).padStart(3, '0')}`,
      glDate: `${month}-${day}`, shipTo: kind === 'receiptAmount' ? '' : '中心仓', receiptMethod: kind === 'receiptAmount' ? '银行转账' : '',
      deliveryAmount: '', receiptAmount: '', discountAmount: '', [kind]: amount, finalBalance: balance, comments: kind === 'discountAmount' ? '月度返利' : '',
    })
  }
  return { balance }
}

function financeStatements(world: World, all: Month[]): void {
  const { store } = world
  let balance = 12_000
  // Oldest month first, since balances carry forward. The copy is needed because `reverse` works
  // in place and would turn the caller's list round.
  for (const { ago, month, accountMonth, status, signStatus, rest } of [...all].reverse()) {
    const id = `FS-${month}`
    const beginningBalance = balance
    balance = financeLines(world, id, month, beginningBalance, ago ? 8 : 32).balance
    // Must equal the sum of the reasons given below: 200 + 60.5.
    const differenceAmount = status === 'Rejected' ? 260.5 : 0
    const reason = (at: number, reason = '', money = '', explain = '') => ({ serialNumber: String(at), headId: id, reason, money, explain })
    // With a closing balance of 20000 the dealer's own figure in `shouleLoad` is 19739.5. The
    // reason list is filled up to five rows with blank ones.
    store.put('financeStatement', {
      ...rest, id, customerStatementCode: `DZ${month.replace('-', '')}001`, accountMonth, status, signStatus, beginningBalance, loanDenomination: balance, comments: '',
      differenceAmount, shouleLoad: differenceAmount ? cents(balance - differenceAmount) : '',
      reasonList: differenceAmount ? [reason(1, 'Return', '200', '破损退货未入账'), reason(2, 'Rebate', '60.5', '返利少计'), reason(3), reason(4), reason(5)] : [],
    })
  }
}

/** The last months of the first dealer as the firm has settled them. */
export const statements: Seeder = (world) => {
  const all = months(world)
  costStatements(world, all)
  financeStatements(world, all)
}
