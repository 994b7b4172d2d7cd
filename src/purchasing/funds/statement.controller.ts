import { on } from '@/app/events'
import { getDateForNDay } from '@/app/helpers'
import { loadsAnew } from '@/components/loadsAnew'
import { cents, money } from '@/goods/amounts'
import { pageInfo, queryInto, type PageInfo } from '@/services/page'
import { runQuery } from '@/services/query'
import { moved, periodOf, type DateType, type Period } from './period'
import type { Receivables } from './receivables.controller'
import type { Receipt, Receivable, SoldOrder } from './records'

interface StatementInfo extends Period {
  documentTpe: 'sales' | 'receivables'
  dateType: DateType
  /** The day around which the period lies. */
  date: string
  /** Only orders that are not paid in full. */
  isArrearsFlag: boolean
  /** Sums of what is listed. */
  receivabelAmount: string | number
  oweAmount: string | number
  receivedAmount: string | number
}

export interface CustomerStatement extends Receivables {
  customerReconciliationInfo: StatementInfo
  customerReconciliation: PageInfo<SoldOrder | Receipt>
  load(): void
  showDocuments(type: StatementInfo['documentTpe']): void
  showArrears(isArrearsFlag: boolean): void
  /** Another day, or another length of the period. */
  setPeriod(change: Partial<Pick<StatementInfo, 'date' | 'dateType'>>): void
  /** To the period before or after. */
  step(steps: 1 | -1): void
}

/** Added with the signs that they carry; 0 where there is nothing to add. */
const sum = <R extends object>(rows: readonly R[], field: keyof R): string | number =>
  rows.length ? money(rows.reduce((total, row) => cents(total + cents(row[field])), 0)) : 0

/** What stands for a total while nobody knows it: the one before belongs to another period. */
const UNKNOWN = '--'

/** What one outlet bought or paid in a month, a quarter or a year. */
export function customerReconciliationController(screen: CustomerStatement): void {
  const date = getDateForNDay(0)
  screen.customerReconciliationInfo = {
    documentTpe: 'sales', dateType: 'monthFilter', date, ...periodOf(date, 'monthFilter'),
    isArrearsFlag: false, receivabelAmount: 0, oweAmount: 0, receivedAmount: 0,
  }
  const info = () => screen.customerReconciliationInfo
  const storeId = () => screen.fundManageItem.storeId

  /** Each total is that of the period asked for last, whichever list is on show. */
  const lists: { sales?: PageInfo<SoldOrder>; receipts?: PageInfo<Receipt> } = {}
  function loadOrders(period: object) {
    Object.assign(info(), { receivabelAmount: UNKNOWN, oweAmount: UNKNOWN })
    const params = { dotId: storeId(), ...period, isArrearsFlag: info().isArrearsFlag, orderStatus: 'Closed' }
    queryInto(lists, 'sales', pageInfo('/qz/carSalesOrder/queryAll', params), ({ list }) => {
      const closed = list.filter(({ orderStatus }) => orderStatus === 'Closed')
      Object.assign(info(), { receivabelAmount: sum(closed, 'afterAmount'), oweAmount: sum(closed, 'uncheckedCash') })
    })
    return lists.sales!
  }
  function loadReceipts(period: object) {
    info().receivedAmount = UNKNOWN
    queryInto(lists, 'receipts', pageInfo('/qz/receipt/queryAll', { storeId: storeId(), ...period }), ({ list }) => {
      info().receivedAmount = sum(list, 'receiptAmount')
    })
    return lists.receipts!
  }

  screen.load = () => {
    const { dateType: filterType, startDate: filterParm1, endDate: filterParm2, documentTpe } = info()
    const period = { filterType, filterParm1, filterParm2 }
    screen.customerReconciliation = documentTpe === 'sales' ? loadOrders(period) : loadReceipts(period)
  }
  screen.showDocuments = (documentTpe) => {
    info().documentTpe = documentTpe
    screen.load()
  }
  screen.showArrears = (isArrearsFlag) => {
    if (isArrearsFlag === info().isArrearsFlag) return
    info().isArrearsFlag = isArrearsFlag
    screen.load()
  }
  screen.setPeriod = (change) => {
    const before = info().selectDate
    Object.assign(info(), change)
    Object.assign(info(), periodOf(info().date, info().dateType))
    if (info().selectDate !== before) screen.load()
  }
  screen.step = (steps) => screen.setPeriod({ date: moved(info().date, info().dateType, steps) })

  async function loadOutlet() {
    const reply = await runQuery<Receivable>({
      path: '/qz/Receivable/queryById', params: { Id: storeId() }, refused: '获取数据失败:', failed: '系统错误！',
    })
    if (reply) screen.fundManageItem = reply.result
  }
  loadsAnew(loadOutlet)
  on('initFundManageFlag', () => {
    screen.load()
    void loadOutlet()
  })
  screen.load()
}
