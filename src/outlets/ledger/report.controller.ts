import { watch } from 'vue'
import { showAlert } from '@/app/alert'
import { root, type PageData } from '@/app/state'
import { SIGNED, thousandths, type Count, type CountRule } from '@/goods/counts'
import type { CollectingOpener, OfRecord } from '@/records/collecting'
import type { Ledger, LedgerLine } from './ledgers'
import { queryLine, sendReport, type LineState } from './requests'

/** What came and went on a day. All counts are in the line's unit. */
export interface DailyReport extends Omit<LedgerLine, 'prodCode' | 'abbreviation'> {
  postnId?: string
  dataDealer: string
  /** The day of the report before, and its time. */
  lastUpdated: string
  lastUpdated2: string
  submitName: string
  todayIn: Count
  todayOut: Count
  yesStock: Count
  todayStock: Count
  /** As it follows from the others. */
  todayStockNew: Count
  minUnit: string
}

export interface Report extends CollectingOpener, PageData<OfRecord<LedgerLine>> {
  reportPsi: DailyReport
  /** Of the account that it was opened from: nothing can be typed then. */
  ItemPageIsReadOnly: boolean
  state: LineState
  load(): Promise<void>
  submit(): Promise<void>
}

export const STOCK: CountRule = {
  ...SIGNED,
  clean(text) {
    // A point alone gets its 0 at once.
    const typed = text === '.' ? '0.' : text.replace(/[^\d.-]/g, '')
    // 1-2 stays as it is, to be refused: it is no 12.
    return /\d-/.test(typed) ? typed : SIGNED.clean(typed)
  },
}

const COUNTS = ['todayIn', 'todayOut', 'yesStock', 'todayStock', 'todayStockNew'] as const

export function reportController(screen: Report, { inventoryType }: Ledger): void {
  const { id, acctId, acctName, prodId, prodName, orgId } = screen.pageData.record
  screen.reportPsi = {
    id, acctId, acctName, inventoryType, prodId, prodName, orgId, postnId: root.user.postn_id, dataDealer: acctId,
    lastUpdated: '', lastUpdated2: '', submitName: '', todayIn: '0', todayOut: '0', yesStock: '0', todayStock: '0', todayStockNew: '0', minUnit: '',
  }
  const report = screen.reportPsi

  function countTodayStock() {
    const stock = thousandths(Number(report.yesStock) + Number(report.todayIn) - Number(report.todayOut))
    if (!Number.isNaN(stock)) report.todayStockNew = String(stock)
  }
  // While a count is being typed anew, the stock stays.
  const recount = (count: Count) => count !== '' && countTodayStock()
  watch(() => report.todayIn, recount)
  watch(() => report.todayOut, recount)

  Object.assign(screen, {
    state: 'loading',
    async load() {
      const line = await queryLine<DailyReport>(screen, { acctId, inventoryType, prodIdLists: prodId })
      if (!line) return
      const { lastUpdated = '', submitName, minUnit } = line
      const stock = line.todayStock || '0'
      Object.assign(report, {
        lastUpdated: lastUpdated.slice(0, 10), lastUpdated2: lastUpdated, submitName, minUnit,
        todayIn: line.todayIn || '0', todayOut: line.todayOut || '0', yesStock: line.yesStock || '0', todayStock: stock, todayStockNew: stock,
      })
    },
    async submit() {
      if ([report.todayIn, report.todayOut].some((count) => Number.isNaN(Number(count)))) return showAlert('填写数据错误！')
      for (const name of COUNTS) report[name] = String(Number(report[name]))
      countTodayStock()
      await sendReport(screen, report)
    },
  } satisfies Partial<Report>)
  void screen.load()
}
