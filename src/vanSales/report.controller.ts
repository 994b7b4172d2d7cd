import { agreed, showAlert } from '@/app/alert'
import { getNowDateShort, readDate } from '@/app/helpers'
import { money } from '@/goods/amounts'
import { runAction, type Answers } from '@/services/action'
import type { Envelope, HttpFailure } from '@/services/http'
import { loaded, LOADING, type LoadState } from '@/services/page'
import { runQuery } from '@/services/query'
import type { Van } from './dashboard.controller'

/** What an outlet bought, gave back and paid on a day. Of the totals only the last row has any. */
export interface ReportRow {
  id?: string
  storeName: string
  province?: string
  city?: string
  district?: string
  storeAddress?: string
  orderAmount: string
  carOrderAmount: string
  returnOrderAmount: string
  cashReceipts: string
  otherReceipts: string
  orderTotalAmount?: number | string
  carOrderTotalAmount?: number | string
  returnOrderTotalAmount?: number | string
  totalOtherReceipts?: number | string
  totalCashReceipts?: number | string
}

export interface DailyReport {
  /** The day on show. */
  currentDate: { data: string }
  dailySalesReportPageInfo: Partial<ReportRow> & LoadState & { list: ReportRow[] }
  /** The day's money has been found correct, or nobody knows yet whether. */
  daliyReprotIsChecked: boolean
  queryDaliyReport(): Promise<void>
  showDay(day: string): void
  /** Another day or van: what was shown is not of that one. */
  forgetReport(day: string): void
  goCheck(): Promise<void>
}

const TOTALS = ['orderTotalAmount', 'carOrderTotalAmount', 'totalOtherReceipts', 'totalCashReceipts'] as const
const AMOUNTS = ['orderAmount', 'carOrderAmount', 'cashReceipts', 'otherReceipts'] as const

/** The server's own words; without any it was the network. */
const sayWhy = ({ message }: HttpFailure) => void showAlert(message || undefined)

/** Whether the money of the day has been confirmed; nothing where that can't be had. */
async function isConfirmed(day: string, van: Van, answers: Answers): Promise<boolean | undefined> {
  const count = await runQuery<unknown, Envelope & { total?: number }>({
    path: '/qz/CarSalesDaily/countByDaily', params: { dateCheck: day, repertoryId: van.id }, ...answers,
  })
  return count && Number(count.total) !== 0
}

/** An amount that is shown without its sign. */
const unsigned = (amount: unknown) => money(Math.abs(Number(amount) || 0))
const inMoney = <K extends string>(names: readonly K[], row: Partial<Record<K, unknown>>) => Object.fromEntries(names.map((name) => [name, money(row[name])]))

/** The day outlet by outlet, and the check of its money. */
export function reportController(screen: DailyReport, vanFor: (title: string) => Van | undefined, isChosen: (van: Van) => boolean): void {
  /** The last row as the server sent it: its sums are what is confirmed. */
  let last: ReportRow | undefined

  screen.forgetReport = (day) => {
    last = undefined
    Object.assign(screen, { currentDate: { data: day }, dailySalesReportPageInfo: { list: [], ...loaded(false) }, daliyReprotIsChecked: true })
  }
  screen.forgetReport(getNowDateShort())

  screen.queryDaliyReport = async () => {
    const van = vanFor('销售日报')
    if (!van) return
    const day = screen.currentDate.data
    const isOnShow = () => isChosen(van) && screen.currentDate.data === day
    screen.dailySalesReportPageInfo = { ...screen.dailySalesReportPageInfo, ...LOADING }
    const asked = screen.dailySalesReportPageInfo
    const reply = await runQuery<ReportRow[]>({
      path: '/qz/CarSalesDaily/queryCarSalesDaily', params: { datePicker: day, security: 'my', repertoryId: van.id }, failed: '系统错误！',
    })
    if (!reply) return void Object.assign(asked, loaded(true))
    if (!isOnShow()) return
    last = reply.result.at(-1)
    screen.dailySalesReportPageInfo = {
      ...(last && { ...last, ...inMoney(TOTALS, last), returnOrderTotalAmount: unsigned(last.returnOrderTotalAmount) }),
      ...loaded(false),
      list: reply.result.map((row) => ({ ...row, ...inMoney(AMOUNTS, row), returnOrderAmount: unsigned(row.returnOrderAmount) })),
    }
    const isChecked = await isConfirmed(day, van, { refused: (reason) => reason, failed: sayWhy })
    if (isChecked !== undefined && isOnShow()) screen.daliyReprotIsChecked = isChecked
  }

  screen.showDay = (day) => {
    screen.forgetReport(day)
    void screen.queryDaliyReport()
  }

  screen.goCheck = async () => {
    const { data: day } = screen.currentDate
    if (readDate(day)! > new Date()) return showAlert('只能核检当天及以前的金额')
    if (!(await agreed('确认当日款项无误?', '操作提示', ['否', '是']))) return
    // Another day or van may be on show by now; its money was not what he confirmed.
    if (screen.currentDate.data !== day) return
    if (!last) return showAlert('当前日期无核对金额')
    const van = vanFor('销售日报')
    if (!van) return
    const { orderTotalAmount, totalCashReceipts } = last
    const body = { dateCheck: day, repertoryId: van.id, orderTotalAmount: orderTotalAmount || '0', totalCashReceipts: totalCashReceipts || '0' }
    let isRefused = false
    const checked = await runAction({ path: '/qz/CarSalesDaily/insert', about: `${van.id} ${day}`, body, refused: () => void (isRefused = true), failed: sayWhy })
    // It may have been confirmed elsewhere, or by a try whose answer got lost.
    const isDone = checked || (isRefused && (await isConfirmed(day, van, {})))
    if (isDone || isRefused) showAlert(isDone ? '核对成功' : '核对失败')
    if (isDone) await screen.queryDaliyReport()
  }
}
