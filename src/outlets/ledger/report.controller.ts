import { watch } from 'vue'
import { showAlert } from '@/app/alert'
import { root, type PageData } from '@/app/state'
import { SIGNED, thousandths, type Count, type CountRule } from '@/goods/counts'
import type { CollectingOpener, OfRecord } from '@/records/collecting'
import { runAction } from '@/services/action'
import type { Envelope } from '@/services/http'
import { runQuery } from '@/services/query'
import type { Ledger, LedgerLine } from './ledgers'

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
  /** Whether today's figures are known. Until then a report would overwrite them with zeros. */
  state: 'loading' | 'failed' | 'ready'
  load(): Promise<void>
  submit(): Promise<void>
}

/** A point alone gets its 0 at once. */
export const STOCK: CountRule = { ...SIGNED, clean: (text) => SIGNED.clean(text === '.' ? '0.' : text) }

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
      screen.state = 'loading'
      const reply = await runQuery<unknown, Envelope & { rows?: Partial<DailyReport>[] }>({
        path: '/qz/kaSaleStorage/querySaleStorage',
        params: { acctId, inventoryType, prodIdLists: prodId },
        mask: false,
        refused: () => '操作异常',
        failed: '操作异常',
      })
      screen.state = reply ? 'ready' : 'failed'
      const line = reply?.rows?.[0]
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
      const saved = await runAction({
        path: '/qz/kaSaleStorage/insertOrUpdateSaleStorage',
        body: report,
        refused: () => '提交失败',
        failed: '系统错误',
      })
      if (!saved) return
      screen.addBack('psi')
      showAlert('提交成功')
    },
  } satisfies Partial<Report>)
  void screen.load()
}
